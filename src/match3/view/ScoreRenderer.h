#pragma once

#include "match3/rules/actions/GoalActions.h"

namespace Zelk {

class GridController;

// Points float up from the cell in which they were made, in the colour of the tiles that made them.
namespace ScoreRenderer {

// After a short while, so that those of one step do not all come at once.
void SpawnScore(GridController& board, const ActionScoreText& action);
// Nothing unless it is above 1.
std::string MultiplierText(float multiplier);

}  // namespace ScoreRenderer

}  // namespace Zelk
