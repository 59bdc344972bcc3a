/*
 * Translates config rows into the plain structures that the board simulation and the assist rules
 * work with. ReadSimulationSettings gathers score, targeting, slot machine rewards and spawners
 * into one shared object, and MakeSimulationParams joins that object with the state of a
 * particular level. Names in the tables are parsed into enum values on the way, and entries with
 * unknown names are skipped. The results are filled here once and do not follow later config
 * updates.
 */
#include "level/SimulationSettingsTables.h"

#include "config/tables/Levels.h"
#include "config/tables/Match3.h"

namespace Zelk {

namespace {

// Rows and entries are named after what they are about. What the rules do not know is left out: the content compiler
// has told about it.
template <class Name, class Entries, class Set>
void ForEachNamed(const Entries& entries, Set set) {
    for (const auto& [name, value] : entries) {
        if (const auto known = base::Parse<Name>(name)) set(*known, value);
    }
}

TargetingWeights ReadTargeting(const MechanicTargetingConfig& row) {
    TargetingWeights weights;
    // Weights the table does not name keep the value that TargetingWeights starts with.
    ForEachNamed<GeneralizedLayer>(row.WeightTable, [&](auto layer, float weight) { weights.SetLayer(layer, weight); });
    ForEachNamed<GoalType>(row.GoalWeightTable, [&](auto goal, float weight) { weights.SetGoal(goal, weight); });
    weights.WeightUnderDropItem = row.WeightUnderDropItem;
    weights.DropItemWeightDiminishStep = row.DropItemWeightDiminishStep;
    weights.TntGoalWeight = row.TntGoalWeight;
    weights.TukTukGoalWeight = row.TukTukGoalWeight;
    return weights;
}

GoalScoreRules ReadScore(const GoalScoreConfig& row) {
    GoalScoreRules score;
    // Both the base scores and the multipliers may be missing from the row; the defaults of
    // GoalScoreRules then remain.
    if (row.BaseScores) {
        score.NormalTileScore = row.BaseScores->NormalTileScore;
        score.CometBaseScore = row.BaseScores->CometBaseScore;
        score.BackgroundDamagedScore = row.BaseScores->BackgroundDamagedScore;
        score.BackgroundRemovedScore = row.BaseScores->BackgroundRemovedScore;
    }
    if (row.ScoreMultipliers) score.ComboMult = row.ScoreMultipliers->ComboMult;
    // These entries are a list with the state's name inside each, not a map from name to value, so
    // ForEachNamed does not fit and the parsing is done by hand.
    for (const auto& entry : row.TileStateDestroyScores) {
        if (const auto state = base::Parse<TileState>(entry.State))
            score.TileStateDestroyScores.emplace_back(*state, entry.Score);
    }
    const auto addSource = [&](DamageSource source, int points) {
        score.DamageSourceBonusScores.emplace_back(source, points);
    };
    // Makes a setter for one of the point tables. It writes by the number of the enum value, so
    // each value that can be parsed must be a valid index into Points. The setter refers to the
    // table inside score, which outlives it.
    const auto fill = [](GoalScoreRules::Points& all) {
        return [&all](auto name, int points) { all[size_t(name)] = points; };
    };
    ForEachNamed<DamageSource>(row.DamageSourceBonusScores, addSource);
    ForEachNamed<TileSpeciality>(row.TileSpecDestroyScores, fill(score.TileSpecDestroyScores));
    ForEachNamed<TileSpeciality>(row.TileSpecAdjacentDamage, fill(score.TileSpecAdjacentDamage));
    ForEachNamed<GoalActionType>(row.SpecialScores, fill(score.SpecialScores));
    return score;
}

}  // namespace

std::shared_ptr<const SimulationSettings> ReadSimulationSettings(const IConfig& config,
                                                                 std::vector<SpawnerSettings> spawners) {
    auto settings = std::make_shared<SimulationSettings>();
    settings->Spawners = std::move(spawners);
    // GetDefault is read without a check, so the config must contain a default score row before
    // this is called.
    settings->Score = ReadScore(*config.GetDefault<GoalScoreConfig>());
    ForEachNamed<DamageSource>(config.Get<MechanicTargetingConfig>(), [&](DamageSource source, const auto& row) {
        // One set of weights for each damage source named in the table. A source without a row
        // gets no entry, so readers of the map have to allow for that.
        settings->MechanicTargeting[source] = ReadTargeting(*row);
    });
    ForEachNamed<SlotMachineRewardType>(config.Get<SlotMachineOutcomeConfig>(), [&](auto type, const auto& row) {
        settings->SlotMachineRewards[type] = {row->Count, row->Weight};
    });
    // Boosters that come with the level spoil good moves last.
    using enum AutoBoosterSettlePriorityType;
    // The numbers rise with the worth of the match a booster would disturb, from 1 for a simple
    // tile to 7 for matches of power-ups.
    settings->AutoBoosterPriorities = {{SimpleTileWithinMatchPriority, 1}, {SimpleMatchPriority, 2},
                                       {PropellerFormationPriority, 3},    {LineBreakerFormationPriority, 4},
                                       {BombFormationPriority, 5},         {ColorBombFormationPriority, 6},
                                       {PowerUpMatchesPriority, 7}};
    return settings;
}

SimulationInputParams MakeSimulationParams(const Level& level, std::shared_ptr<const SimulationSettings> settings) {
    SimulationInputParams params;
    // The settings are shared and constant, so many simulations can use one set, while the fields
    // below are taken from this level.
    params.Settings = std::move(settings);
    params.UsedKinds = level.File.UsedKinds;
    params.TurnsLimit = level.TurnsLimit;
    params.LevelUid = level.LevelUid();
    // Made from the goals and the grid as they are in the level at the time of the call, so call
    // this before play changes them if it is to describe the start.
    params.LevelStart = AssistState(level.Goals, level.File.Grid);
    return params;
}

float GetScoreStageMult(const IConfig& config, Stage stage) {
    const auto multipliers = config.GetDefault<GoalScoreConfig>()->ScoreMultipliers;
    // Without multipliers the factor is 1, which leaves a score as it is.
    if (!multipliers) return 1;
    if (stage == Stage::Good) return multipliers->GoodScoreMult;
    // Any stage other than Good and Better gets the multiplier of the best one.
    return stage == Stage::Better ? multipliers->BetterScoreMult : multipliers->BestScoreMult;
}

static AimingValues ReadAim(const FBConfig::AimingValues& row) {
    // Filled by position, so the order here must match the order of the fields in AimingValues;
    // swapping two of them could still compile.
    return {row.WinLossModifier, row.UseDensityDefThreshold, row.AutomatchHelpThreshold, row.AutomatchHelpCooldown};
}

AssistRules ReadAssistRules(const AssistSystemConfig& row) {
    AssistRules rules;
    // A missing aiming block leaves the defaults of AssistRules in place, separately for winning
    // and for losing.
    if (row.AimingToWin) rules.AimingToWin = ReadAim(*row.AimingToWin);
    if (row.AimingToLose) rules.AimingToLose = ReadAim(*row.AimingToLose);
    rules.GridHelpCooldown = row.GridHelpCooldown;
    rules.SkipGridHelpCooldownThreshold = row.SkipGridHelpCooldownThreshold;
    // The help levels keep the order of the table; nothing is sorted by threshold here.
    for (const auto& level : row.HelpLevels) rules.HelpLevels.push_back({level.Threshold, level.GridIndex});
    rules.MaxAutomatches = row.MaxAutomatches;
    rules.UsefulMovesOnlyThreshold = row.UsefulMovesOnlyThreshold;
    rules.SimulationsToRun = row.SimulationsToRun;
    rules.LossValuePolynomial = row.LossValuePolynomial;
    rules.WinValuePolynomial = row.WinValuePolynomial;
    return rules;
}

}  // namespace Zelk
