/*
 * Measures a level for the assist by the goals still open and by what the cells hold. Cells yield
 * pairs, the pairs are summed over the grid, and the sums go into the counts beside the goals that
 * are not redefined. Subtracting one such state from another tells how far the first lies above
 * the second.
 */
#include "match3/rules/AssistState.h"

#include "match3/rules/TileRules.h"

namespace Zelk {

AssistState::AssistState(const Zelk::GoalState& goalState, const Grid& grid) : GoalState(goalState) {
    for (const auto& [goal, count] : goalState)
        if (!IsAssistRedefined(goal)) _counts.Set(goal, count);
    // Has to come after the goals, so that a sum from the board replaces a goal's count under the
    // same key.
    for (const auto& [key, total] : GetGridAssistState(grid)) _counts.Set(key, total);
}

AssistState operator-(const AssistState& first, const AssistState& second) {
    AssistState rest;
    rest.GoalState = first.GoalState - second.GoalState;
    // A key with 5 against 3 leaves 2; one with 3 against 5 gets no entry, nor does a key that
    // only the second has.
    for (const auto& [key, value] : first)
        if (const int left = value - second._counts.Get(key); left > 0) rest._counts.Set(key, left);
    return rest;
}

GoalCounts AssistState::GetGridAssistState(const Grid& grid) {
    GoalCounts totals;
    for (const Cell& cell : grid.Cells())
        for (const auto& [key, value] : GetCellAssistState(cell)) totals.Add(key, value);
    return totals;
}

AssistPairs AssistState::GetCellAssistState(const Cell& cell) {
    constexpr TileState counted =
        TileState::ChainMod | TileState::IceCubeMod | TileState::VaseMod | TileState::SquidMod | TileState::IceBarMod;
    AssistPairs pairs;
    // A kind that counts for something of its own always tells; the others only with such a layer.
    if (cell.HasTile() && (cell.Tile.IsAnyOf(counted) || RulesOf(cell.Tile.Speciality).Assist.Goal != GoalType::None))
        Zelk::AddAssistState(cell.Tile, pairs);
    cell.AddAssistState(pairs);
    return pairs;
}

std::vector<GoalType> AssistState::GetAssistKeys(const Zelk::GoalState& goalState, const Grid& grid) {
    std::vector<GoalType> keys;
    for (const auto& [goal, count] : goalState)
        if (!IsAssistRedefined(goal)) keys.push_back(goal);
    for (const auto& [key, total] : GetGridAssistState(grid)) keys.push_back(key);
    return keys;
}

}  // namespace Zelk
