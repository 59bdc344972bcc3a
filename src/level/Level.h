#pragma once

#include "core/RewardsUtility.h"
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
};

// A level as it begins: its board, goals, moves and reward. What happens on the board changes copies of these.
class Level : public ILevel {
public:
    Level(LevelFile file, LevelRemoteData data, std::span<const SpawnerSettings> spawners);

    // Also for those who play levels without a player.
    static GoalState MakeGoals(const LevelFile& file, const ProgressionLevelConfig& config, Zelk::Stage stage,
                               std::span<const SpawnerSettings> spawners);

    std::string LevelUid() const override { return Config->Uid; }
    Zelk::Stage Stage() const { return Zelk::Stage(std::clamp(State->Stage, 0, 3)); }
    // The colours of the game around a level tell how hard it is.
    Zelk::Stage PaletteStage() const { return LevelConfigExtension::GetPaletteStage(*Config); }

    void WinLevel(Location& location);
    void LoseLevel() { State->LossStreak++; }
    void IncrementNumPlayed();
    int GetNumPlayed() const;  // in the present stage

    const std::shared_ptr<const ProgressionLevelConfig> Config;
    const std::shared_ptr<PBGame::LevelState> State;
    const bool IsReplay;
    const LevelFile File;
    int TurnsLimit = 0;
    GoalState Goals;
    RewardDict RewardsDictionary;
};

}  // namespace Zelk
