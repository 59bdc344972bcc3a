#include "protocol/backend/Races.h"

namespace Zelk {

DESCRIBE(BCOpponentData, FIELD(uid), FIELD(score), FIELD(scoreTimestamp), FIELD(avatarUrl), FIELD(name),
         FIELD(country));
DESCRIBE(BCUserRaceData, FIELD(uid), FIELD(joined), FIELD(ownScore), FIELD(ownScoreTimestamp), FIELD(joinedTimestamp),
         FIELD(opponents), FIELD(raceStatus), FIELD(raceId));
DESCRIBE(BCRaceInput, FIELD(eventUid));
DESCRIBE(BCJoinRaceInput, FIELD(eventUid), FIELD(stageId), FIELD(levelSortOrder));
DESCRIBE(BCRaceScoreInput, FIELD(eventUid), FIELD(score), FIELD(levelSortOrder));

}  // namespace Zelk
