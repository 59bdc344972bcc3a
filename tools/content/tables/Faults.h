#pragma once

#include "config/ConfigTable.h"

#include <string>
#include <vector>

namespace content {

// Something in a table that is well formed, and that the game still could not play with.
struct Fault {
    std::string place;  // "default.HelpLevels"
    std::string text;
};

std::vector<Fault> FaultsOf(const Zelk::ConfigTable& table, const void* rows);

}  // namespace content
