/*
 * Builds a playable level from its file, its config row and the player's saved state, and books
 * results back into that state. The constructor works out turns, goals, win rate and rewards for
 * one stage. State is shared, so WinLevel and IncrementNumPlayed change it for whoever else holds
 * it.
 */
#include "level/Level.h"

#include "core/log/BDebug.h"
#include "level/LevelHelper.h"
#include "match3/rules/snapshots/GoalsDto.h"
#include "player/ILocationManager.h"

namespace Zelk {

LevelRemoteData LevelRemoteData::Fresh(std::shared_ptr<const ProgressionLevelConfig> config, int stage) {
    auto state = std::make_shared<PBGame::LevelState>();
    state->Stage = stage;
    return {std::move(config), std::move(state), stage};
}

// Describes a level without any table row. It goes through Fresh, so its state is newly made and
// belongs to no location.
LevelRemoteData LevelRemoteData::DefaultRemoteData() {
    auto config = std::make_shared<ProgressionLevelConfig>();
    config->Uid = "default";
    config->Name = "0";
    config->GoodTurns = 25;
    config->GoodScore = 10000;
    config->EligibleBoosts = {"shovel", "shuffle", "balloon", "wind"};
    return Fresh(std::move(config));
}

Level::Level(LevelFile file, LevelRemoteData data, std::span<const SpawnerSettings> spawners)
    : Config(data.Config),
      ViewConfig(data.ViewConfig),
      State(data.State),
      IsReplay(data.IsReplay),
      IsSideMapLevel(data.IsSideMapLevel),
      File(std::move(file)) {
    const Zelk::Stage stage = data.GetStage();
    TurnsLimit = LevelConfigExtension::GetTurns(*Config, stage);
    // Reads the member File, since the parameter was moved from in the initializer list.
    Goals = MakeGoals(File, *Config, stage, spawners);
    _targetWinRate = LevelConfigExtension::TrueTargetWinRate(*Config, stage);
    const std::string reward = LevelConfigExtension::GetTrueReward(*Config, IsReplay);
    // A missing reward is logged but does not stop the level from being built; if the text cannot
    // be parsed, RewardsDictionary keeps its initial value.
    if (reward.empty()) {
        BDebug::LogError(LogCat::Config, "No rewards found in level config {} for stage {}", LevelUid(), int(stage));
    }
    if (auto parsed = RewardsUtility::RewardStringToDict(reward)) RewardsDictionary = *parsed;
}

// The order matters: configured tile goals come first, then the score if it is above zero, then
// counts for automatic goals that were not given by hand. Only then are goals checked against the
// spawners.
GoalState Level::MakeGoals(const LevelFile& file, const ProgressionLevelConfig& config, Zelk::Stage stage,
                           std::span<const SpawnerSettings> spawners) {
    GoalState goals;
    // A copy, because refreshing the marks changes the grid and the file is const.
    Grid grid = file.Grid;
    grid.RefreshMultiSizeMarks();
    const GoalType automatic = LevelConfigExtension::GetOptionalGoals(config, stage) | GoalState::MandatoryGoals(grid);
    goals.SetupRemoteData(grid, std::span(file.UsedKinds.begin(), file.UsedKinds.end()),
                          {config.Uid, LevelConfigExtension::GetTileKindGoals(config, stage)});
    if (const int score = LevelConfigExtension::GetScore(config, stage); score > 0) {
        goals.AddNewGoal(GoalType::Score, score);
    }
    goals.InitializeTargetGoalCountsIfNotManuallySpecified(grid, config.Uid, automatic);
    goals.ResetGoalsWithMissingSpawnersIfNeeded(grid, config.Uid, [&](const Cell& cell, GoalType goal) {
        const auto* spawner = SpawnerSettings::FindSpawnerByUid(spawners, cell.SpawnerUid);
        // A cell whose spawner uid is not found counts as one that cannot supply the goal.
        return spawner && spawner->IsSpawningAnyTileRelatedToGoal(goal);
    });
    return goals;
}

// Rows of the main progression name none.
std::string Level::LocationUid() const {
    return Config->LocationUid.empty() ? LocationConstants::MainProgression : Config->LocationUid;
}

std::string Level::GetDifficultyLocalizationID() const { return StageExtensions::NameId(PaletteStage()); }

TileSkins Level::GetSkinForKind(TileKinds kind) {
    return kind == TileKinds::Red ? TileSkins::One : kind == TileKinds::White ? TileSkins::Three : TileSkins::Default;
}

// --- The saved state ---

void Level::WinLevel(Location& location) {
    // Compares pointers: true only if the location holds this very state object. For another one
    // the stage and LastLevelPlayed stay untouched, while the loss streak is still cleared.
    const bool isOwn = location.GetLevelState(LevelUid()) == State;
    if (State->Stage >= StageCount || location.ReplayMode()) {
        State->GrindReplays++;
    } else if (isOwn) {
        location.SetLevelStateStage(*State, State->Stage + 1);
    }
    if (isOwn) location.GetSource().LastLevelPlayed = State->SourceUid;
    // Comes after the stage step above, so that the win which reaches StageCount is already
    // counted as finishing.
    State->FinishAllStages = State->Stage >= StageCount;
    State->LossStreak = 0;
}

static bool HasCounts(const PBGame::GoalResultState& loss) {
    return !loss.GoalCountsMap.empty() || !loss.HighGoalCountsMap.empty();
}

bool Level::HasAnyResultRecords() const { return std::ranges::any_of(State->LossResultTail, HasCounts); }

// Records without counts are left out of both sum and divisor: losses with 4, nothing and 8 left
// give 12 times 1/2, which is 6. The check at the top also keeps the divisor from being zero.
GoalState Level::AverageResult() const {
    if (!HasAnyResultRecords()) throw base::BadCall("Level was never lost to have any loss result");
    GoalState sum;
    int count = 0;
    for (const auto& loss : State->LossResultTail) {
        if (!HasCounts(loss)) continue;
        sum = sum + FromGoalResultState({loss.GoalCountsMap, loss.HighGoalCountsMap});
        count++;
    }
    sum.Multiply(1.0f / float(count));
    return sum;
}

void Level::IncrementNumPlayed() {
    // Fills a shorter list with zeros, so that the index below exists; stages beyond Best share
    // its counter.
    State->NumTimesPlayed.resize(3);
    State->NumTimesPlayed[size_t(std::min(Stage(), Zelk::Stage::Best))]++;
}

int Level::GetNumPlayed() const {
    const size_t stage = size_t(std::min(Stage(), Zelk::Stage::Best));
    // The list may still be short if no play was counted yet; that reads as 0 and leaves the state
    // unchanged.
    return stage < State->NumTimesPlayed.size() ? State->NumTimesPlayed[stage] : 0;
}

}  // namespace Zelk
