/*
 * Describes the tournament, reward and level leaderboard records, so that the JSON code can read
 * and write them field by field. SerializeObject writes the fields in this order and under these
 * names. A member left out of its DESCRIBE is neither read nor written, and a renamed one changes
 * its JSON key.
 */
#include "protocol/backend/Tournaments.h"

namespace Zelk {

DESCRIBE(BCEventEntityData, FIELD(leaderboardId), FIELD(versionId));
DESCRIBE(BCEventEntity, FIELD(eventData), FIELD(createdAt), FIELD(eventId), FIELD(fromPlayerId), FIELD(toPlayerId),
         FIELD(eventType), FIELD(evId));
DESCRIBE(BCEventData, FIELD(incoming_events));
DESCRIBE(BCTournamentTimeTable, FIELD(tRegistrationStart), FIELD(tRegistrationEnd), FIELD(tPlayStart), FIELD(tPlayEnd),
         FIELD(tState));
DESCRIBE(BCTournamentDataEntry, FIELD(enrollment), FIELD(success), FIELD(versionId), FIELD(server_time),
         FIELD(tournamentTimetable));
DESCRIBE(BCRewardEntity, FIELD(eventData), FIELD(createdAt), FIELD(updatedAt), FIELD(tClaimedAt), FIELD(tRank),
         FIELD(score), FIELD(rewards), FIELD(data), FIELD(tCode));
DESCRIBE(BCLevelLeaderboardItemData, FIELD(playerId), FIELD(name), FIELD(pictureUrl), FIELD(score), FIELD(rank),
         FIELD(summaryFriendData));
DESCRIBE(BCLevelLeaderboardData, FIELD(leaderboard));
DESCRIBE(BCLevelLeaderboardsDataResponse, FIELD(leaderboards));

}  // namespace Zelk
