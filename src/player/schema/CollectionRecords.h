#pragma once

#include "base/Describe.h"
#include "base/Text.h"

// Cards, prize wheels, streaks and what comes every day.
namespace Zelk::PBGame {

struct PBCollectionSet {
    DESCRIBED;
    base::Text Id;
    bool Claimed = false;
    bool IsNewStateSeen = false;
};

struct PBCollectionCard {
    DESCRIBED;
    base::Text Id;
    base::Text SetId;
    bool IsSeen = false;
    int Amount = 0;
};

// Won, and neither sent nor turned down yet.
struct PBGiftCard {
    DESCRIBED;
    std::string ProductUid;
    int Coins = 0;         // what its sender has got for it
    std::string SentTime;  // of the first try: all of them make the same link
};

struct PBGacha {
    DESCRIBED;
    base::OrderedMap<int, double> FreeRollAvailableTimestamp;  // by GachaType
    int PaidRollTimes = 0;
    std::vector<std::string> OwedSpins;      // of the wheel after purchases: the products that have brought them
    base::OrderedMap<int, bool> ResetRolls;  // wheels whose next spin needs no wait; true if that was bought
    std::vector<PBGiftCard> GiftCards;
};

// Level results that speak for changing the player's skill modifiers.
struct PBLevelOutcomeStreaks {
    DESCRIBED;
    int LoseWhenAimingToWin = 0;
    int NotNearWin = 0;
    int WinWhenAimingToLose = 0;
    int NotNearLoss = 0;
};

struct PBDailyLoginData {
    DESCRIBED;
    int Streak = 0;
    base::Text LastShownTrivia;
    double LastStreakValidationTimeStamp = 0;
    int DailyTriviaSeed = 0;
};

struct PBDailyEventLevelProgress {
    DESCRIBED;
    uint16_t Char = 0;
    int LevelHashCode = 0;
    int State = 0;
};

struct PBDailyEventRecord {
    DESCRIBED;
    uint16_t EventId = 0;
    base::Text EventConfigUid;
    std::vector<PBDailyEventLevelProgress> LevelProgress;
    int State = 0;
    base::Text Word;
    bool IsStartedDailyEventLevel = false;
};

struct BattlePassProgress {
    DESCRIBED;
    int TotalProgress = 0;
    bool PremiumActivated = false;
    std::vector<int> ClaimedFreeRewards;
    std::vector<int> ClaimedPremiumRewards;
};

struct PBTiersProgression {
    DESCRIBED;
    int Classic = 0;
    int Medium = 0;
    int Difficult = 0;
};

}  // namespace Zelk::PBGame
