#pragma once

#include "match3/rules/Grid.h"

#include <optional>
#include <vector>

namespace Zelk {

ENUM_OF(uint8_t, EdgeQuarterType, Corner, Recess, Face)

struct EdgeQuarterState {
    EdgeQuarterType QuarterType;
    float Angle;
    friend bool operator==(const EdgeQuarterState&, const EdgeQuarterState&) = default;
};

// An empty position beside the board, with the piece of outline in each of its quarters: SW, NW, NE, SE.
struct Edge {
    Zelk::Coords Coords;
    std::array<std::optional<EdgeQuarterState>, 4> States;
};

// The outline of a board, column by column from the south-west.
std::vector<Edge> GridPerimeterData(const Grid& grid);

}  // namespace Zelk
