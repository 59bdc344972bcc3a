/*
 * Does arithmetic on rectangles of whole cells, kept as a corner and a size, with the right and
 * bottom edges computed from them. Create takes edges instead, and Intersect and Union go through
 * it to turn their results back into a size. Sizes are not checked, so the tests expect a width
 * and height that are not negative.
 */
#pragma once

#include "match3/rules/Coords.h"

#include <algorithm>

namespace Zelk {

// Whole cells, from the corner with the smaller numbers; that one is called the top. A size may be negative.
struct Rectangle {
    int X = 0, Y = 0, Width = 0, Height = 0;

    static constexpr Rectangle Create(int left, int top, int right, int bottom) {
        return {left, top, right - left, bottom - top};
    }

    int Left() const { return X; }
    int Top() const { return Y; }
    int Right() const { return X + Width; }
    int Bottom() const { return Y + Height; }
    Coords LeftTop() const { return {Left(), Top()}; }
    Coords RightTop() const { return {Right(), Top()}; }
    Coords LeftBot() const { return {Left(), Bottom()}; }
    Coords RightBot() const { return {Right(), Bottom()}; }
    Coords Size() const { return {Width, Height}; }
    // The sum is halved as a float, so a width of 3 from X 0 has its centre at 1.5.
    BoardPoint Center() const { return {static_cast<float>(X + Right()) / 2, static_cast<float>(Y + Bottom()) / 2}; }
    // True just for four zeros: a rectangle of no width at X 3 is not empty.
    bool IsEmpty() const { return *this == Rectangle(); }

    // The right and bottom edges are outside; for Bordered they belong to it.
    bool Contains(Coords c) const { return X <= c.X && c.X < Right() && Y <= c.Y && c.Y < Bottom(); }
    bool Bordered(Coords c) const { return X <= c.X && c.X <= Right() && Y <= c.Y && c.Y <= Bottom(); }
    // Edges may coincide, so a rectangle contains itself.
    bool Contains(const Rectangle& r) const {
        return X <= r.X && r.Right() <= Right() && Y <= r.Y && r.Bottom() <= Bottom();
    }
    // True when at least one corner of r lies inside this rectangle or on its edge.
    bool BorderWith(const Rectangle& r) const {
        return Bordered(r.LeftTop()) || Bordered(r.RightTop()) || Bordered(r.LeftBot()) || Bordered(r.RightBot());
    }
    // Needs cells in common: with X from 0 to 2 and from 2 to 4 the test 2 < 2 fails, although
    // Intersect still returns a rectangle of width 0 at X 2.
    bool IntersectsWith(const Rectangle& r) const {
        return r.X < Right() && X < r.Right() && r.Y < Bottom() && Y < r.Bottom();
    }

    // Those that only touch have a line in common.
    static Rectangle Intersect(const Rectangle& a, const Rectangle& b) {
        const Rectangle both = Create(std::max(a.X, b.X), std::max(a.Y, b.Y), std::min(a.Right(), b.Right()),
                                      std::min(a.Bottom(), b.Bottom()));
        // A gap between the two shows as a negative size: X from 0 to 2 and from 5 to 7 gives 2 -
        // 5 = -3. A size of 0 is kept.
        return both.Width < 0 || both.Height < 0 ? Rectangle() : both;
    }
    // The smallest rectangle around both, with any gap between them. An empty one still counts as
    // a point at zero and stretches the result to there.
    static Rectangle Union(const Rectangle& a, const Rectangle& b) {
        return Create(std::min(a.X, b.X), std::min(a.Y, b.Y), std::max(a.Right(), b.Right()),
                      std::max(a.Bottom(), b.Bottom()));
    }
    // Moves every edge outwards, so the size grows by twice the amount: X 2 with width 3, inflated
    // by 1, becomes X 1 with width 5. Negative amounts shrink it.
    void Inflate(int width, int height) { *this = {X - width, Y - height, Width + 2 * width, Height + 2 * height}; }
    void Offset(Coords by) { *this = {X + by.X, Y + by.Y, Width, Height}; }

    std::string ToString() const {
        return "X: " + std::to_string(X) + ", Y: " + std::to_string(Y) + ", Width: " + std::to_string(Width) +
               ", Height: " + std::to_string(Height) + "\n";
    }
    friend bool operator==(const Rectangle&, const Rectangle&) = default;
};

}  // namespace Zelk
