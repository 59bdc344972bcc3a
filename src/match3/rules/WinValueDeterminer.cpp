/*
 * Rates a position by dividing each quantity's progress by its starting value and taking the
 * weighted mean of these ratios. SetupLevel has to run first, as it chooses the weights that
 * GetWinValue reads. With weights 1 and 3 and progress of 2 out of 4 and 6 out of 6, the result is
 * (0.5 + 3) / 4 = 0.875.
 */
#include "match3/rules/WinValueDeterminer.h"

#include "base/Log.h"

namespace Zelk {

void WinValueDeterminer::SetupLevel(const base::OrderedMap<std::string, float>* goalAssistWeights,
                                    const GoalState& goals, const Grid& grid) {
    // Weights of the level before would otherwise stay and count for goals that this one does not
    // name.
    _selectedWeights.clear();
    if (!goalAssistWeights) {
        for (const GoalType key : AssistState::GetAssistKeys(goals, grid)) _selectedWeights[key] = 1;
        return;
    }
    // A name that does not parse as a GoalType is passed over, so its weight has no effect.
    for (const auto& [name, weight] : *goalAssistWeights)
        if (const auto goal = base::Parse<GoalType>(name)) _selectedWeights[*goal] = weight;
}

float WinValueDeterminer::GetWinValue(AssistState progress, AssistState original) const {
    // Both states are taken by value, so the caller's own keep their entries.
    progress.RemoveNonPositiveValues();
    // Leaves only starting values above zero, which makes the division by start in the loop valid.
    original.RemoveNonPositiveValues();
    float weightSum = 0;
    float total = 0;
    for (const auto& [key, start] : original) {
        const auto found = _selectedWeights.find(key);
        // A quantity without a weight adds nothing to either sum, so it does not pull the mean
        // down.
        const float weight = found == _selectedWeights.end() ? 0 : found->second;
        weightSum += weight;
        total += progress.GetValue(key) * weight / static_cast<float>(start);
    }
    // The sum is 0 when nothing is left in original or none of it has a weight; the level then
    // rates as 1 instead of dividing by zero.
    if (weightSum > 0) return total / weightSum;
    base::LogError("Weight sum is 0, which is not supposed to happen");
    return 1;
}

}  // namespace Zelk
