#include "match3/rules/turn/M3DebugInfoSystem.h"

namespace Zelk::M3DebugInfoSystem {

std::string FindStuckColumns(const Grid& grid) {
    for (const Cell& cell : grid.Cells()) {
        if (cell.HasTile() || cell.HasMultiSizeCellReference() || cell.IsAnyOf(CellState::Water | CellState::IsCracked))
            continue;
        const Cell* above = grid.GetCell(cell.Coords() + Coords(0, 1));
        if (above && above->HasTile() && above->Tile.IsNoneOf(TileState::ZeroGravity) &&
            !above->Is(CellState::TeleportStart) && !grid.HasWallBetween(cell.Coords(), above->Coords()) &&
            grid.GetMainCellReference(*above, true).TntCount <= 0)
            return "ERROR: falling not finished in " + above->Coords().ToString() +
                   " Reason not found Busy: " + std::to_string(above->IsBusy);
    }
    return {};
}

std::string FindUndefinedTiles(const Grid& grid) {
    for (const Cell& cell : grid.Cells())
        if (cell.Tile.Kind == TileKinds::Undefined) return "Undefined tile found in " + cell.Coords().ToString();
    return {};
}

}  // namespace Zelk::M3DebugInfoSystem
