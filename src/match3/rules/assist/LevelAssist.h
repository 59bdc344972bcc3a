#pragma once

#include "match3/rules/WinValueDeterminer.h"
#include "match3/rules/assist/AssistSystem.h"

namespace Zelk {

// Judges how a level stands, for the help that its new tiles give.
class LevelAssist {
public:
    // The weights by goal name are the level's own; without any, all goals weigh the same.
    LevelAssist(AssistRules rules, const GoalState& goals, const Grid& grid, int totalMoves,
                const base::OrderedMap<std::string, float>* goalAssistWeights = nullptr);

    // They point into this object. What the caller adds: the aim and the skill of the player.
    AssistParams GetAssistParams(int remainingMoves, const AssistState& achieved, const AssistState& original) const;

private:
    float CalculateLossValue(int spentMoves) const;
    float CalculateWinValue(const AssistState& achieved, const AssistState& original) const;

    AssistRules _rules;
    WinValueDeterminer _winValue;
    int _totalMoves;
};

}  // namespace Zelk
