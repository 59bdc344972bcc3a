/*
 * Ties the members of the team event messages to their keys and compares two standings. The types
 * that make up the standings number their fields, while the inputs and short replies have keys
 * only.
 */
#include "protocol/backend/TeamEvents.h"

#include <algorithm>

namespace Zelk {

DESCRIBE(EventExtraData, FIELD(1, Score), FIELD(2, LastNudgedTimestamp));
DESCRIBE(BCTeamEventMembersData, FIELD(1, PlayerId).Named("playerId"), FIELD(2, Score).Named("score"),
         FIELD(3, PictureUrl).Named("pictureUrl"), FIELD(4, PlayerName).Named("playerName"),
         FIELD(5, SummaryFriendData).Named("summaryFriendData"), FIELD(6, EventExtraData).Named("data"));
DESCRIBE(BCTeamVsTeamData, FIELD(1, TeamUid).Named("groupId"), FIELD(2, TeamName).Named("groupName"),
         FIELD(3, TeamScore).Named("score"), FIELD(4, GroupSummaryData).Named("groupSummaryData"));
// EventUid has a number but no key of its own, and CurrentPeriod and IsFinal have keys but no
// number. The key groupId here means the player's team; in a row of Teams it means that row's
// team.
DESCRIBE(BCTeamEventData, FIELD(1, EventUid).Marked("stored only"),
         FIELD(2, LocalLeaderboardId).Named("localLeaderboardId"),
         FIELD(3, LocalLeaderboardVersion).Named("localLeaderboardVersion"),
         FIELD(4, TeamScore).Named("total_team_score"), FIELD(5, Members).Named("members"),
         FIELD(6, Teams).Named("teams"), FIELD(7, OwnTeamUid).Named("groupId"),
         FIELD(CurrentPeriod).Named("currentPeriod"), FIELD(IsFinal).Named("isFinal"));
DESCRIBE(BCTeamEventStatus, FIELD(TeamEventStatus).Named("status"));
DESCRIBE(BCTeamNudgeResponseData, FIELD(NudgeStatus).Named("status"), FIELD(ErrorCode).Named("reasonCode"));
DESCRIBE(BCTeamCoopInput, FIELD(eventId), FIELD(localLeaderboardVersion), FIELD(periodVersion));
DESCRIBE(BCTeamVsTeamInput, FIELD(eventId), FIELD(localLeaderboardVersion), FIELD(localLeaderboardId),
         FIELD(periodVersion));
DESCRIBE(BCTeamScoreInput, FIELD(eventId), FIELD(score), FIELD(periodVersion));
DESCRIBE(BCTeamEventInput, FIELD(eventId));
DESCRIBE(BCNudgeInput, FIELD(eventId), FIELD(playerId));

// Lists match if they hold the same entries equally often: A, B equals B, A, but A, A, B does not
// equal A, B, B. OwnTeamUid, CurrentPeriod and IsFinal take no part, so a caller who cares about a
// change in them has to compare them separately.
bool BCTeamEventData::operator==(const BCTeamEventData& other) const {
    return LocalLeaderboardId == other.LocalLeaderboardId && LocalLeaderboardVersion == other.LocalLeaderboardVersion &&
           TeamScore == other.TeamScore && std::ranges::is_permutation(Members, other.Members) &&
           std::ranges::is_permutation(Teams, other.Teams);
}

}  // namespace Zelk
