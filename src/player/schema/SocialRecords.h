#pragma once

#include "base/Describe.h"
#include "base/Text.h"

namespace Zelk::PBGame {

struct GiftSentData {
    DESCRIBED;
    double TimeSent = 0;
};

struct LifeAskData {
    DESCRIBED;
    double TimeSent = 0;
};

// Ranks come in pairs, one for each leaderboard: the place last reported, and the place last shown to the player.
struct SocialData {
    DESCRIBED;
    base::OrderedMap<std::string, std::optional<GiftSentData>> GiftSentDict;
    base::OrderedMap<std::string, std::optional<LifeAskData>> LivesAskDict;
    int AskedGiftAmount = 0;
    int SentGiftAmount = 0;
    base::OrderedMap<std::string, std::optional<LifeAskData>> GiftAskDict;
    int64_t LastSeenInboxEvent = 0;
    int LastSeenRankWorld = 0;
    int LastSeenRankCountry = 0;
    int LastSeenRankFriends = 0;
    int LastVisualizedRankWorld = 0;
    int LastVisualizedRankCountry = 0;
    int LastVisualizedRankFriends = 0;
    int LastUsedSocialGifts = 0;
    int LastSeenRankWeeklyWorld = 0;
    int LastSeenRankWeeklyCountry = 0;
    int LastSeenRankWeeklyFriends = 0;
    int LastVisualizedRankWeeklyWorld = 0;
    int LastVisualizedRankWeeklyCountry = 0;
    int LastVisualizedRankWeeklyFriends = 0;
    base::Text LastSeenWeeklyEventDate;
    int LastSeenTeamsWorld = 0;
    int LastSeenTeamsCountry = 0;
    int LastVisualizedTeamsWorld = 0;
    int LastVisualizedTeamsCountry = 0;
};

struct PBStealState {
    DESCRIBED;
    int HatsCollected = 0;
    bool Activated = false;
    std::vector<int> LastStealNewsHashes;  // of steals that the player has seen
    int LastWonAmount = 0;
    bool StealDialogueShown = false;
    std::vector<int> LastStealNewsHashesApplied;  // of steals whose coins are gone
};

}  // namespace Zelk::PBGame
