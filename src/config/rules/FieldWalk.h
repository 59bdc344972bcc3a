#pragma once

#include "base/Describe.h"

#include <functional>

namespace Zelk {

struct WalkedField {
    const base::Type& type;
    const void* value;
    std::string path;             // only the names of fields: "Packs.Price"
    std::string place;            // with the positions in lists: "Packs[1].Price"
    std::string_view owner = {};  // the class that has the field

    const std::string* Text() const {
        return type.kind == base::Kind::String ? static_cast<const std::string*>(value) : nullptr;
    }
    std::string_view Name() const { return std::string_view(path).substr(path.rfind('.') + 1); }
};

// Visits all that a described row holds. A list is followed by its elements, a map by its keys, and an optional by
// what is in it, all under the same path.
void WalkFields(const base::Type& type, const void* row, const std::function<void(const WalkedField&)>& visit);

}  // namespace Zelk
