#pragma once

#include "base/Describe.h"
#include "match3/rules/turn/GoalsSystem.h"

#include <optional>
#include <vector>

// Goals and score rules as plain records.
namespace Zelk {

struct GoalRecord {
    DESCRIBED;
    GoalType goalType = GoalType::None;
    int value = 0;
};

struct GoalStateDto {
    DESCRIBED;
    std::vector<GoalRecord> state;

    // In any order, and whatever the score.
    bool Equals(const GoalStateDto& other) const;
};

struct BaseScoresDto {
    DESCRIBED;
    int normalTileScore = 0, cometBaseScore = 0, backgroundDamagedScore = 0, backgroundRemovedScore = 0;
};

struct ScoreMultipliersDto {
    DESCRIBED;
    float comboMult = 0;
};

// A score with one of its keys.
struct TileStateHpScoreDto {
    DESCRIBED;
    uint64_t State = 0;
    int Score = 0;
    TileSpeciality Speciality = TileSpeciality::None;
    GoalActionType GoalAction = GoalActionType::None;
    uint32_t DamageSource = 0;
};

struct GoalScoreRulesDto {
    DESCRIBED;
    ScoreMultipliersDto scoreMultipliers;
    BaseScoresDto baseScores;
    std::vector<TileStateHpScoreDto> tileStateDestroyScores, tileSpecialityDestroyScores,
        tileSpecialityAdjacentDamageScores, specialScores, damageSourceBonusScores;
};

struct GoalsSystemDto {
    DESCRIBED;
    GoalStateDto goalsProgressLeft, assistGoalProgressLeft, originalGoals, originalAssistGoals;
    GoalScoreRulesDto rules;

    // Whatever the rules.
    bool Equals(const GoalsSystemDto& other) const;
};

GoalStateDto ToDto(const GoalState& goals);
GoalScoreRulesDto ToDto(const GoalScoreRules& rules);
GoalsSystemDto ToDto(const GoalsSystem& goals, const GoalScoreRules& rules);
GoalState FromDto(const GoalStateDto& dto);
GoalScoreRules FromDto(const GoalScoreRulesDto& dto);
// The rules are in dto.rules.
GoalsSystem FromDto(const GoalsSystemDto& dto);

// What a lost attempt left of its goals, as the player's record keeps it. Its keys have 32 bits, so each half of the
// goal types has its own table.
struct GoalResultCounts {
    base::OrderedMap<int, int> GoalCountsMap, HighGoalCountsMap;
};
GoalResultCounts ToGoalResultState(const GoalState& goals);
// What cannot be such a goal is logged and left out.
GoalState FromGoalResultState(const GoalResultCounts& result);

}  // namespace Zelk
