#include "match3/rules/actions/MoveActions.h"

#include "base/Log.h"
#include "match3/rules/search/RoutingCellSystem.h"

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

// It lies there as it does at the end of the ride. One that still lay across a bend would cover a cell beside the
// water, and whatever falls there meanwhile would wait for it.
void ActionMoveGondola::Apply(Grid& grid) const {
    if (TargetCoords() == Coords(StartCoords)) return;
    MoveTile(grid, StartCoords, TargetCoords(), TileId);
    if (Cell* cell = grid.GetCell(TargetCoords()); cell && cell->Tile.Id == TileId) {
        const int orientation = Path[Path.Count() - 1].Orientation;
        const Coords size = PathFactory::GetGondolaSize(orientation);
        cell->Tile.SetParam(TileParamEnum::SizeX, size.X);
        cell->Tile.SetParam(TileParamEnum::SizeY, size.Y);
        cell->Tile.SetParam(TileParamEnum::GondolaOrientation, orientation);
    }
    grid.RefreshMultiSizeMarks();
}

}  // namespace Zelk
