#pragma once

#include "base/Describe.h"
#include "core/log/BDebug.h"
#include "protocol/GameSettings.h"

namespace Zelk {

// What the log tells beside errors: content/settings/DebugLogConfig.json.
struct DebugLogConfig {
    DESCRIBED;
    LogCat _logMask{};
};

}  // namespace Zelk
