#include "match3/rules/actions/MoveActions.h"

#include "base/Log.h"

namespace Zelk {

// Puts the tile with that id from one cell into the other. A board on which it stands elsewhere stays as it is.
static void MoveTile(Grid& grid, Coords start, Coords end, int tileId) {
    Cell* from = grid.GetCell(start);
    Cell* to = grid.GetCell(end);
    if (!from || !to || from->Tile.Id != tileId) {
        base::LogError("Tile <{}> is not at {} on its way to {}", tileId, start.ToString(), end.ToString());
        return;
    }
    to->AddTile(from->Tile);
    from->HardRemoveTile(0);
}

void ActionMove::Apply(Grid& grid) const { MoveTile(grid, Start, End, TileId); }

void ActionTeleport::Apply(Grid& grid) const { MoveTile(grid, Start, End, TileId); }

void ActionSwapBoth::Apply(Grid& grid) const {
    Cell* first = grid.GetCell(Start);
    Cell* second = grid.GetCell(End);
    if (first && second) first->SwapTileWith(*second);
}

void ActionShuffle::Apply(Grid& grid) const {
    const Grid before = grid;
    for (const Move& move : Moves) {
        const Cell* from = before.FindCellByTileId(move.TileId);
        if (Cell* to = grid.GetCell(move.Target); from && to) to->Tile = from->Tile;
    }
}

void ActionMoveTornadoTiles::Apply(Grid& grid) const {
    for (const auto& [from, to] : FromToCoords) {
        Cell* old = grid.GetCell(from);
        Cell* target = grid.GetCell(to);
        if (!old || !target || old == target) continue;
        target->Tile = old->Tile;
        old->Tile = {};
        old->Add(CellState::NotAcceptingTiles);
    }
}

void ActionMoveTornadoTiles::AddAffectedCoords(CellSet& coords) const {
    for (const auto& [from, to] : FromToCoords) {
        coords.Add(from);
        coords.Add(to);
    }
}

void ActionMoveGondola::Apply(Grid& grid) const {
    if (TargetCoords() == Coords(StartCoords)) return;
    MoveTile(grid, StartCoords, TargetCoords(), TileId);
    grid.RefrehsAllCellsMultisizeCaches();
}

}  // namespace Zelk
