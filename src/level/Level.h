#pragma once

#include "core/formats/RewardsUtility.h"
#include "level/ILevel.h"
#include "level/LevelConfigExtension.h"
#include "match3/rules/levels/LevelFile.h"

namespace Zelk {

// What a level is built from, beside its file.
struct LevelRemoteData {
    std::shared_ptr<const ProgressionLevelConfig> Config;
    std::shared_ptr<PBGame::LevelState> State;  // the player's own: shared, never copied
    int PlayedStage = 0;                        // mostly that of the state
    bool IsReplay = false;
    std::shared_ptr<const LevelViewConfig> ViewConfig = nullptr;  // its marker on the map, if it has one
    bool IsSideMapLevel = false;

    // With a state of its own: nothing that happens in it is the player's progress.
    static LevelRemoteData Fresh(std::shared_ptr<const ProgressionLevelConfig> config, int stage = 0);
    // For a board that no table knows.
    static LevelRemoteData DefaultRemoteData();

    Stage GetStage() const { return Stage(std::clamp(PlayedStage, 0, 3)); }
};

// A level as it begins: its board, goals, moves and reward. What happens on the board changes copies of these, so
// another try starts from the same.
class Level : public ILevel {
public:
    static constexpr int StageCount = 3;

    Level(LevelFile file, LevelRemoteData data, std::span<const SpawnerSettings> spawners);

    // Also for those who play levels without a player.
    static GoalState MakeGoals(const LevelFile& file, const ProgressionLevelConfig& config, Zelk::Stage stage,
                               std::span<const SpawnerSettings> spawners);

    std::string LevelUid() const override { return Config->Uid; }
    std::string LocationUid() const;
    std::string LevelName() const { return LevelConfigExtension::GetLevelName(*Config); }
    std::string GetLevelFullName() const { return LevelConfigExtension::GetLevelFullName(*Config, State->Stage); }
    float GetNum() const { return Config->ReportingLevelNum; }
    Zelk::Stage Stage() const { return Zelk::Stage(std::clamp(State->Stage, 0, StageCount)); }
    // The colours of the game around a level tell how hard it is.
    Zelk::Stage PaletteStage() const { return LevelConfigExtension::GetPaletteStage(*Config); }
    std::string GetDifficultyLocalizationID() const;
    bool IsWonderLevel() const { return ViewConfig && !ViewConfig->PoiEntityUid.empty(); }
    bool DoesUseTileKind(TileKinds kind) const { return File.UsedKinds.Contains(kind); }
    static TileSkins GetSkinForKind(TileKinds kind);
    // The star of a first win; empty for one that is played again.
    std::string GetStageCurrency() const { return IsReplay || State->GrindReplays != 0 ? "" : "hard"; }

    // How many of a hundred players should win, in the stage that is played.
    int TargetWinRate() const { return _targetWinRate; }

    // --- The saved state ---
    void WinLevel(Location& location);
    void LoseLevel() { State->LossStreak++; }
    void IncrementNumPlayed();
    int GetNumPlayed() const;  // in the present stage
    bool HasAnyResultRecords() const;
    GoalState AverageResult() const;  // of the last losses; throws if there are none

    const std::shared_ptr<const ProgressionLevelConfig> Config;
    const std::shared_ptr<const LevelViewConfig> ViewConfig;
    const std::shared_ptr<PBGame::LevelState> State;
    const bool IsReplay, IsSideMapLevel;
    const LevelFile File;
    int TurnsLimit = 0;
    GoalState Goals;
    RewardDict RewardsDictionary;

private:
    int _targetWinRate = 100;
};

// Through this all services of a level see the one that is played.
struct LevelHolder : base::Service {
    std::shared_ptr<Level> level;
};

}  // namespace Zelk
