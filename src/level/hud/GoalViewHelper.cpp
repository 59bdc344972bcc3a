/*
 * Turns the goal counters of a level into the list that is shown. GetGoalsViewData pairs each
 * goal's total with what is missing and leaves out what the level does not ask for. ShownCount
 * folds giant piñatas into the small ones, and LinkedGoal names the goal that can still bring
 * more. The score is added only by GetGoalsWithScore.
 */
#include "level/hud/GoalViewHelper.h"

#include <ranges>

namespace Zelk {

GoalType GoalViewHelper::LinkedGoal(GoalType goal) {
    if (goal == GoalType::Backgrounds) return GoalType::Bush;
    if (goal == GoalType::Petal) return GoalType::FlowerPot;
    return goal == GoalType::Pinata ? GoalType::GiantPinata : GoalType::None;
}

int GoalViewHelper::PinatasToCome(const GoalState& goals) {
    constexpr int inEachGiant = 4;
    return inEachGiant * goals.GetGoalValue(GoalType::GiantPinata);
}

int GoalViewHelper::ShownCount(const GoalState& goals, GoalType goal) {
    // 3 small ones and 1 giant are shown as 3 + 4 = 7.
    return goals.GetGoalValue(goal) + (goal == GoalType::Pinata ? PinatasToCome(goals) : 0);
}

std::vector<GoalViewData> GoalViewHelper::GetGoalsViewData(const GoalState& all, const GoalState& left,
                                                           const TileResourceSelector& skin) {
    std::vector<GoalViewData> goals;
    const auto add = [&](GoalType goal) {
        const int total = ShownCount(all, goal), missing = ShownCount(left, goal);
        // A goal without a total is kept if another brings it. With Bush at 2 and Backgrounds at
        // 0, Backgrounds is listed, takes what is missing as its total, and awaits more while a
        // Bush is left.
        if (goal == GoalType::GiantPinata || (total < 1 && all.GetGoalValue(LinkedGoal(goal)) < 1)) return;
        goals.push_back({goal, skin.GetGoalSprite(goal), total > 0 ? total : missing, missing,
                         left.GetGoalValue(LinkedGoal(goal)) > 0});
    };
    for (const GoalType goal : std::views::reverse(GoalTypeExtensions::TileKindTypes())) add(goal);
    for (const GoalType goal : std::views::reverse(GoalTypeExtensions::GridBasedTypes())) add(goal);
    return goals;
}

std::vector<GoalViewData> GoalViewHelper::GetGoalsWithScore(const GoalState& all, const GoalState& left,
                                                            const TileResourceSelector& skin) {
    auto goals = GetGoalsViewData(all, left, skin);
    if (const int target = all.GetGoalValue(GoalType::Score); target > 0) {
        goals.push_back({GoalType::Score, "icon_trophy", target, left.GetGoalValue(GoalType::Score)});
    }
    return goals;
}

}  // namespace Zelk
