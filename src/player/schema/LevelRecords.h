#pragma once

#include "config/tables/RewardResource.h"
#include "player/schema/CityRecords.h"

namespace Zelk::PBGame {

// The state of something that sits on a location. A state travels inside this record, which says what it is.
struct StateBase {
    DESCRIBED;
    virtual ~StateBase() = default;
    base::Text SourceUid;  // of a level: its uid
    int Type = 0;          // of a level: a LevelStateType
    base::Text LocationUid;
};

// What a lost attempt left of its goals: counts by goal type.
struct GoalResultState {
    DESCRIBED;
    base::OrderedMap<int, int> GoalCountsMap;
    base::OrderedMap<int, int> HighGoalCountsMap;  // by the upper 32 bits of the type
};

struct LevelState : StateBase {
    DESCRIBED;
    int Stage = 0;                // stages completed, 0 to 3
    std::vector<int> TriesCount;  // by stage
    bool FinishAllStages = false;
    int POIMarkerState = 0;
    int POIType = 0;
    int BuildingWaiting = 0;
    int LeadState = 0;
    base::Text RelatedTradingCardLevelUid;
    int LossStreak = 0;
    int LossStreakTargetForAssistChange = 0;
    std::vector<GoalResultState> LossResultTail;
    std::vector<int> NumTimesPlayed;  // by stage
    int FixedAnimalIndex = 0;
    int GrindReplays = 0;
};

struct MysteryBoxState : StateBase {
    DESCRIBED;
    std::optional<PBConfig::Point> Position;
    base::Text RewardUid;
};

struct TradingCardState : StateBase {
    DESCRIBED;
    base::Text LevelUid;
    int TapOverCard = 0;
};

// Locations and the record hold the same states.
using LevelStateList = std::vector<std::shared_ptr<LevelState>>;

struct RemovedLevelState {
    DESCRIBED;
    base::Text Uid;
    int StagesRemoved = 0;
};

struct PBLevelRewards {
    DESCRIBED;
    std::vector<PBConfig::RewardResource> Rewards;
};

struct ResourceCurrency {
    DESCRIBED;
    base::Text ResourceLocationUid;
    int64_t Bought = 0;
    int64_t Earned = 0;
    int64_t Spent = 0;
};

struct PBLocation {
    DESCRIBED;
    base::Text UId;
    base::OrderedMap<std::string, int> LevelStageUnlocked;
    base::OrderedMap<std::string, std::shared_ptr<PBBuilding>> Decorations;
    base::OrderedMap<std::string, std::optional<ResourceCurrency>> Resources;
    std::vector<std::shared_ptr<MysteryBoxState>> MysteryBoxStates;
    std::vector<std::shared_ptr<TradingCardState>> TradingCardStates;
    LevelStateList LevelStates;  // of an older layout: the states now live in the player's own list
    base::Text LastLevelPlayed;
    base::OrderedMap<std::string, std::vector<PBLevelRewards>> PendingRewards;
    int CurrentProgress = 0;
    int TotalWins = 0;
    int TotalLoses = 0;
    std::vector<RemovedLevelState> RemovedLevelStatesIdsList;
};

}  // namespace Zelk::PBGame
