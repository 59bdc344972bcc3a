#pragma once

#include "match3/rules/Grid.h"

namespace Zelk::CardinalDirectionsHelper {

// From the start to the edge of the board, holes too. Throws unless it is one direction: the walk would never end.
CoordsList GetCoordsInDirection(Coords start, CardinalDirections direction, const Grid& grid);

}  // namespace Zelk::CardinalDirectionsHelper
