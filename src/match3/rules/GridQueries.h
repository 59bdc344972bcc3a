#pragma once

#include "match3/rules/Grid.h"
#include "match3/rules/Rectangle.h"

#include <optional>
#include <span>

// Looks at a board that no rule needs: for tools and effects.
namespace Zelk {

// Of the 3 × 3 cells, row by row.
FixedList<const Tile*, 9> GetTilesAround(const Grid& grid, Coords coords);
// From the north-west tile of that colour, so its height is 0 or less.
std::optional<Rectangle> GetBoundingRect(const Grid& grid, TileKinds kind);
// Whether walls or a hive keep a tile from coming down its column, or over to the next one.
bool IsRouteBlocked(const Grid& grid, Coords source, Coords target);

// To which side a flight bows, so that it stays above the board.
class TrajectoryMultiplierDeterminer {
public:
    explicit TrajectoryMultiplierDeterminer(const Grid& grid);

    // -1 from the two westernmost columns, else 1 from the two easternmost, else 0.
    int GetTrajectoryMultiplier(std::span<const int> sourceCoordXValues) const;
    bool IsPointOutsideBoardRegion(BoardPoint point, int offsetX, int offsetY) const;

private:
    Coords _min{MaxDimensionX, MaxDimensionY}, _max{-1, -1};
};

}  // namespace Zelk
