#pragma once

#include "match3/rules/search/SearchMatchesSystem.h"
#include "match3/rules/turn/SimulationInputParams.h"

#include <span>

namespace Zelk {

// Where boosters go that the game places by itself. The order of equally good cells is drawn from a generator of its
// own, never from that of the turn.
namespace AutoBoosterInputFactory {

// Cells outside all moves come first. With ordered set, those of moves follow, the least useful moves first; with the
// special check alone they are offered only when there are no others. Without either, any plain tile will do.
CoordsList GetAppropriateCells(const Grid& grid, const SimulationSettings& settings, RandomSystem& order,
                               bool useSpecialCheck, bool ordered);
bool CanPlaceAllExtraBoosters(const Grid& grid, int count);
// A plain tile that a booster may replace.
bool IsAppropriateCell(const Cell& cell);

struct AutoBoostPlayerInput {
    int Index;  // in the list of boosters
    PlayerInput Input;
};
using AutoBoostInputs = FixedList<AutoBoostPlayerInput, 8>;

// The inputs that put boosters on the board, as many as there is room for. A place or direction that a booster leaves
// open is drawn; with ordered set it goes to the first cell.
AutoBoostInputs GetInputForAutoBoost(std::span<const PendingBooster> boosters, const Grid& grid,
                                     const SimulationSettings& settings, RandomSystem& random, RandomSystem& order,
                                     bool useSpecialCheck, bool ordered);

}  // namespace AutoBoosterInputFactory

}  // namespace Zelk
