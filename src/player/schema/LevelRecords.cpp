/*
 * Numbers the members of the records for levels, mystery boxes, trading cards and the locations
 * they sit on. The first three are kinds of StateBase, and each is tied to it by a number of its
 * own.
 */
#include "player/schema/LevelRecords.h"

namespace Zelk::PBGame {

DESCRIBE(StateBase, FIELD(1, SourceUid), FIELD(2, Type), FIELD(3, LocationUid));

DESCRIBE(GoalResultState, FIELD(1, GoalCountsMap), FIELD(2, HighGoalCountsMap));

// 102 stands for the level part of a StateBase, next to 100 for mystery boxes and 101 for trading
// cards. A new kind needs a number different from these three and from the base's 1 to 3.
DESCRIBE(LevelState, BASE(StateBase, 102), FIELD(4, Stage), FIELD(5, TriesCount), FIELD(6, FinishAllStages),
         FIELD(7, POIMarkerState), FIELD(8, POIType), FIELD(9, BuildingWaiting), FIELD(10, LeadState),
         FIELD(11, RelatedTradingCardLevelUid), FIELD(12, LossStreak), FIELD(13, LossStreakTargetForAssistChange),
         FIELD(14, LossResultTail), FIELD(15, NumTimesPlayed), FIELD(16, FixedAnimalIndex), FIELD(17, GrindReplays));

DESCRIBE(MysteryBoxState, BASE(StateBase, 100), FIELD(4, Position), FIELD(5, RewardUid));

// 1 and 2 do not clash with SourceUid and Type, which are numbered in the base's own table.
DESCRIBE(TradingCardState, BASE(StateBase, 101), FIELD(1, LevelUid), FIELD(2, TapOverCard));

DESCRIBE(RemovedLevelState, FIELD(1, Uid), FIELD(2, StagesRemoved));

DESCRIBE(PBLevelRewards, FIELD(1, Rewards));

DESCRIBE(ResourceCurrency, FIELD(1, ResourceLocationUid), FIELD(2, Bought), FIELD(3, Earned), FIELD(4, Spent));

DESCRIBE(PBLocation, FIELD(1, UId), FIELD(2, LevelStageUnlocked).Pairs(), FIELD(3, Decorations), FIELD(4, Resources),
         FIELD(5, MysteryBoxStates), FIELD(6, TradingCardStates), FIELD(7, LevelStates), FIELD(8, LastLevelPlayed),
         FIELD(9, PendingRewards).Pairs(), FIELD(10, CurrentProgress), FIELD(11, TotalWins), FIELD(12, TotalLoses),
         FIELD(13, RemovedLevelStatesIdsList));

}  // namespace Zelk::PBGame
