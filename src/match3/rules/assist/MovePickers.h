#pragma once

#include "match3/rules/search/SearchMatchesSystem.h"
#include "match3/rules/turn/GravitySystem.h"

#include <optional>

namespace Zelk {

// Which move is a good one: for hints, and for the players that balance levels. They try on copies of the level.

namespace UsefulMovesPicker {

// A move that serves the open goals, or makes a good special. When there is neither, any move; or with selectRandomMove
// false the best of the others. Nothing when the board has no move.
std::optional<PossibleMove> GetBestPossibleMove(const LevelState& level, const SimulationInputParams& params,
                                                bool selectRandomMove);

}  // namespace UsefulMovesPicker

namespace OptimalMovePicker {

// Two specials at once, or a long match; else it plays every move and takes the one that clears the most.
std::optional<PossibleMove> GetBestPossibleMove(const LevelState& level, const SimulationInputParams& params,
                                                GravitySystem& gravity);

// How much there is to do on a board: the less, the better.
float EvaluateGridWeight(const Grid& grid);

}  // namespace OptimalMovePicker

namespace HintSystemMovePicker {

// All moves that are as good as the best: a match of five or a colour bomb with another special, else what serves the
// open goals most. They are highlighted unless all are plain. False when there is none.
bool GetBestPossibleMoves(const LevelState& level, const SimulationInputParams& params,
                          SearchMatchesSystem::Moves& bestMoves, bool& shouldHighlight);

}  // namespace HintSystemMovePicker

}  // namespace Zelk
