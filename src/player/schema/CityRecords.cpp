/*
 * Numbers the members of the city records, so a member added to a struct in the header also needs
 * an unused number here.
 */
#include "player/schema/CityRecords.h"

namespace Zelk::PBGame {

DESCRIBE(PBPlaceable, FIELD(1, Uid), FIELD(2, UniqueId), FIELD(3, Type), FIELD(4, Position), FIELD(5, Rotation),
         FIELD(6, LocationUid));

DESCRIBE(PBBuildingStatusInfo, FIELD(1, StartTime), FIELD(2, Duration), FIELD(3, ToLevel), FIELD(4, EndTime));

// 100 stands for the building part of a PBPlaceable and lies clear of that record's own 1 to 6.
// The building's numbers start again at 1, so Uid and CurrentLevel can both be 1.
DESCRIBE(PBBuilding, BASE(PBPlaceable, 100), FIELD(1, CurrentLevel), FIELD(2, Status), FIELD(3, StatusInfo),
         FIELD(4, LastUpgrade), FIELD(5, Data).Pairs(), FIELD(6, CollectState), FIELD(7, CollectStartTime),
         FIELD(8, CollectEndTime));

DESCRIBE(PBExpansion, FIELD(1, Uid), FIELD(2, State), FIELD(3, StartTime), FIELD(4, EndTime));

DESCRIBE(PBWorldCity, FIELD(1, Placeables), FIELD(2, Expansions).Pairs());

DESCRIBE(PBMapPlaceable, FIELD(1, Uid), FIELD(2, ConstructionEndTime), FIELD(3, Inaugurated));

DESCRIBE(PBEpisodeSceneProgress, FIELD(1, SceneId), FIELD(2, CompletedTasks));

DESCRIBE(CrewMember, FIELD(1, Type), FIELD(2, Uid));

DESCRIBE(PBMoonAccessState, FIELD(1, HiredCrewMembers), FIELD(2, LastRemindedAtUtcTime), FIELD(3, MoonOpened));

}  // namespace Zelk::PBGame
