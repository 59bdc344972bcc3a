/*
 * Keeps what the player owns, has paid for and has been offered, as plain records without methods.
 * Related facts lie in separate maps with string keys, so a key can be in one map and missing from
 * its neighbour. Fields start at zero or empty, and a time of 0 therefore cannot be told from one
 * that was never set.
 */
#pragma once

#include "base/Describe.h"
#include "base/Text.h"

// What the player owns, bought, and was offered.
namespace Zelk::PBGame {

struct PBInventory {
    DESCRIBED;
    base::OrderedMap<std::string, int> Boosters;
    std::vector<std::string> EquippedAutoBoosters;  // for the next level; never outlives a load
    base::OrderedMap<std::string, int> PlayerItems;
    base::OrderedMap<std::string, int64_t> InfiniteBoostersTimeStamps;  // when each booster's unlimited period ends
};

struct PBIAPRecord {
    DESCRIBED;
    base::Text Uid;
    // A double holds an amount like 4.99 only approximately, so sums of prices should not be
    // compared for equality.
    double PriceUSD = 0;
    double Timestamp = 0;
};

struct PBStats {
    DESCRIBED;
    int SessionsNumber = 0;
    int GlobalLossStreak = 0;
    int AdsWatched = 0;
    int CurrentWinStreak = 0;
    // Nothing in the record lifts this along with CurrentWinStreak; code that counts a win has to
    // keep both in step.
    int LongestWinStreak = 0;
    int ButlerStreak = 0;
    int ButlerWinStreak = 0;
    int ButlerLongestWinStreak = 0;
    int FirstTryWinsCount = 0;
    int TotalHelpsMadeCount = 0;
    int TotalHelpsReceivedCount = 0;
    int LeaguesWon = 0;
};

struct PBPlayerAdData {
    DESCRIBED;
    int NumWatched = 0;
    int CooldownEndTime = 0;
};

struct PBTipJarData {
    DESCRIBED;
    base::Text LastSelectedTipJar;
    double LastSelectedTipJarTimestamp = 0;
};

struct PBBasketData {
    DESCRIBED;
    base::OrderedMap<std::string, double> LastPurchaseTimestamp;
    base::OrderedMap<std::string, double> LastClaimTimestamp;
};

struct PBPromotionData {
    DESCRIBED;
    base::Text ActivePromotionUid;
    int ActivePromotionEndTime = 0;
    base::OrderedMap<std::string, int> PromotionsDisplayCount;
    base::OrderedMap<std::string, int> PromotionsLastShownSessionNumber;
    base::OrderedMap<std::string, double> PromotionsActivationTime;
    // A plain list: it does not stop the same entry from being added twice, so look before adding.
    std::vector<std::string> RewardedPromotions;
    base::OrderedMap<std::string, int> PromotionRewardingsNumber;
    std::vector<std::string> InteractedPromotions;
};

struct PBPromotionActivationData {
    DESCRIBED;
    int PromotionEndTime = 0;
};

struct PBAnnouncementShow {
    DESCRIBED;
    int ShowsNumber = 0;
    double LastShowTimeStamp = 0;
};

}  // namespace Zelk::PBGame
