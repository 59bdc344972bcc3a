/*
 * Holds the state of the player's city as plain data: what stands in it, what is being built or
 * opened, and how far scenes and the moon have come. PBWorldCity reaches its placeables through
 * pointers to the base type, so a PBBuilding can sit in the same list as a plain PBPlaceable.
 * Copying a PBPlaceable by value would cut the building part off.
 */
#pragma once

#include "base/Text.h"
#include "config/tables/Records.h"

#include <memory>

namespace Zelk::PBGame {

struct PBPlaceable {
    DESCRIBED;
    virtual ~PBPlaceable() = default;
    base::Text Uid;
    base::Text UniqueId;
    int Type = 0;
    std::optional<PBConfig::Point> Position;
    int Rotation = 0;
    base::Text LocationUid;
};

struct PBBuildingStatusInfo {
    DESCRIBED;
    int StartTime = 0;
    // Added to the int StartTime this gives a float, whose steps near 1,700,000,000 are 128 wide;
    // a sum that must be exact needs double.
    float Duration = 0;
    int ToLevel = 0;
    int EndTime = 0;
};

struct PBBuilding : PBPlaceable {
    DESCRIBED;
    int CurrentLevel = 0;
    int Status = 0;
    std::optional<PBBuildingStatusInfo> StatusInfo;
    double LastUpgrade = 0;
    base::OrderedMap<std::string, base::Text> Data;
    int CollectState = 0;
    int CollectStartTime = 0;
    int CollectEndTime = 0;
};

struct PBExpansion {
    DESCRIBED;
    base::Text Uid;
    int State = 0;
    int StartTime = 0;
    int EndTime = 0;
};

struct PBWorldCity {
    DESCRIBED;
    // Copying the city copies these pointers, so both copies then share the same placeables.
    std::vector<std::shared_ptr<PBPlaceable>> Placeables;
    base::OrderedMap<std::string, std::optional<PBExpansion>> Expansions;
};

// A wonder of the map.
struct PBMapPlaceable {
    DESCRIBED;
    base::Text Uid;
    int ConstructionEndTime = 0;
    bool Inaugurated = false;
};

struct PBEpisodeSceneProgress {
    DESCRIBED;
    base::Text SceneId;
    std::vector<std::string> CompletedTasks;  // in the order of completion
};

struct CrewMember {
    DESCRIBED;
    int Type = 0;
    base::Text Uid;
};

struct PBMoonAccessState {
    DESCRIBED;
    std::vector<CrewMember> HiredCrewMembers;
    int LastRemindedAtUtcTime = 0;
    bool MoonOpened = false;
};

}  // namespace Zelk::PBGame
