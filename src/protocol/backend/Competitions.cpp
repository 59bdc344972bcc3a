/*
 * Describes the records of the competition calls, so that the JSON conversion can fill and write
 * them without code of their own. The records that come back have capitalised members and travel
 * under the names given here, while the inputs travel under the names of their members.
 */
#include "protocol/backend/Competitions.h"

namespace Zelk {

DESCRIBE(BCUserGameEventData, FIELD(EventId).Named("eventId"), FIELD(League).Named("league"),
         FIELD(Schedule).Named("schedule"), FIELD(CurrentPeriod).Named("currentPeriod"));
DESCRIBE(BCGameEventUpdateData, FIELD(GameEventData).Named("gameEventData"));
// The key is the one that BCGameEventUpdateData uses, but here it holds a list and there a single
// optional record.
DESCRIBE(GetCompEventRemoteData, FIELD(GameDtos).Named("gameEventData"));
DESCRIBE(BCLeaderboardUserData, FIELD(UserId).Named("playerId"), FIELD(Score).Named("score"),
         FIELD(UserName).Named("name"), FIELD(AvatarUrl).Named("pictureUrl"),
         FIELD(SummaryFriendData).Named("summaryFriendData"), FIELD(Rank).Named("rank"));
DESCRIBE(BCCompEventLeaderboardData, FIELD(FireLeagueTotalCount).Named("fireLeagueTotalCount"),
         FIELD(UserDataList).Named("userDataList"), FIELD(CurrentPeriod).Named("currentPeriod"),
         FIELD(UpdatedLeaderboardVersion).Named("updatedLeaderboardVersion"),
         FIELD(UpdatedLeaderboardId).Named("updatedLeaderboardId"), FIELD(IsFinal).Named("isFinal"));
DESCRIBE(GetSingleEventInput, FIELD(eventId));
DESCRIBE(GetCompLeaderboardInput, FIELD(eventId), FIELD(league), FIELD(localLeaderboardVersion),
         FIELD(localLeaderboardId), FIELD(periodVersion));
DESCRIBE(SubmitCompEventScoreInput, FIELD(eventId), FIELD(league), FIELD(score), FIELD(localLeaderboardVersion),
         FIELD(localLeaderboardId), FIELD(periodVersion));

}  // namespace Zelk
