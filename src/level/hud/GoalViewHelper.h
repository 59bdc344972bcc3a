#pragma once

#include "match3/rules/turn/GoalsSystem.h"
#include "match3/view/looks/TileResourceSelector.h"

#include <string>
#include <vector>

namespace Zelk {

// A goal as the player sees it, in the level and before it.
struct GoalViewData {
    GoalType Type = GoalType::None;
    std::string Sprite;
    int TotalCount = 0;
    int LeftCount = 0;
    bool AwaitsMore = false;  // another goal will bring more of these, so 0 is not done
};

struct GoalViewHelper {
    // Colours first. The score is no such goal: it has a bar.
    static std::vector<GoalViewData> GetGoalsViewData(const GoalState& all, const GoalState& left,
                                                      const TileResourceSelector& skin);
    // With the points that are missing as one more of them, for windows that have no bar.
    static std::vector<GoalViewData> GetGoalsWithScore(const GoalState& all, const GoalState& left,
                                                       const TileResourceSelector& skin);
    // The goal that brings this one onto the board, as bushes do grass; None for most.
    static GoalType LinkedGoal(GoalType goal);
    // A giant piñata has no place of its own among the goals: it counts as the small ones that are in it.
    static int PinatasToCome(const GoalState& goals);
    static int ShownCount(const GoalState& goals, GoalType goal);
};

}  // namespace Zelk
