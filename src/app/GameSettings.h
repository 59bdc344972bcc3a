#pragma once

#include "base/Describe.h"
#include "core/log/BDebug.h"

namespace Zelk {

// Addresses and keys, which are no part of the code: content/settings/Game.json.
struct GameSettings {
    DESCRIBED;
    std::string saveTagKey;  // tells a damaged save; another one makes all saves unreadable
};

// What the log tells beside errors: content/settings/DebugLogConfig.json.
struct DebugLogConfig {
    DESCRIBED;
    LogCat _logMask{};
};

}  // namespace Zelk
