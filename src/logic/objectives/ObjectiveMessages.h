#pragma once

#include "config/tables/Quests.h"
#include "player/schema/PBPlayer.h"

// What quests tell the rest of the game, and the game them. Each message holds copies, so it may arrive a frame later.
namespace Zelk {

// Something has happened that objectives may count:  {"poi_entity_unlocked", 1, {{"entity", "'louvre'"}}}
struct TrackObjectiveProgressEvent {
    std::string EventName;
    float Progress = 0;
    base::OrderedMap<std::string, std::string> Params = {};  // filters cannot see them
};

struct ObjectiveCompletedEvent {
    FBConfig::QuestObjectiveConfig ObjectiveConfig;
    std::shared_ptr<const Zelk::QuestConfig> QuestConfig;
    PBGame::PBObjectiveProgress Progress;
};
struct ObjectiveClaimedEvent {
    std::string ObjectiveUid;
};
struct ExecuteObjectiveActions {
    FBConfig::QuestObjectiveConfig ObjectiveConfig;
    PBGame::PBObjectiveProgress ObjectiveProgress;
};
struct ObjectiveActionExecutedEvent {
    std::string ActionUid;
};

struct QuestStartedEvent {
    std::shared_ptr<const Zelk::QuestConfig> QuestConfig;
};
struct QuestCompletedEvent {
    std::shared_ptr<const Zelk::QuestConfig> QuestConfig;
};

}  // namespace Zelk
