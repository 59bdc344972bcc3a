#pragma once

#include "config/IConfig.h"

namespace Zelk {

// Tells whoever wants to remove an asset which rows still name it:  mossgate --uses icon_coin
class ConfigChecker {
public:
    // A text names it if it is the name, or ends with a slash and the name. `uses` gets a line for each such row.
    static bool ContainsString(const IConfig& tables, std::string_view name, std::string& uses);
};

}  // namespace Zelk
