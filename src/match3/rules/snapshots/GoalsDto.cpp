/*
 * Turns goals, their progress and the score rules into plain records and back, and does the same
 * for the smaller tables that keep what a lost attempt left. The record of a GoalsSystem carries
 * the rules too, but they are read back by their own FromDto. Score tables indexed by an enum are
 * stored as short lists of key and score. The tables of a lost attempt split the 64 bits of a goal
 * type into two halves, and reading them drops entries that are no usable goal.
 */
#include "match3/rules/snapshots/GoalsDto.h"

#include "base/Log.h"
#include "match3/rules/Checked.h"

#include <algorithm>

namespace Zelk {

DESCRIBE(GoalRecord, FIELD(1, goalType), FIELD(2, value));
DESCRIBE(GoalStateDto, FIELD(1, state));
DESCRIBE(BaseScoresDto, FIELD(1, normalTileScore), FIELD(2, cometBaseScore), FIELD(3, backgroundDamagedScore),
         FIELD(4, backgroundRemovedScore));
DESCRIBE(ScoreMultipliersDto, FIELD(1, comboMult));
DESCRIBE(TileStateHpScoreDto, FIELD(1, State), FIELD(2, Score), FIELD(3, Speciality), FIELD(4, GoalAction),
         FIELD(5, DamageSource));
DESCRIBE(GoalScoreRulesDto, FIELD(1, scoreMultipliers), FIELD(2, baseScores), FIELD(3, tileStateDestroyScores),
         FIELD(4, tileSpecialityDestroyScores), FIELD(5, tileSpecialityAdjacentDamageScores), FIELD(6, specialScores),
         FIELD(7, damageSourceBonusScores));
DESCRIBE(GoalsSystemDto, FIELD(1, goalsProgressLeft), FIELD(2, assistGoalProgressLeft), FIELD(3, originalGoals),
         FIELD(4, originalAssistGoals), FIELD(5, rules));

// Goals

bool GoalStateDto::Equals(const GoalStateDto& other) const {
    // The score goal must be in both states or in neither, but its number may differ: a score of
    // 100 agrees with one of 250. Together with the equal sizes below, searching one way is enough
    // as long as a goal is listed once.
    const auto agrees = [&](const GoalRecord& mine) {
        const auto its = std::ranges::find(other.state, mine.goalType, &GoalRecord::goalType);
        return its != other.state.end() && (its->value == mine.value || mine.goalType == GoalType::Score);
    };
    return state.size() == other.state.size() && std::ranges::all_of(state, agrees);
}

bool GoalsSystemDto::Equals(const GoalsSystemDto& other) const {
    return assistGoalProgressLeft.Equals(other.assistGoalProgressLeft) &&
           goalsProgressLeft.Equals(other.goalsProgressLeft) && originalAssistGoals.Equals(other.originalAssistGoals) &&
           originalGoals.Equals(other.originalGoals);
}

GoalStateDto ToDto(const GoalState& goals) {
    GoalStateDto dto;
    for (const auto& [goal, count] : goals) dto.state.push_back({goal, count});
    return dto;
}

GoalState FromDto(const GoalStateDto& dto) {
    // The goals go through GoalCounts first, so the state is filled in the order which that table
    // gives, not in that of the record.
    GoalCounts counts;
    for (const auto& [goal, count] : dto.state) counts.Set(CheckedName<GoalType>(goal), count);
    GoalState goals;
    for (const auto& [goal, count] : counts) goals.AddNewGoal(goal, count);
    return goals;
}

GoalsSystemDto ToDto(const GoalsSystem& goals, const GoalScoreRules& rules) {
    // The two assist states are not set and stay empty. Equals still compares them, so a record
    // that does have assist goals differs from one made here.
    return {.goalsProgressLeft = ToDto(goals.GoalProgressLeft()),
            .originalGoals = ToDto(goals.OriginalGoals()),
            .rules = ToDto(rules)};
}

GoalsSystem FromDto(const GoalsSystemDto& dto) {
    GoalsSystem goals;
    // The original goals set up the level, and the saved progress is put in after that, so what is
    // left to do is written last.
    goals.RefreshForLevel(FromDto(dto.originalGoals));
    goals.SetGoalsProgressLeft(FromDto(dto.goalsProgressLeft));
    return goals;
}

// Score rules

using Scores = std::vector<TileStateHpScoreDto>;

// key tells which field of the record takes the enum value, so one function serves the tables by
// speciality and the one by goal action.
template <class Key>
static Scores ToScores(const GoalScoreRules::Points& points, Key TileStateHpScoreDto::* key) {
    Scores scores;
    // The place in points is the enum value itself, and zeros are skipped: points of 0, 50, 0, 20
    // give two records, key 1 with 50 and key 3 with 20.
    for (size_t place = 0; place < points.size(); ++place)
        if (points[place] != 0)
            scores.emplace_back(TileStateHpScoreDto{.Score = points[place]}).*key = static_cast<Key>(place);
    return scores;
}

// The way back from ToScores. Points start at zero, so a key that is not listed scores 0, and of a
// key listed twice the last score stays. The key passes CheckedName before it serves as an index,
// and Points must have a place for each named value.
template <class Key>
static GoalScoreRules::Points ToPoints(const Scores& scores, Key TileStateHpScoreDto::* key) {
    GoalScoreRules::Points points{};
    for (const auto& score : scores) points[static_cast<size_t>(CheckedName<Key>(score.*key))] = score.Score;
    return points;
}

GoalScoreRulesDto ToDto(const GoalScoreRules& rules) {
    GoalScoreRulesDto dto{
        .scoreMultipliers = {rules.ComboMult},
        .baseScores = {rules.NormalTileScore, rules.CometBaseScore, rules.BackgroundDamagedScore,
                       rules.BackgroundRemovedScore},
        .tileSpecialityDestroyScores = ToScores(rules.TileSpecDestroyScores, &TileStateHpScoreDto::Speciality),
        .tileSpecialityAdjacentDamageScores = ToScores(rules.TileSpecAdjacentDamage, &TileStateHpScoreDto::Speciality),
        .specialScores = ToScores(rules.SpecialScores, &TileStateHpScoreDto::GoalAction)};
    // A state can combine flags and so cannot be a place in an array. This table and the next are
    // copied pair by pair, in their order and with zero scores kept.
    for (const auto& [state, score] : rules.TileStateDestroyScores)
        dto.tileStateDestroyScores.push_back({.State = static_cast<uint64_t>(state), .Score = score});
    for (const auto& [source, score] : rules.DamageSourceBonusScores)
        dto.damageSourceBonusScores.push_back({.Score = score, .DamageSource = static_cast<uint32_t>(source)});
    return dto;
}

GoalScoreRules FromDto(const GoalScoreRulesDto& dto) {
    GoalScoreRules rules{
        .NormalTileScore = dto.baseScores.normalTileScore,
        .CometBaseScore = dto.baseScores.cometBaseScore,
        .BackgroundDamagedScore = dto.baseScores.backgroundDamagedScore,
        .BackgroundRemovedScore = dto.baseScores.backgroundRemovedScore,
        .ComboMult = dto.scoreMultipliers.comboMult,
        .TileSpecDestroyScores = ToPoints(dto.tileSpecialityDestroyScores, &TileStateHpScoreDto::Speciality),
        .TileSpecAdjacentDamage = ToPoints(dto.tileSpecialityAdjacentDamageScores, &TileStateHpScoreDto::Speciality),
        .SpecialScores = ToPoints(dto.specialScores, &TileStateHpScoreDto::GoalAction)};
    for (const auto& entry : dto.tileStateDestroyScores)
        rules.TileStateDestroyScores.emplace_back(static_cast<TileState>(entry.State), entry.Score);
    for (const auto& entry : dto.damageSourceBonusScores)
        rules.DamageSourceBonusScores.emplace_back(static_cast<DamageSource>(entry.DamageSource), entry.Score);
    return rules;
}

// Saved losses

static constexpr int HalfBits = 32;

// A goal type is taken to be a single bit, and the half that has it chooses the table. Bit 3
// becomes key 8 in GoalCountsMap; bit 33 is bit 1 of the upper half and becomes key 2 in
// HighGoalCountsMap.
GoalResultCounts ToGoalResultState(const GoalState& goals) {
    GoalResultCounts result;
    for (const auto& [goal, count] : goals) {
        const auto bits = static_cast<uint64_t>(goal);
        if (bits >> HalfBits)
            result.HighGoalCountsMap[static_cast<int>(bits >> HalfBits)] = count;
        else
            result.GoalCountsMap[static_cast<int>(bits)] = count;
    }
    return result;
}

GoalState FromGoalResultState(const GoalResultCounts& result) {
    GoalState goals;
    // shift puts a key back into its half: with 32, key 2 is bit 33 again.
    const auto read = [&](const base::OrderedMap<int, int>& counts, int shift) {
        for (const auto& [key, count] : counts) {
            // The top bit of a half makes a negative key: bit 31 is stored as -2147483648. The
            // step through uint32_t keeps the upper 32 bits clear; a direct cast to 64 bits would
            // fill them with ones, and the goal would fail the one-bit test below.
            const uint64_t bits = uint64_t{static_cast<uint32_t>(key)} << shift;
            const auto goal = static_cast<GoalType>(bits);
            // The order decides what is logged: first a bad count, whatever the key, then the
            // score goal. A key with no bit, several bits or no name is left out without a
            // message.
            if (count < 1)
                base::LogError(
                    "GoalResultState -> GoalState: all values should be >0 or missing in the dict. key={}, {}", key,
                    count);
            else if (goal == GoalType::Score)
                base::LogError("GoalResultState -> GoalState: GoalType.Score is not expected.");
            else if (std::has_single_bit(bits) &&
                     !base::NameOf(goal).empty())  // old saves have 0 for all the high ones
                goals.AddNewGoal(goal, count);
        }
    };
    read(result.GoalCountsMap, 0);
    read(result.HighGoalCountsMap, HalfBits);
    return goals;
}

}  // namespace Zelk
