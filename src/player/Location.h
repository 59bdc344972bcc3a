#pragma once

#include "config/IConfig.h"
#include "core/RewardsUtility.h"
#include "player/ILevelsOrderingManager.h"
#include "player/schema/LevelRecords.h"

namespace Zelk {

struct LocationConfig;

// The numbers are saved.
ENUM(Stage, Good, Better, Best, Complete)  // how many stages of a level are completed
ENUM(LevelStateType, Invisible = 0, Lock = 1, AvailableToPlay = 3)
ENUM(POIMarkerStateType, None, Lock, Unlock, Built)

// How far the player has come in one place of the travel world.
//
// Its levels stand in a list that it shares: the player's own for all cities, where a level's place is its sort order;
// another for a side map or the city of an event. When it is first asked it makes the list whole: levels that are new
// get a state, and what lies behind a level that was never passed is locked.
class Location : public base::Object {
public:
    using LevelState = PBGame::LevelState;
    using LevelStates = std::vector<std::shared_ptr<LevelState>>;

    Location(const IConfig& config, ILevelsOrderingManager& levelsOrdering, std::shared_ptr<PBGame::PBLocation> source,
             std::shared_ptr<PBGame::LevelStateList> levelStates);

    std::string Uid() const { return std::string(_source->UId.View()); }
    PBGame::PBLocation& GetSource() const { return *_source; }
    const LocationConfig& Config() const { return *_config; }
    bool IsSideMapLocation() const;
    bool IsOutGlobeLocation() const;
    const RewardDict& CompletionReward() const { return _completionReward; }
    std::string Flag() const;       // the name of its picture
    std::string Greetings() const;  // the id of a text
    std::string GetFallbackLevelUid() const { return Uid() + "1"; }

    // The states of its levels, in order.
    LevelStates GetLevelStates();
    std::shared_ptr<LevelState> GetLevelState(std::string_view levelUid);  // null if it has no such level
    int GetLevelStage(std::string_view levelUid);                          // -1 if it has no such level
    int TotalLevelNumber() { return int(GetLevelStates().size()); }
    int GetTotalLevelsAtMinStage(int stage);
    int GetTotalLevelsAtStage(int stage);
    int GetLowestStage();
    float GetStageProgress(int stage);  // the share of levels that are further than that stage

    // Every level passed once, twice, three times.
    bool BronzeCompleted() { return GetTotalLevelsAtMinStage(1) >= TotalLevelNumber(); }
    bool SilverCompleted() { return GetTotalLevelsAtMinStage(2) >= TotalLevelNumber(); }
    bool GoldCompleted() { return GetTotalLevelsAtMinStage(3) >= TotalLevelNumber(); }
    bool IsCompleted() { return BronzeCompleted(); }
    bool ReplayMode() { return IsSideMapLocation() && BronzeCompleted(); }

    std::string GetLastUnlockedLevel();      // the next one to play; the first if all are passed
    std::string GetHighestPassedLevelUid();  // … the one before it; the first if none or all are passed
    std::shared_ptr<LevelState> NextReplayLevel();

    // After a win. A level that was passed keeps its stage unless forced; the next one opens in any case.
    void SetLevelStateStage(LevelState& level, int stage, bool force = false);
    int IncWins() { return _source->TotalWins++; }
    int IncLoses() { return _source->TotalLoses++; }

private:
    void InitState();
    void ValidateLevelStates();
    int PlaceOf(const std::string& levelUid, int position) const;  // in the list; -1 for a level without a row

    ConfigDict<struct ProgressionLevelConfig> _levelConfigs;
    ConfigDict<struct LevelViewConfig> _levelViewConfigs;
    base::Ref<ILevelsOrderingManager> _levelsOrdering;
    std::shared_ptr<const LocationConfig> _config;
    std::shared_ptr<PBGame::PBLocation> _source;
    std::shared_ptr<PBGame::LevelStateList> _allStates;
    RewardDict _completionReward;

    bool _isInitialized = false;
    base::OrderedMap<std::string, std::shared_ptr<LevelState>> _levelStatesByUid;
};

}  // namespace Zelk
