/*
 * Ties the members of the race messages to their keys. Members serve as their own keys, except
 * CurrentPeriod and IsFinal, whose keys begin with a small letter. Renaming any other member here
 * therefore renames its key too.
 */
#include "protocol/backend/Races.h"

namespace Zelk {

DESCRIBE(BCOpponentData, FIELD(uid), FIELD(score), FIELD(scoreTimestamp), FIELD(avatarUrl), FIELD(name), FIELD(country),
         FIELD(profileId));
DESCRIBE(BCUserRaceData, FIELD(uid), FIELD(joined), FIELD(ownScore), FIELD(ownScoreTimestamp), FIELD(joinedTimestamp),
         FIELD(opponents), FIELD(raceStatus), FIELD(raceId), FIELD(CurrentPeriod).Named("currentPeriod"),
         FIELD(IsFinal).Named("isFinal"));
DESCRIBE(BCRaceInput, FIELD(eventUid), FIELD(periodVersion));
DESCRIBE(BCJoinRaceInput, FIELD(eventUid), FIELD(stageId), FIELD(levelSortOrder), FIELD(periodVersion));
DESCRIBE(BCRaceScoreInput, FIELD(eventUid), FIELD(score), FIELD(levelSortOrder), FIELD(periodVersion));

}  // namespace Zelk
