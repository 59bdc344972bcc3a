#pragma once

#include "match3/rules/Grid.h"

namespace Zelk::CellSelectionTools {

// The target of an effect that has no weights of its own: something in the way, else what an event wants, else a plain
// tile. Tiles with the additional states count as in the way. Nothing when there is none of these.
Cell* GetClassicTargetCell(Grid& grid, RandomSystem& random, TileState additionalState = TileState::None);

bool IsCellWithBlockerTile(const Grid& grid, const Cell& cell);

}  // namespace Zelk::CellSelectionTools
