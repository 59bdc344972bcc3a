#pragma once

#include "protocol/backend/Summaries.h"

namespace Zelk::server {

// A player as others see them, whether real or made up.
struct Person {
    std::string profileId, name, picture, country;
    std::string highestLevelId, locationId;
    int trophies = 0, helpCount = 0;
    int64_t lastActive = 0;  // Unix seconds
    bool isMadeUp = false;
    bool isSucceeded = false;  // a guest who has signed in, and plays on as somebody else

    // The two forms in which replies tell of a player's progress.
    BCSummaryFriendData Summary() const;
    SummaryFriendData SocialSummary() const;
};

}  // namespace Zelk::server
