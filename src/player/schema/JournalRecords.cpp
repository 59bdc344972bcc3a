/*
 * Numbers the members of the journal, point of interest and quest records.
 */
#include "player/schema/JournalRecords.h"

namespace Zelk::PBGame {

// TotalPassedTimes is not listed, as it is worked out from PassedTimestamps.
DESCRIBE(PBPassportGameEventRecord, FIELD(1, GameEventUid), FIELD(2, PassedTimestamps), FIELD(3, MaxVisitedStarIndex),
         FIELD(4, MaxSeenProgressIndex), FIELD(5, IsFullProgressRewardCollected), FIELD(6, MilestoneCompletion));

DESCRIBE(POIEntityState, FIELD(1, Uid), FIELD(2, Unlocked), FIELD(3, Visited));

DESCRIBE(PBPOIRewardsData, FIELD(1, LikesTotalCount), FIELD(2, LikesLimitCounter), FIELD(3, SharesTotalCount),
         FIELD(4, SharesLimitCounter), FIELD(5, LikesRewardsReceivedCount), FIELD(6, SharesRewardsReceivedCount),
         FIELD(7, LikesCooldownEndTimestamp), FIELD(8, SharesCooldownEndTimestamp));

DESCRIBE(PBObjectiveProgress, FIELD(1, Uid), FIELD(2, ParentUid), FIELD(4, State), FIELD(5, Accumulator),
         FIELD(6, CreatedAt), FIELD(8, AccumulatorVisited), FIELD(9, ActionsExecuted), FIELD(10, PreviousState),
         FIELD(11, StateVisited), FIELD(12, Duration));

// Uid, CreatedAt, ActionsExecuted and PreviousState have the same numbers as in
// PBObjectiveProgress, but AccumulatorVisited is 11 here and 8 there, where 11 is StateVisited.
// Data of one record must not be read with the other's table.
DESCRIBE(PBQuestProgress, FIELD(1, Uid), FIELD(6, CreatedAt), FIELD(9, ActionsExecuted), FIELD(10, PreviousState),
         FIELD(11, AccumulatorVisited));

DESCRIBE(PBPassport, FIELD(1, QuestsCompleted), FIELD(2, ObjectivesInProgress));

}  // namespace Zelk::PBGame
