#pragma once

#include "config/IConfig.h"
#include "core/formats/RewardsUtility.h"
#include "core/text/ILocalizationManager.h"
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
    virtual bool IsMainProgression() const { return false; }
    bool HasLevels() const;  // the cities of the globe have none, and are only looked at
    bool IsSideMapLocation() const;
    bool IsOutGlobeLocation() const;
    const RewardDict& CompletionReward() const { return _completionReward; }
    std::string Flag() const;       // the name of its picture
    std::string Greetings() const;  // the id of a text
    virtual std::string LocalizedName(ILocalizationManager& localization) const;
    std::string StickerThumbnail() const;  // empty if it has none
    std::string GetFallbackLevelUid() const { return LevelPrefix() + "1"; }

    // The states of its levels, in order.
    LevelStates GetLevelStates();
    LevelStates GetAllLevelsPlayed();
    // Levels are the only states that a place offers; mystery boxes are known, but there are never any.
    template <class TState>
    std::vector<std::shared_ptr<TState>> GetStates();
    std::shared_ptr<LevelState> GetLevelState(std::string_view levelUid);  // null if it has no such level
    int GetLevelStage(std::string_view levelUid);                          // -1 if it has no such level
    virtual int TotalLevelNumber() { return int(LevelStatesByUid().size()); }
    int GetTotalLevelsAtMinStage(int stage);
    int GetTotalLevelsAtStage(int stage);
    int GetLowestStage();
    float GetStageProgress(int stage);  // the share of levels that are further than that stage

    // Levels passed once, twice, three times.
    int BronzeLevelsPassedNumber() { return GetTotalLevelsAtMinStage(1); }
    int SilverLevelsPassedNumber() { return GetTotalLevelsAtMinStage(2); }
    int GoldLevelsPassedNumber() { return GetTotalLevelsAtMinStage(3); }
    bool BronzeCompleted() { return BronzeLevelsPassedNumber() >= TotalLevelNumber(); }
    bool SilverCompleted() { return SilverLevelsPassedNumber() >= TotalLevelNumber(); }
    bool GoldCompleted() { return GoldLevelsPassedNumber() >= TotalLevelNumber(); }
    bool IsCompleted() { return HasLevels() && BronzeCompleted(); }
    // No place lets its levels be played for a second and third stage.
    bool SilverMasteryUnlocked() const { return false; }
    bool GoldMasteryUnlocked() const { return false; }
    bool ReplayMode() { return IsSideMapLocation() && BronzeCompleted(); }
    static bool IsLevelStageToReplayOnly(int stage) { return stage != 0; }

    std::string GetLastUnlockedLevel();              // the next one to play; the first if all are passed
    virtual std::string GetHighestPassedLevelUid();  // … the one before it; the first if none or all are passed
    std::shared_ptr<LevelState> NextReplayLevel();

    // After a win. A level that was passed keeps its stage unless forced; the next one opens in any case.
    void SetLevelStateStage(LevelState& level, int stage, bool force = false);
    void SetLastLevelPlayed(const std::string& levelUid) { _source->LastLevelPlayed = levelUid; }
    int GetTotalWins() const { return _source->TotalWins; }
    int GetTotalLoses() const { return _source->TotalLoses; }
    virtual int IncWins() { return _source->TotalWins++; }
    virtual int IncLoses() { return _source->TotalLoses++; }

    // Makes the list whole now. Every question about the levels does that by itself.
    void InitStateOfLocation();

protected:
    virtual std::string LevelPrefix() const { return Uid(); }
    virtual std::string NamePrefix() const { return Uid(); }  // of its flag and its texts
    std::string TextId(const char* suffix) const;

private:
    const base::OrderedMap<std::string, std::shared_ptr<LevelState>>& LevelStatesByUid();
    void ValidateLevelStates();
    void OpenLevel(const std::string& levelUid);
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

template <class TState>
std::vector<std::shared_ptr<TState>> Location::GetStates() {
    if constexpr (std::is_same_v<TState, LevelState>) {
        return GetLevelStates();
    } else {
        static_assert(std::is_same_v<TState, PBGame::MysteryBoxState>, "this is not an available state type!");
        return {};
    }
}

}  // namespace Zelk
