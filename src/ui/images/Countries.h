#pragma once

#include "base/Describe.h"

namespace Zelk {

// The countries of the world: content/settings/Countries.json.
struct Countries {
    DESCRIBED;

    struct Country {
        DESCRIBED;
        std::string Code3, Name;  // the English one
    };
    base::OrderedMap<std::string, Country> ByCode;  // two small letters

    // Servers send a name or either code. For one that is unknown, its first two letters.
    static std::string ConvertCountryNameToCountryCode(std::string_view name);
    // The English name for either code; what is unknown stays as it is.
    static std::string ConvertShortCountryNameToFullName(std::string_view name);
};

}  // namespace Zelk
