/*
 * Reads a board without changing it: tiles near a position, the extent of a colour, obstacles on a
 * way down, and how a flight should bend. The flight helper stores the extremes of the existing
 * cells once, so it doesn't follow later changes of the board.
 */
#include "match3/rules/GridQueries.h"

#include <cstdlib>

namespace Zelk {

FixedList<const Tile*, 9> GetTilesAround(const Grid& grid, Coords coords) {
    FixedList<const Tile*, 9> tiles;
    for (int y = -1; y <= 1; ++y)
        for (int x = -1; x <= 1; ++x)
            if (const Cell* cell = grid.GetCell(coords + Coords(x, y)); cell && cell->HasTile()) tiles.Add(&cell->Tile);
    return tiles;
}

std::optional<Rectangle> GetBoundingRect(const Grid& grid, TileKinds kind) {
    std::optional<Rectangle> all;
    for (const Cell& cell : grid.Cells()) {
        const Rectangle one{cell.Coords().X, cell.Coords().Y};
        if (cell.IsTileKind(kind)) all = Rectangle::Union(all.value_or(one), one);
    }
    if (!all) return {};
    return Rectangle::Create(all->Left(), all->Bottom(), all->Right(), all->Top());
}

bool IsRouteBlocked(const Grid& grid, Coords source, Coords target) {
    if (std::abs(source.X - target.X) > 1) return false;
    const bool isStraight = source.X == target.X;
    // A move to the next column can cross over at any row above the target, so it is blocked when
    // every one of those rows has a side wall, or at once where a row is closed both below and
    // sideways. From (2, 5) to (3, 3), rows 5 and 4 are checked.
    bool isWalledIn = !isStraight;
    for (int y = source.Y; y > target.Y; --y) {
        const Coords at(source.X, y), below(source.X, y - 1);
        const bool down = grid.HasWallBetween(at, below);
        const bool side = !isStraight && grid.HasWallBetween(at, {target.X, y});
        if (isStraight ? down || grid.HasStateAt(below, TileState::HiveMod) : down && side) return true;
        isWalledIn &= side;
    }
    return isWalledIn;
}

TrajectoryMultiplierDeterminer::TrajectoryMultiplierDeterminer(const Grid& grid) {
    for (const Coords c : grid.ExistingCells()) {
        _min = {std::min(_min.X, c.X), std::min(_min.Y, c.Y)};
        _max = {std::max(_max.X, c.X), std::max(_max.Y, c.Y)};
    }
}

int TrajectoryMultiplierDeterminer::GetTrajectoryMultiplier(std::span<const int> sourceCoordXValues) const {
    if (std::ranges::any_of(sourceCoordXValues, [&](int x) { return x <= _min.X + 1; })) return -1;
    return std::ranges::any_of(sourceCoordXValues, [&](int x) { return x >= _max.X - 1; }) ? 1 : 0;
}

bool TrajectoryMultiplierDeterminer::IsPointOutsideBoardRegion(BoardPoint point, int offsetX, int offsetY) const {
    const auto isOutside = [](float at, int from, int to) {
        return at < static_cast<float>(from) || at > static_cast<float>(to);
    };
    // A cell reaches one unit past its coordinate, hence the + 1. Columns 0 to 8 span 0 to 9, or 1
    // to 8 with an offset of 1; a point on the border is still inside.
    return isOutside(point.x, _min.X + offsetX, _max.X - offsetX + 1) ||
           isOutside(point.y, _min.Y + offsetY, _max.Y - offsetY + 1);
}

}  // namespace Zelk
