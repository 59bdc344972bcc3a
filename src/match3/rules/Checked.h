#pragma once

#include "base/Error.h"
#include "match3/rules/Grid.h"

#include <limits>

// What comes from a file becomes part of a board through these. They throw BadData for what the rules could not bear.
namespace Zelk {

template <class Small>
Small CheckedCount(int value, int most = std::numeric_limits<Small>::max()) {
    if (value < 0 || value > most)
        throw base::BadData(std::to_string(value) + " is no number from 0 to " + std::to_string(most));
    return static_cast<Small>(value);
}

template <class Enum, class Number>
Enum CheckedName(Number number) {
    const auto value = static_cast<int64_t>(number);
    if (EnumerationOf(Enum()).NameOf(value).empty())
        throw base::BadData("there is no " + std::string(EnumerationOf(Enum()).Name()) + " " + std::to_string(value));
    return static_cast<Enum>(value);
}

// A colour, None or Undefined.
TileKinds CheckedKind(int kind);
Coords CheckedCoords(Coords coords);
// An end that is not on the board stands for "none".
CellTeleport CheckedTeleport(Coords start, Coords end, int colorId);
// When all cells are there: teleports lead somewhere, and tiles have sizes and colours that exist. A destructible wall
// that only one of its cells knows, as in older files, is made known to the other.
void CompleteLoadedBoard(Grid& grid);

}  // namespace Zelk
