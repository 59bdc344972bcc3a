#pragma once

#include "base/Describe.h"

namespace Zelk {

// Addresses and keys, which are no part of the code: content/settings/Game.json. Game and server read the same file.
struct GameSettings {
    DESCRIBED;
    std::string saveTagKey;  // tells a damaged save; another one makes all saves unreadable
    std::string brainCloudAppId, secretKey;
    std::string productAnalyticsKey, productAnalyticsDebugKey, crashReportingKey;
    std::string liveOpsAppId, liveOpsClientKey;
    uint64_t populationSeed = 0;  // another one makes other made-up players
};

}  // namespace Zelk
