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
static float Bend(float x, const std::vector<float>& polynomial) {
    if (polynomial.empty()) return x;
    float value = 0;
    for (auto factor = polynomial.rbegin(); factor != polynomial.rend(); ++factor) value = value * x + *factor;
    return value;
}

AssistParams LevelAssist::GetAssistParams(int remainingMoves, const AssistState& achieved,
                                          const AssistState& original) const {
    static constexpr float Negligible = 0.01f;
    const float spent = static_cast<float>(_totalMoves - remainingMoves) / static_cast<float>(_totalMoves);
    const float loss = Bend(spent, _rules.LossValuePolynomial);
    const float win = Bend(_winValue.GetWinValue(achieved, original), _rules.WinValuePolynomial);
    return {.Config = &_rules,
            .WinValue = std::clamp(win, 0.0f, 1.0f),
            .LossValue = std::isfinite(loss) && std::abs(loss) >= Negligible ? loss : 0,
            .AimAtWinningLevel = true};
}

}  // namespace Zelk
