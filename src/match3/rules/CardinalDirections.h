#pragma once

#include "base/Enum.h"
#include "match3/rules/Coords.h"

#include <array>

namespace Zelk {

// Bits run clockwise from north, so the opposite of a direction lies four bits on.
ENUM_OF(uint8_t, CardinalDirections, None = 0, N = 1, NE = 2, E = 4, SE = 8, S = 16, SW = 32, W = 64, NW = 128,
        N_S = 17, E_W = 68, N_E_S_W = 85)
FLAGS(CardinalDirections)

ENUM(SimplifiedDirections, Horizontal = 0, Vertical = 1, DiagonalNEToSW = 2, DiagonalNWToSE = 3)

using DirectionList = FixedList<CardinalDirections, 8>;

// Impossible arguments throw: they are mistakes of the caller.
namespace CardinalDirectionsHelper {

// In the order that matches and goals walk their neighbours; Grid::GetAdjacentCells has another.
inline constexpr std::array AllStraight{CardinalDirections::N, CardinalDirections::E, CardinalDirections::W,
                                        CardinalDirections::S};

void CheckForSingleCardinalDirection(CardinalDirections directions);
// One step; (0, 0) for none or several directions.
Coords ToXY(CardinalDirections direction);
Coords GoSingleCardinalDirection(Coords coords, CardinalDirections direction, int distance = 1);
bool IsAnyOf(CardinalDirections directions, CardinalDirections other);
CardinalDirections Reversed(CardinalDirections directions);
CardinalDirections Join(CardinalDirections first, CardinalDirections second);
void DecomposeToHorVer(CardinalDirections diagonal, CardinalDirections& hor, CardinalDirections& ver);
// Clockwise from north.
DirectionList SplitIntoSingleDirections(CardinalDirections directions);
SimplifiedDirections GetSimplifiedDirections(CardinalDirections direction);
// By the signs of the differences alone: any offset counts, not only neighbours.
CardinalDirections GetCardinalDirectionFromCoords(Coords first, Coords second);
CardinalDirections GetCardinalDirectionInSameLineFromCoords(Coords first, Coords second);
// False when the second does not lie straight north, east, south or west of the first.
bool GetDistanceAndDirrection(Coords first, Coords second, CardinalDirections& direction, int& distance);

}  // namespace CardinalDirectionsHelper

}  // namespace Zelk
