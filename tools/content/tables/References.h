#pragma once

#include "base/Describe.h"
#include "config/ConfigTable.h"

#include <string>
#include <vector>

namespace content {

// Something that a row names: a row of another table, a text, a sprite, a sound, the board of a level.
struct Need {
    DESCRIBED;
    std::string kind;   // "table", the kind of an asset, or "name" for a word that the rules do not know
    std::string table;  // in which the row must be
    std::string name;
    std::string place;  // "bomb.Thumbnail"
};

std::vector<Need> NeedsOf(const Zelk::ConfigTable& table, const void* rows);

}  // namespace content
