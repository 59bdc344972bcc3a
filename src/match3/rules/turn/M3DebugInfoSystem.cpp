/*
 * Checks a finished board for tiles that should have fallen or have no colour, and stores a board
 * as a level file. FallStopReasons is filled during a fall and only adds the reason to the message
 * of FindStuckColumns.
 */
#include "match3/rules/turn/M3DebugInfoSystem.h"

#include "base/Error.h"
#include "base/File.h"

namespace Zelk {

void FallStopReasons::AddFallStopReason(Coords cell, StopReason reason) {
    auto& known = _reasons.at(IndexOf(cell));
    if (known) throw base::BadCall("the tile in " + cell.ToString() + " has stopped twice");
    known = reason;
}

std::string FallStopReasons::NameAt(Coords cell) const {
    const auto& reason = _reasons.at(IndexOf(cell));
    return reason ? base::ToText(*reason) : "Reason not found";
}

}  // namespace Zelk

namespace Zelk::M3DebugInfoSystem {

std::string FindStuckColumns(const Grid& grid, const FallStopReasons& reasons) {
    for (const Cell& cell : grid.Cells()) {
        // Water, cracked cells and cells covered by a larger item are empty by right, so they are
        // no gap.
        if (cell.HasTile() || cell.HasMultiSizeCellReference() || cell.IsAnyOf(CellState::Water | CellState::IsCracked))
            continue;
        const Cell* above = grid.GetCell(cell.Coords() + Coords(0, 1));
        // A tile above a gap is fine if it floats, enters a teleport, stands behind a wall or is
        // held by a Tnt counter.
        if (above && above->HasTile() && above->Tile.IsNoneOf(TileState::ZeroGravity) &&
            !above->Is(CellState::TeleportStart) && !grid.HasWallBetween(cell.Coords(), above->Coords()) &&
            grid.GetMainCellReference(*above, true).TntCount <= 0)
            return "ERROR: falling not finished in " + above->Coords().ToString() + " " +
                   reasons.NameAt(above->Coords()) + " Busy: " + std::to_string(above->IsBusy);
    }
    return {};
}

std::string FindUndefinedTiles(const Grid& grid) {
    for (const Cell& cell : grid.Cells())
        if (cell.Tile.Kind == TileKinds::Undefined) return "Undefined tile found in " + cell.Coords().ToString();
    return {};
}

void Save(LevelFile level, const Grid& grid, const std::filesystem::path& file) {
    // The level is a copy, so the caller's own keeps its board.
    level.Grid = grid;
    base::WriteFile(file, LevelBinarySerializer::Serialize(level));
}

}  // namespace Zelk::M3DebugInfoSystem
