/*
 * Moves the tiles of the board by one step per call of SettleOneTurn. While a freeze lock is held
 * the call ends at once; otherwise tiles on teleport starts go first, and then each tile that can
 * fall leaves through a despawner, drops, slides or comes to rest. Whether something moved and
 * which cells settled is collected anew in each step, while locks and teleport counts last until
 * Clear. FallRoutes supplies the landing places, and TryMove makes the moves between cells and
 * records them.
 */
#include "match3/rules/turn/SettleTilesSystem.h"

#include "match3/rules/M3Constants.h"
#include "match3/rules/search/MatchableKinds.h"
#include "match3/rules/turn/Turn.h"

#include <algorithm>

namespace Zelk {

using enum CardinalDirections;
using namespace RoutingCellSystem;

void SettleTilesSystem::Clear() {
    _freezeLocks.clear();
    _teleportations.clear();
}

// A lock is kept once however often it is added, so a single RemoveFreezeLock releases it.
void SettleTilesSystem::AddFreezeLock(int lockId) {
    if (std::find(_freezeLocks.begin(), _freezeLocks.end(), lockId) == _freezeLocks.end())
        _freezeLocks.push_back(lockId);
}

void SettleTilesSystem::RemoveFreezeLock(int lockId) { std::erase(_freezeLocks, lockId); }

// Moves the tile of a cell and records it, if the other cell takes it.
template <class Action>
static bool TryMove(Turn& turn, Cell& from, Coords to, int teleportations) {
    Cell* target = turn.grid.GetCell(to);
    if (!target || !target->CanAcceptTile()) return false;
    from.SwapTileWith(*target);
    // After the swap the tile is in the target cell, so its id and the movement call have to read
    // it there, not from the cell it left.
    turn.AddAction(Action{from.Coords(), to, target->Tile.Id});
    turn.HandleMovementAction(target->Tile, from.Coords(), teleportations);
    return true;
}

// Whether a tile is on its way down the column to this cell, or can still come.
static bool IsColumnBusy(const Grid& grid, Coords coords) {
    CellSet seen;
    for (;;) {
        const Cell* cell = grid.GetCell(coords);
        // A column that leads back into itself through teleports brings nothing.
        if (!cell || seen.Contains(coords) || cell->IsAnyOf(CellState::NotAcceptingTiles) ||
            cell->HasMultiSizeCellReference() || cell->HasAnyWall(S))
            return false;
        // The nearest tile above decides: if it can fall, the column is busy; if it floats, it
        // holds back everything higher up.
        if (cell->HasTile()) return cell->Tile.IsNoneOf(TileState::ZeroGravity);
        if (cell->Is(CellState::Spawner)) return true;
        // A north wall matters only for an empty cell without a spawner, because a tile or spawner
        // in the cell itself is already below that wall.
        if (cell->HasAnyWall(N)) return false;
        seen.Add(coords);
        // Above a teleport's end the way goes on at its start, as tiles arrive from there;
        // elsewhere it goes one row up.
        coords = cell->Is(CellState::TeleportEnd) ? Coords(cell->Teleport.StartCoords) : coords + Coords(0, 1);
    }
}

static bool TrySlide(Turn& turn, Cell& cell, CellDir side, const FallRoutes& routes) {
    const FallPath& path = routes.From(cell.Coords());
    const Coords landing = side == CellDir::SE ? path.SouthEast : path.SouthWest;
    if (const Cell* target = turn.grid.GetCell(landing); !target || !target->CanAcceptTile()) return false;
    // A tile leaves the place to what falls there by itself. An item that has to get down does not wait when its own
    // way is closed.
    const Coords below = cell.Coords() - Coords(0, 1);
    // A drop item waits only if the cell below is on the grid and its route is not blocked; any
    // other tile always waits for a busy column.
    const bool waits = cell.Tile.Speciality != TileSpeciality::DropItem ||
                       (turn.grid.Contains(below) && routes.From(below).State != PathState::Blocked);
    // For a tile at (3, 5) that slides to SE, below is (3, 4) and the column is examined from (4,
    // 4) upwards.
    const Coords beside = below + Coords(side == CellDir::SE ? 1 : -1, 0);
    if (waits && IsColumnBusy(turn.grid, GoNorthDirectionExtruded(turn.grid, beside))) return false;
    return TryMove<ActionMove>(turn, cell, landing, 0);
}

// Only a tile in transition counts as settled, so one that was lying still before does not report
// a landing again in each step.
void SettleTilesSystem::Rest(Turn& turn, Cell& cell) {
    if (!cell.Tile.IsAnyOf(TileState::InTransition)) return;
    turn.FinalHandleMovementAction(cell.Tile, cell.Coords());
    _settledTiles.Add(cell.Coords());
}

// Counts by tile id, since the tile changes its cell with each passage. At the limit the tile
// rests here instead of going through, which ends loops of teleports.
void SettleTilesSystem::Teleport(Turn& turn, Cell& cell) {
    const int tileId = cell.Tile.Id;
    auto passed = std::find_if(_teleportations.begin(), _teleportations.end(),
                               [&](const Teleportations& entry) { return entry.tileId == tileId; });
    if (passed != _teleportations.end() && passed->count >= M3Constants::TeleportationsAllowedInOneTurn) {
        Rest(turn, cell);
        return;
    }
    // A closed exit costs no passage and does not bring the tile to rest; Fall still visits it
    // later in the same step.
    if (!TryMove<ActionTeleport>(turn, cell, cell.Teleport.EndCoords, 1)) return;
    _isTileMoved = true;
    if (passed == _teleportations.end())
        _teleportations.push_back({tileId, 1});
    else
        ++passed->count;
}

// An item that has reached the way out leaves the board.
static void Despawn(Turn& turn, Cell& cell) {
    turn.reactions.RegisterTileShouldReactOnDie(turn, {.TileCoords = cell.Coords(), .Tile = cell.Tile});
    // The copy outlives the removal: the actions below need the id and state after the cell has
    // lost its tile.
    Tile tile = cell.Tile;
    cell.HardRemoveTile(0);
    turn.AddAction(ActionVisualizeTileDestroy{cell.Coords(), tile.Id});
    if (tile.IsAnyOf(TileState::InTransition)) turn.FinalHandleMovementAction(tile, cell.Coords());
    turn.AddAction(ActionRemoveTile{cell.Coords(), tile.Id, tile.State});
}

void SettleTilesSystem::Fall(Turn& turn, Cell& cell, const FallRoutes& routes) {
    if (cell.Tile.Speciality == TileSpeciality::DropItem && cell.Is(CellState::Despawner)) {
        Despawn(turn, cell);
        _isTileMoved = true;
        return;
    }
    const FallPath& path = routes.From(cell.Coords());
    bool moved = TryMove<ActionMove>(turn, cell, path.South, 0);
    if (!moved) {
        // The side the cell currently points to is tried first, the other one only if that fails.
        // Turning the direction after a slide lets the next tile from this cell start with the
        // other side.
        moved = TrySlide(turn, cell, cell.CellDir, routes) || TrySlide(turn, cell, Opposite(cell.CellDir), routes);
        if (moved) cell.SwitchCellDir();
    }
    if (moved)
        _isTileMoved = true;
    else
        Rest(turn, cell);
}

// A tile that lands on one which now completes a match will fall on, and so will all above it.
bool SettleTilesSystem::HasSettledTiles(const Grid& grid) const {
    if (_settledTiles.IsEmpty()) return false;
    const MatchableKinds kinds(grid);
    // Works on a copy, because the loop runs over the original set. With tiles settled at (2, 3)
    // and (2, 5) and a match through (2, 2), both are removed and the step reports nothing
    // settled.
    CellSet settled = _settledTiles;
    for (const Coords coords : _settledTiles) {
        const Coords below = coords - Coords(0, 1);
        // A tile in the lowest row has nothing beneath it that could vanish, so it stays settled.
        if (!grid.Contains(below) || !kinds.HasMatchThrough(below)) continue;
        for (int y = coords.Y; y < MaxDimensionY; ++y) settled.Remove({coords.X, y});
    }
    return !settled.IsEmpty();
}

SettleTilesSystem::Step SettleTilesSystem::SettleOneTurn(Turn& turn, const FallRoutes& routes) {
    if (!_freezeLocks.empty()) return {.IsTileFrozen = true};
    _isTileMoved = false;
    _settledTiles = {};
    turn.grid.SortCellsForSettling();
    const auto falls = [](const Cell& cell) { return cell.HasTile() && cell.Tile.IsNoneOf(TileState::ZeroGravity); };
    // All teleports are done before the first fall, so a tile that has just come out can also fall
    // within this step.
    for (Cell& cell : turn.grid.Cells())
        if (cell.Is(CellState::TeleportStart) && falls(cell)) Teleport(turn, cell);
    for (Cell& cell : turn.grid.Cells())
        if (falls(cell)) Fall(turn, cell, routes);
    return {.IsTileMoved = _isTileMoved, .IsTileSettled = HasSettledTiles(turn.grid)};
}

}  // namespace Zelk
