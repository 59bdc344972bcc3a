/*
 * Finds the empty positions that touch a cell, diagonally too, and works out for each quarter
 * which piece of outline it needs. A quarter depends on its two side neighbours and the diagonal
 * one between them, and the diagonal counts only when both sides are empty.
 */
#include "match3/rules/GridPerimeterData.h"

#include <algorithm>

namespace Zelk {

static std::optional<EdgeQuarterState> QuarterState(bool first, bool corner, bool second, float baseAngle) {
    if (first && second) return EdgeQuarterState{EdgeQuarterType::Recess, 270 - baseAngle};
    if (first) return EdgeQuarterState{EdgeQuarterType::Face, 360 - baseAngle};
    if (second) return EdgeQuarterState{EdgeQuarterType::Face, 270 - baseAngle};
    if (corner) return EdgeQuarterState{EdgeQuarterType::Corner, 270 - baseAngle};
    return {};
}

std::vector<Edge> GridPerimeterData(const Grid& grid) {
    // Clockwise from south, so that each quarter lies between two neighbours of this list.
    using enum CardinalDirections;
    constexpr std::array around{S, SW, W, NW, N, NE, E, SE};

    std::vector<Edge> edges;
    // The scan reaches one position past the outermost cells. With no cells, only (-1, -1) is
    // visited and the result is empty.
    Coords last(-2, -2);
    for (const Coords c : grid.ExistingCells()) last = {std::max(last.X, c.X), std::max(last.Y, c.Y)};
    for (int x = -1; x <= last.X + 1; ++x)
        for (int y = -1; y <= last.Y + 1; ++y) {
            const Coords coords(x, y);
            if (grid.Contains(coords)) continue;
            bool exists[around.size()];
            for (size_t i = 0; i < around.size(); ++i)
                exists[i] = grid.Contains(CardinalDirectionsHelper::GoSingleCardinalDirection(coords, around[i]));
            if (std::none_of(std::begin(exists), std::end(exists), [](bool e) { return e; })) continue;
            Edge& edge = edges.emplace_back(Edge{coords, {}});
            // Quarter 3 looks at E, SE and, through the modulo, S again; its base angle is 270, so
            // a recess there has angle 0.
            for (int q = 0; q < 4; ++q)
                edge.States[q] = QuarterState(exists[2 * q], exists[2 * q + 1], exists[(2 * q + 2) % 8], 90.0f * q);
        }
    return edges;
}

}  // namespace Zelk
