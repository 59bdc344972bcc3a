#pragma once

#include "match3/rules/Grid.h"

namespace Zelk {

ENUM_OF(uint8_t, PathState, Blocked, Normal, Teleport)

// How a tile may leave its cell.
struct FallPath {
    PathState State = PathState::Blocked;
    CardinalDirections Directions = CardinalDirections::None;  // of S, SE and SW
    // Where it lands in each of them, past water and holes.
    SmallCoords South = Coords::OutOfGrid, SouthEast = Coords::OutOfGrid, SouthWest = Coords::OutOfGrid;
};

// The ways down from every cell. They are worked out anew only when something has changed on which they depend: walls,
// layers, holes, and tiles that do not fall.
class FallRoutes {
public:
    void Update(Grid& grid);
    const FallPath& From(Coords coords) const { return _paths[IndexOf(coords)]; }

private:
    std::array<uint32_t, MaxCells> _obstacles{};
    std::array<FallPath, MaxCells> _paths{};
};

namespace RoutingCellSystem {

// Every cell that a tile falling from here can pass.
void CollectCoordsInCellPath(const Grid& grid, const Cell& cell, CellSet& affectedCoords);

// Steps that pass over cells in which nothing stands, such as holes and water.
bool FreeCoordsToMove(const Grid& grid, Coords coords);
Coords GoSouthDirectionExtruded(const Grid& grid, Coords coords);
Coords GoNorthDirectionExtruded(const Grid& grid, Coords coords);
Coords GoDiagDirectionExtruded(const Grid& grid, Coords coords, CardinalDirections direction);

}  // namespace RoutingCellSystem

// The way of a gondola over water to the nearest flag, its own cell first; empty when there is none.
namespace PathFactory {

CoordsList GetGondolaPath(const Grid& grid, Coords start);
int GetGondolaOrientation(Coords current, Coords next);
Coords GetGondolaSize(int orientation);

}  // namespace PathFactory

}  // namespace Zelk
