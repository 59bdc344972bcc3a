/*
 * Numbers the members of the records for cards, gacha, streaks, daily play and battle pass
 * progress.
 */
#include "player/schema/CollectionRecords.h"

namespace Zelk::PBGame {

DESCRIBE(PBCollectionSet, FIELD(1, Id), FIELD(2, Claimed), FIELD(3, IsNewStateSeen));

DESCRIBE(PBCollectionCard, FIELD(1, Id), FIELD(2, SetId), FIELD(3, IsSeen), FIELD(4, Amount));

DESCRIBE(PBGiftCard, FIELD(1, ProductUid), FIELD(2, Coins), FIELD(3, SentTime));

DESCRIBE(PBGacha, FIELD(1, FreeRollAvailableTimestamp).Pairs(), FIELD(2, PaidRollTimes), FIELD(3, OwedSpins),
         FIELD(4, ResetRolls).Pairs(), FIELD(5, GiftCards));

DESCRIBE(PBLevelOutcomeStreaks, FIELD(1, LoseWhenAimingToWin), FIELD(2, NotNearWin), FIELD(3, WinWhenAimingToLose),
         FIELD(4, NotNearLoss));

DESCRIBE(PBDailyLoginData, FIELD(1, Streak), FIELD(2, LastShownTrivia), FIELD(3, LastStreakValidationTimeStamp),
         FIELD(4, DailyTriviaSeed));

DESCRIBE(PBDailyEventLevelProgress, FIELD(1, Char), FIELD(2, LevelHashCode), FIELD(3, State));

// 3 is skipped. A new member is better given 8 than 3, since stored data that holds a 3 would
// otherwise be read into it.
DESCRIBE(PBDailyEventRecord, FIELD(1, EventId), FIELD(2, EventConfigUid), FIELD(4, LevelProgress), FIELD(5, State),
         FIELD(6, Word), FIELD(7, IsStartedDailyEventLevel));

// Free and premium claims are two separate lists of numbers, so the same number can stand in both
// without one claim hiding the other.
DESCRIBE(BattlePassProgress, FIELD(1, TotalProgress), FIELD(2, PremiumActivated), FIELD(3, ClaimedFreeRewards),
         FIELD(4, ClaimedPremiumRewards));

DESCRIBE(PBTiersProgression, FIELD(1, Classic), FIELD(2, Medium), FIELD(3, Difficult));

}  // namespace Zelk::PBGame
