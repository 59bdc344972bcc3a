#pragma once

#include "base/Describe.h"

namespace Zelk {

// What everybody may know of a player.
struct BCSummaryFriendData {
    DESCRIBED;
    std::string Uid;  // the profile id
    base::Text LastUnlockedLocationId, HighestPassedLevelId;
    int Trophies = 0;
    base::Text Country = "US";
    std::optional<int> LastActivityTimestamp;  // Unix seconds
    std::optional<int> HelpCount;
    base::Text LastLevelPassedId;  // superseded; it takes no part in comparisons

    bool operator==(const BCSummaryFriendData& other) const;
};

// The same, as steals, avatars and team events tell it.
struct SummaryFriendData {
    DESCRIBED;
    std::optional<int> Trophies;
    base::Text HighestPassedLevelId;
    int64_t LastActivityTimestamp = 0;
    base::Text LastLevelPassedId, LastUnlockedLocationId, Country, ZelkUid;

    bool operator==(const SummaryFriendData&) const = default;
};

struct BCGroupSummaryData {
    DESCRIBED;
    std::string Description;
    int RequiredLevel = 0;
    std::string Icon, Country;
    int GroupActivity = 0;

    bool operator==(const BCGroupSummaryData&) const = default;
};

}  // namespace Zelk
