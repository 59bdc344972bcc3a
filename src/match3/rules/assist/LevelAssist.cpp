/*
 * Turns the state of a level into two numbers for the help that new tiles give: a win value from
 * the goals achieved and a loss value from the share of moves spent. Each runs through its own
 * polynomial from the rules, and both are handed out with a pointer to those rules.
 */
#include "match3/rules/assist/LevelAssist.h"

#include <algorithm>
#include <cmath>

namespace Zelk {

LevelAssist::LevelAssist(AssistRules rules, const GoalState& goals, const Grid& grid, int totalMoves,
                         const base::OrderedMap<std::string, float>* goalAssistWeights)
    : _rules(std::move(rules)), _totalMoves(totalMoves) {
    _winValue.SetupLevel(goalAssistWeights, goals, grid);
}

// The coefficients of 1, x, x², …; none leave x as it is.
static float CalculatePolynomial(float x, const std::vector<float>& coefficients) {
    if (coefficients.empty()) return x;
    float sum = 0;
    double power = 1;
    for (const float coefficient : coefficients) {
        sum += static_cast<float>(coefficient * power);
        power *= x;
    }
    return sum;
}

static float ZeroIfNegligible(float value) { return std::abs(value) >= 0.01 ? value : 0; }

// It looks one move ahead.
float LevelAssist::CalculateLossValue(int spentMoves) const {
    if (_totalMoves < 1) return 0;
    // With 20 moves and 9 spent this is 10 / 20 = 0.5, and it passes 1 once all are spent.
    const float share = static_cast<float>(spentMoves + 1) / static_cast<float>(_totalMoves);
    const float loss = CalculatePolynomial(share, _rules.LossValuePolynomial);
    return std::isfinite(loss) ? ZeroIfNegligible(loss) : 0;
}

float LevelAssist::CalculateWinValue(const AssistState& achieved, const AssistState& original) const {
    const float win = CalculatePolynomial(_winValue.GetWinValue(achieved, original), _rules.WinValuePolynomial);
    // NaN becomes 0 in ZeroIfNegligible, where its comparison fails, so clamp never has to order
    // one.
    return std::clamp(ZeroIfNegligible(win), 0.0f, 1.0f);
}

AssistParams LevelAssist::GetAssistParams(int remainingMoves, const AssistState& achieved,
                                          const AssistState& original) const {
    return {.Config = &_rules,
            .WinValue = CalculateWinValue(achieved, original),
            .LossValue = CalculateLossValue(_totalMoves - remainingMoves)};
}

}  // namespace Zelk
