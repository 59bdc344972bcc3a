#pragma once

#include "match3/rules/FixedList.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace Zelk {

// A point in board units; views turn it into their own vectors.
struct BoardPoint {
    float x = 0, y = 0;
    friend bool operator==(const BoardPoint&, const BoardPoint&) = default;
};

// A board position: X is the column and grows east, Y the row and grows north; (0, 0) is the south-west corner.
struct Coords {
    int X = 0;
    int Y = 0;

    constexpr Coords() = default;
    constexpr Coords(int x, int y) : X(x), Y(y) {}
    explicit constexpr Coords(BoardPoint point) : X(static_cast<int>(point.x)), Y(static_cast<int>(point.y)) {}

    static const Coords OutOfGrid;  // (-1, -1): no position
    static const Coords Zero;

    constexpr int SqrMagnitude() const { return X * X + Y * Y; }
    constexpr bool IsUnitDistanceFrom(Coords other) const { return (*this - other).SqrMagnitude() == 1; }
    float DistanceFrom(BoardPoint anchor) const;
    float SqrDistanceFrom(BoardPoint anchor) const;
    constexpr BoardPoint ToPoint() const { return {static_cast<float>(X), static_cast<float>(Y)}; }
    // A quarter turn clockwise about the origin: east becomes south.
    constexpr Coords Perp() const { return {Y, -X}; }

    int GetHashCode() const;
    std::string ToString() const;
    static bool StringToCoords(std::string_view text, Coords& coords);

    friend constexpr bool operator==(Coords, Coords) = default;
    friend constexpr Coords operator+(Coords a, Coords b) { return {a.X + b.X, a.Y + b.Y}; }
    friend constexpr Coords operator-(Coords a, Coords b) { return {a.X - b.X, a.Y - b.Y}; }
    friend constexpr Coords operator*(int k, Coords a) { return {k * a.X, k * a.Y}; }
    friend constexpr Coords operator/(Coords a, int k) { return {a.X / k, a.Y / k}; }
    // Row by row from the south-west corner.
    friend constexpr bool operator<(Coords a, Coords b) { return a.Y != b.Y ? a.Y < b.Y : a.X < b.X; }
    friend constexpr bool operator>(Coords a, Coords b) { return b < a; }
};

inline constexpr Coords Coords::OutOfGrid{-1, -1};
inline constexpr Coords Coords::Zero{0, 0};

// Coords in two bytes, for what is stored on the board or in a record; converts both ways by itself.
struct SmallCoords {
    int8_t x, y;

    SmallCoords() = default;
    constexpr SmallCoords(Coords c) : x(static_cast<int8_t>(c.X)), y(static_cast<int8_t>(c.Y)) {}
    constexpr operator Coords() const { return {x, y}; }
    friend constexpr bool operator==(SmallCoords, SmallCoords) = default;
};

using CoordsList = FixedList<SmallCoords, 121>;

namespace CoordsHelper {

bool IsAdjacent(Coords first, Coords second);
// Throws when the two share neither row nor column.
int DistanceBetweenCoordsOnTheSameLine(Coords first, Coords second);
// The square around a position, column by column from the south-west; at most 11 x 11.
CoordsList GetCoordsAround(Coords coords, int distance, bool includeCenter);

}  // namespace CoordsHelper

}  // namespace Zelk
