/*
 * Steps from a start position in one direction and lists each position within the bounds; a start
 * outside them gives an empty list.
 */
#include "match3/rules/GridLines.h"

namespace Zelk::CardinalDirectionsHelper {

CoordsList GetCoordsInDirection(Coords start, CardinalDirections direction, const Grid& grid) {
    CheckForSingleCardinalDirection(direction);
    CoordsList line;
    for (Coords at = start; !grid.IsOutsideGridBounds(at.X, at.Y); at = at + ToXY(direction)) line.Add(at);
    return line;
}

}  // namespace Zelk::CardinalDirectionsHelper
