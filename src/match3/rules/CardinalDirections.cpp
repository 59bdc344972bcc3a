/*
 * Converts between directions, kept as bits, and steps on the grid, where y grows to the north.
 * ToXY gives the step of a direction and GetCardinalDirectionFromCoords goes the other way;
 * moving, splitting diagonals and measuring distances rest on these two. ToXY answers zero for
 * anything but a single direction, and its callers here use that to tell a wrong argument and
 * throw.
 */
#include "match3/rules/CardinalDirections.h"

#include "base/Error.h"

#include <cstdlib>

namespace Zelk::CardinalDirectionsHelper {

using enum CardinalDirections;

static constexpr std::array Clockwise{N, NE, E, SE, S, SW, W, NW};

static std::string Named(CardinalDirections directions) { return base::ToText(directions); }

void CheckForSingleCardinalDirection(CardinalDirections directions) {
    const auto bits = static_cast<uint8_t>(directions);
    if (bits == 0) throw base::BadCall("[CardinalDirections]: Empty CardinalDirections");
    // Taking away 1 and masking clears the lowest bit, so something remains only if there were
    // several: E is 4 & 3 = 0, but N_S is 17 & 16 = 16.
    if (bits & (bits - 1)) throw base::BadCall("[CardinalDirections]: CardinalDirections has more than one direction");
}

Coords ToXY(CardinalDirections direction) {
    switch (direction) {
    case N:
        return {0, 1};
    case NE:
        return {1, 1};
    case E:
        return {1, 0};
    case SE:
        return {1, -1};
    case S:
        return {0, -1};
    case SW:
        return {-1, -1};
    case W:
        return {-1, 0};
    case NW:
        return {-1, 1};
    default:
        return {0, 0};
    }
}

Coords GoSingleCardinalDirection(Coords coords, CardinalDirections direction, int distance) {
    const Coords step = ToXY(direction);
    // None has a zero step too but is allowed, and leaves the coords where they are.
    if (step == Coords::Zero && direction != None)
        throw base::BadCall("cardinalDirections: not a single direction: " + Named(direction));
    return coords + distance * step;
}

bool IsAnyOf(CardinalDirections directions, CardinalDirections other) { return (directions & other) != None; }

CardinalDirections Reversed(CardinalDirections directions) {
    const auto bits = static_cast<uint8_t>(directions);
    if (bits == 0) throw base::BadCall("[CardinalDirections]: Empty CardinalDirections");
    // Turns the byte by four bits: NE, 2, becomes 32, SW. From SW the left shift gives 512, which
    // the cast cuts off, and the right shift gives 2 again. Sets turn as a whole, so N_S stays
    // N_S.
    return static_cast<CardinalDirections>(static_cast<uint8_t>(bits << 4 | bits >> 4));
}

CardinalDirections Join(CardinalDirections first, CardinalDirections second) {
    // The four cases take the two in either order: N with E ends here, E with N in the next line,
    // both as NE. Opposites and diagonals match none of them and throw below.
    if (IsAnyOf(first, N) && IsAnyOf(second, E_W)) return IsAnyOf(second, E) ? NE : NW;
    if (IsAnyOf(first, E) && IsAnyOf(second, N_S)) return IsAnyOf(second, N) ? NE : SE;
    if (IsAnyOf(first, S) && IsAnyOf(second, E_W)) return IsAnyOf(second, E) ? SE : SW;
    if (IsAnyOf(first, W) && IsAnyOf(second, N_S)) return IsAnyOf(second, N) ? NW : SW;
    if (first == second) throw base::BadCall("[CardinalDirections]: Two simple directions are equal!");
    throw base::BadCall("[CardinalDirections]: Can't join this two simple directions - " + Named(first) + " and " +
                        Named(second));
}

void DecomposeToHorVer(CardinalDirections diagonal, CardinalDirections& hor, CardinalDirections& ver) {
    const Coords step = ToXY(diagonal);
    // Only a diagonal steps along both axes. The throw comes before either result is written.
    if (step.X == 0 || step.Y == 0) throw base::BadCall(Named(diagonal) + " is not diag");
    hor = step.X > 0 ? E : W;
    ver = step.Y > 0 ? N : S;
}

DirectionList SplitIntoSingleDirections(CardinalDirections directions) {
    DirectionList single;
    // Goes by the clockwise table and not by the argument, so N_E_S_W gives N, E, S, W.
    for (const CardinalDirections direction : Clockwise)
        if (IsAnyOf(directions, direction)) single.Add(direction);
    return single;
}

SimplifiedDirections GetSimplifiedDirections(CardinalDirections direction) {
    switch (direction) {
    case N:
    case S:
        return SimplifiedDirections::Vertical;
    case E:
    case W:
        return SimplifiedDirections::Horizontal;
    case NE:
    case SW:
        return SimplifiedDirections::DiagonalNEToSW;
    case SE:
    case NW:
        return SimplifiedDirections::DiagonalNWToSE;
    default:
        throw base::BadCall("cardinalDirections: not a single direction: " + Named(direction));
    }
}

// Looks from the first to the second: from (0, 0) to (5, 1) is NE. Equal coords give None.
CardinalDirections GetCardinalDirectionFromCoords(Coords first, Coords second) {
    const int dx = second.X - first.X;
    const int dy = second.Y - first.Y;
    if (dx > 0) return dy > 0 ? NE : dy < 0 ? SE : E;
    if (dx < 0) return dy > 0 ? NW : dy < 0 ? SW : W;
    return dy > 0 ? N : dy < 0 ? S : None;
}

CardinalDirections GetCardinalDirectionInSameLineFromCoords(Coords first, Coords second) {
    if (first.X != second.X && first.Y != second.Y)
        throw base::BadCall("[CardinalDirections]: Cells are not on the same line " + first.ToString() + " and " +
                            second.ToString());
    // For one and the same cell this answers S, where the general function would say None.
    return first == second ? S : GetCardinalDirectionFromCoords(first, second);
}

bool GetDistanceAndDirrection(Coords first, Coords second, CardinalDirections& direction, int& distance) {
    // Reset before the check, so that after a false the caller holds None and 0 and not old
    // values.
    direction = None;
    distance = 0;
    if (first == second || (first.X != second.X && first.Y != second.Y)) return false;
    direction = GetCardinalDirectionFromCoords(first, second);
    // One of the two differences is 0 here, so the sum is the plain distance.
    distance = std::abs(first.X - second.X) + std::abs(first.Y - second.Y);
    return true;
}

}  // namespace Zelk::CardinalDirectionsHelper
