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
    // Where each environment's server is, by the environment's name. Empty: in the game's own process.
    base::OrderedMap<std::string, std::string> serverAddresses;
    std::string PreSalt, PostSalt;  // of the checksum of a form post
    std::string videoRewardKey;     // signs the report of a watched film
    std::string oldDefaultAvatar;   // a profile that still has this picture gets one of the game's own
    uint64_t populationSeed = 0;    // another one makes other made-up players
};

}  // namespace Zelk
