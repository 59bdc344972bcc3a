#pragma once

#include "match3/rules/GoalState.h"

#include <vector>

namespace Zelk {

// The quantities by which the assist measures a level: goals left, and what stands on the board. Where the board says
// how much there is of a goal, that holds.
class AssistState {
public:
    AssistState() = default;
    AssistState(const Zelk::GoalState& goalState, const Grid& grid);

    float GetValue(GoalType key) const { return static_cast<float>(_counts.Get(key)); }
    void RemoveNonPositiveValues() { _counts.RemoveNonPositiveValues(); }
    const AssistPair* begin() const { return _counts.begin(); }
    const AssistPair* end() const { return _counts.end(); }

    // What the first has above the second.
    friend AssistState operator-(const AssistState& first, const AssistState& second);

    static GoalCounts GetGridAssistState(const Grid& grid);
    static AssistPairs GetCellAssistState(const Cell& cell);
    // Goals first, then the board; a key may come twice.
    static std::vector<GoalType> GetAssistKeys(const Zelk::GoalState& goalState, const Grid& grid);

    Zelk::GoalState GoalState;

private:
    GoalCounts _counts;
};

}  // namespace Zelk
