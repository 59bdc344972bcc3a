/*
 * Works out where a tile can go from its cell: straight down, diagonally down or through a
 * teleport, and finds the way of a gondola over water. The blocking tests decide which directions
 * are open, RouteCell turns them into a FallPath, and FallRoutes keeps one path per cell. Update
 * packs what the routes depend on into one number per cell and computes the paths again only when
 * a number differs. It therefore has to run after the board changes and before From is asked.
 */
#include "match3/rules/search/RoutingCellSystem.h"

namespace Zelk {

using enum CardinalDirections;
using CardinalDirectionsHelper::GoSingleCardinalDirection;

namespace RoutingCellSystem {

bool FreeCoordsToMove(const Grid& grid, Coords coords) {
    const Cell* cell = grid.GetCell(coords);
    if (!cell) return false;
    // For a cell covered by a larger object, the main cell of that object decides.
    const Cell& mainCell = grid.GetMainCellReference(*cell, false);
    if (mainCell.IsNoneOf(CellState::Water | CellState::FlagEnd)) return true;
    // Over water or a flag, a blocker gives something to stand on, unless it is a gondola.
    return mainCell.HasTile() && mainCell.Tile.IsBlocker() && mainCell.Tile.Speciality != TileSpeciality::Gondola;
}

// Takes at least one step, so the start itself is never returned. When nothing below can hold a
// tile, Y ends at -1 and the caller has to expect a place off the board.
Coords GoSouthDirectionExtruded(const Grid& grid, Coords coords) {
    do --coords.Y;
    while (coords.Y >= 0 && !FreeCoordsToMove(grid, coords));
    return coords;
}

Coords GoNorthDirectionExtruded(const Grid& grid, Coords coords) {
    do ++coords.Y;
    while (coords.Y < grid.Height && !FreeCoordsToMove(grid, coords));
    return coords;
}

// Only the first step is diagonal; from there the way goes straight down past water and holes.
Coords GoDiagDirectionExtruded(const Grid& grid, Coords coords, CardinalDirections direction) {
    coords = GoSingleCardinalDirection(coords, direction);
    while (!grid.IsOutsideGridBounds(coords.X, coords.Y) && !FreeCoordsToMove(grid, coords)) --coords.Y;
    return coords;
}

// Nothing can ever stand there while this turn's layers last.
static bool IsHardBlocked(const Cell* cell) {
    return !cell || cell->IsAnyOf(CellState::NotAcceptingTiles) || cell->HasMultiSizeCellReference();
}

// What stands there never falls.
static bool IsSoftBlocked(const Cell& cell) { return cell.HasTile() && cell.Tile.IsAnyOf(TileState::ZeroGravity); }

static bool IsSouthBlocked(const Grid& grid, const Cell& cell) {
    const Cell* landing = grid.GetCell(GoSouthDirectionExtruded(grid, cell.Coords()));
    // The order matters: a missing landing cell counts as hard blocked, which ends the test before
    // it is dereferenced. Walls are read only at the two ends, not in the cells passed over.
    return IsHardBlocked(landing) || IsSoftBlocked(*landing) || cell.HasAnyWall(S) || landing->HasAnyWall(N);
}

static bool IsDiagonalBlocked(const Grid& grid, const Cell& cell, CardinalDirections direction) {
    const Coords from = cell.Coords();
    const Coords to = GoSingleCardinalDirection(from, direction);
    // This looks at the direct diagonal neighbour, not at the cell reached after sliding down, so
    // a hole there closes the way.
    const Cell* landing = grid.GetCell(to);
    if (IsHardBlocked(landing) || IsSoftBlocked(*landing) ||
        landing->IsAnyOf(CellState::TeleportEnd | CellState::Spawner))
        return true;
    // Two ways lead there: first down or first to the side. One must be open.
    const Coords below(from.X, to.Y), beside(to.X, from.Y);
    const bool isWalledBelow = grid.HasWallBetween(from, below) || grid.HasWallBetween(below, to);
    const bool isWalledBeside = grid.HasWallBetween(from, beside) || grid.HasWallBetween(beside, to);
    // A way is shut by a wall, but a hard-blocked corner cell counts only when the other way is
    // walled. Without walls a tile slips between two blocked corners.
    return (isWalledBelow && isWalledBeside) || (isWalledBeside && IsHardBlocked(grid.GetCell(below))) ||
           (isWalledBelow && IsHardBlocked(grid.GetCell(beside)));
}

static FallPath RouteCell(const Grid& grid, const Cell& cell) {
    // A teleport start leads only to its end, so no directions are set and the target has to be
    // read from the cell's Teleport.
    if (cell.Is(CellState::TeleportStart)) {
        const Cell* end = grid.GetCell(cell.Teleport.EndCoords);
        return {IsHardBlocked(end) || IsSoftBlocked(*end) ? PathState::Blocked : PathState::Teleport};
    }
    FallPath path;
    if (cell.HasMultiSizeCellReference()) return path;
    if (!IsSouthBlocked(grid, cell)) path.Directions |= S;
    for (const CardinalDirections diagonal : {SE, SW})
        if (!IsDiagonalBlocked(grid, cell, diagonal)) path.Directions |= diagonal;
    if (path.Directions != None) path.State = PathState::Normal;
    // Landing places are filled in for open directions only; the others stay OutOfGrid.
    if (HasAny(path.Directions, S)) path.South = GoSouthDirectionExtruded(grid, cell.Coords());
    if (HasAny(path.Directions, SE)) path.SouthEast = GoDiagDirectionExtruded(grid, cell.Coords(), SE);
    if (HasAny(path.Directions, SW)) path.SouthWest = GoDiagDirectionExtruded(grid, cell.Coords(), SW);
    return path;
}

// Spreads from the cell until no new one is reached. The result set also serves as the list of
// visited cells, which stops loops through teleports; cells already in it on entry are not
// followed again.
void CollectCoordsInCellPath(const Grid& grid, const Cell& cell, CellSet& affectedCoords) {
    CellSet waiting;
    waiting.Add(cell.Coords());
    while (!waiting.IsEmpty()) {
        const Coords coords = *waiting.begin();
        waiting.Remove(coords);
        if (affectedCoords.Contains(coords)) continue;
        affectedCoords.Add(coords);
        // The dereference relies on RouteCell, which opens no way to a cell that does not exist.
        const Cell& from = *grid.GetCell(coords);
        const FallPath path = RouteCell(grid, from);
        if (path.State == PathState::Teleport) waiting.Add(from.Teleport.EndCoords);
        if (HasAny(path.Directions, S)) waiting.Add(path.South);
        // The direct neighbour is added instead of the landing place, so a water cell that is
        // passed diagonally is collected as well.
        for (const CardinalDirections diagonal : {SE, SW})
            if (HasAny(path.Directions, diagonal)) waiting.Add(GoSingleCardinalDirection(coords, diagonal));
    }
}

}  // namespace RoutingCellSystem

// All of a cell that a route reads, or 0 for a hole.
static uint32_t ObstaclesAt(const Grid& grid, const Cell& cell) {
    constexpr CellState onTheWay = CellState::TeleportStart | CellState::TeleportEnd | CellState::Spawner |
                                   CellState::NotAcceptingTiles | CellState::Water | CellState::FlagEnd;
    constexpr CellState walls = CellState::Wall | CellState::InvisibleWall | CellState::DestructibleWall;
    // The lowest bit tells an existing plain cell from a hole. A cell whose only obstacle is a
    // wall on side 2 gives 1 + (8 << 2) = 33.
    uint32_t obstacles = 1;
    if (cell.HasTile() && cell.Tile.IsAnyOf(TileState::ZeroGravity)) obstacles |= 2;
    if (cell.HasMultiSizeCellReference()) obstacles |= 4;
    if (cell.IsAnyOf(walls))
        for (int side = 0; side < 4; ++side)
            if (cell.HasAnyWall(CardinalDirectionsHelper::AllStraight[side])) obstacles |= 8u << side;
    if (cell.IsAnyOf(onTheWay)) {
        // The index of the far end is part of the number, so a teleport that is pointed elsewhere
        // also causes new routes.
        if (cell.Is(CellState::TeleportStart)) obstacles |= 1u << 7 | IndexOf(cell.Teleport.EndCoords) << 16;
        if (cell.Is(CellState::TeleportEnd)) obstacles |= 1u << 8;
        if (cell.Is(CellState::Spawner)) obstacles |= 1u << 9;
        if (cell.Is(CellState::NotAcceptingTiles)) obstacles |= 1u << 10;
    }
    if ((cell.IsAnyOf(CellState::Water | CellState::FlagEnd) || cell.HasMultiSizeCellReference()) &&
        !RoutingCellSystem::FreeCoordsToMove(grid, cell.Coords()))
        obstacles |= 1u << 11;
    return obstacles;
}

// A cell that still carries a mark counts too, so marks are refreshed even when the tile behind
// them is gone.
static bool HasBigObjects(const Grid& grid) {
    for (const Cell& cell : grid.Cells())
        if (cell.HasMultiSizeCellReference() || cell.Is(CellState::Tnt) ||
            (cell.Tile.HasParams() && cell.Tile.HasParam(TileParamEnum::SizeX)))
            return true;
    return false;
}

void FallRoutes::Update(Grid& grid) {
    // The marks must be up to date first, because both the obstacle numbers and the routes read
    // them.
    if (HasBigObjects(grid)) grid.RefreshMultiSizeMarks();
    std::array<uint32_t, MaxCells> obstacles{};
    for (const Cell& cell : grid.Cells()) obstacles[IndexOf(cell.Coords())] = ObstaclesAt(grid, cell);
    // Anything new that RouteCell comes to depend on must also go into ObstaclesAt, or old paths
    // would be kept here.
    if (obstacles == _obstacles) return;
    _obstacles = obstacles;
    for (const Cell& cell : grid.Cells()) _paths[IndexOf(cell.Coords())] = RoutingCellSystem::RouteCell(grid, cell);
}

namespace PathFactory {

CoordsList GetGondolaPath(const Grid& grid, Coords start) {
    // Breadth first; every cell knows from where it was reached.
    CoordsList reached{start};
    // Holds, for each index in reached, the index of the cell before it. If reached is A, B, C in
    // a line, cameFrom is 0, 0, 1 and the way back from C gives C, B.
    int cameFrom[MaxCells] = {};
    CellSet visited;
    visited.Add(start);
    for (int next = 0; next < reached.Count(); ++next) {
        const Coords coords = reached[next];
        const Cell* cell = grid.GetCell(coords);
        if (cell && cell->Is(CellState::FlagEnd)) {
            CoordsList back, path;
            // Index 0 is the start, so the walk back ends there and the start is put in front
            // separately.
            for (int place = next; place > 0; place = cameFrom[place]) back.Add(reached[place]);
            path.Add(start);
            for (int i = back.Count() - 1; i >= 0; --i) path.Add(back[i]);
            return path;
        }
        for (const CardinalDirections direction : CardinalDirectionsHelper::AllStraight) {
            const Coords beside = GoSingleCardinalDirection(coords, direction);
            const Cell* water = grid.GetCell(beside);
            // Only water is entered, so apart from the start a flag is found only on a cell that
            // is also water. Marking cells when they are queued keeps each from entering the list
            // twice.
            if (!water || !water->Is(CellState::Water) || visited.Contains(beside)) continue;
            visited.Add(beside);
            cameFrom[reached.Count()] = next;
            reached.Add(beside);
        }
    }
    return {};
}

// Returns degrees: 0 for east, 90 for north, 270 for south. Every other step gives 180, including
// no step at all.
int GetGondolaOrientation(Coords current, Coords next) {
    const Coords step = next - current;
    if (step.X > 0 && step.Y == 0) return 0;
    if (step.X == 0 && step.Y != 0) return step.Y > 0 ? 90 : 270;
    return 180;
}

Coords GetGondolaSize(int orientation) { return orientation == 90 || orientation == 270 ? Coords(1, 2) : Coords(2, 1); }

}  // namespace PathFactory

}  // namespace Zelk
