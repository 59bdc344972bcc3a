#include "level/Level.h"

#include "core/BDebug.h"

namespace Zelk {

Level::Level(LevelFile file, LevelRemoteData data, std::span<const SpawnerSettings> spawners)
    : Config(std::move(data.Config)), State(std::move(data.State)), IsReplay(data.IsReplay), File(std::move(file)) {
    const auto stage = Zelk::Stage(std::clamp(data.PlayedStage, 0, 3));
    TurnsLimit = LevelConfigExtension::GetTurns(*Config, stage);
    Goals = MakeGoals(File, *Config, stage, spawners);
    const std::string reward = LevelConfigExtension::GetTrueReward(*Config, IsReplay);
    if (reward.empty()) BDebug::LogError(LogCat::Config, "No rewards found in level config {}", LevelUid());
    if (auto parsed = RewardsUtility::RewardStringToDict(reward)) RewardsDictionary = *parsed;
}

GoalState Level::MakeGoals(const LevelFile& file, const ProgressionLevelConfig& config, Zelk::Stage stage,
                           std::span<const SpawnerSettings> spawners) {
    GoalState goals;
    Grid grid = file.Grid;
    grid.RefrehsAllCellsMultisizeCaches();
    // What lies on the board and cannot be passed over is a goal, whatever the table says.
    GoalType automatic = LevelConfigExtension::GetOptionalGoals(config, stage);
    if (grid.HasDropItems()) automatic |= GoalType::DropItems;
    for (const GoalType goal :
         {GoalType::Backgrounds, GoalType::Petal, GoalType::DestructibleWall, GoalType::Pinata, GoalType::Animal}) {
        if (GoalState::HasCellRelatedToGoal(grid, goal)) automatic |= goal;
    }
    goals.SetupRemoteData(grid, std::span(file.UsedKinds.begin(), file.UsedKinds.end()),
                          {config.Uid, LevelConfigExtension::GetTileKindGoals(config, stage)});
    if (const int score = LevelConfigExtension::GetScore(config, stage); score > 0) {
        goals.AddNewGoal(GoalType::Score, score);
    }
    goals.InitializeTargetGoalCountsIfNotManuallySpecified(grid, config.Uid, automatic);
    goals.ResetGoalsWithMissingSpawnersIfNeeded(grid, config.Uid, [&](const Cell& cell, GoalType goal) {
        const auto* spawner = SpawnerSettings::FindSpawnerByUid(spawners, cell.SpawnerUid);
        return spawner && spawner->IsSpawningAnyTileRelatedToGoal(goal);
    });
    return goals;
}

void Level::WinLevel(Location& location) {
    if (State->Stage >= int(Zelk::Stage::Complete) || location.ReplayMode()) {
        State->GrindReplays++;
    } else {
        location.SetLevelStateStage(*State, State->Stage + 1);
    }
    location.GetSource().LastLevelPlayed = State->SourceUid;
    State->FinishAllStages = State->Stage >= int(Zelk::Stage::Complete);
    State->LossStreak = 0;
}

void Level::IncrementNumPlayed() {
    State->NumTimesPlayed.resize(3);
    State->NumTimesPlayed[size_t(std::min(Stage(), Zelk::Stage::Best))]++;
}

int Level::GetNumPlayed() const {
    const size_t stage = size_t(std::min(Stage(), Zelk::Stage::Best));
    return stage < State->NumTimesPlayed.size() ? State->NumTimesPlayed[stage] : 0;
}

}  // namespace Zelk
