/*
 * Computes the points for curved flights from a start to an end. Most points come from Beside,
 * which goes a share of the way along and steps aside by a share of its length, so a curve keeps
 * its shape at any distance. Each path closes with the exact end.
 */
#include "ui/effects/PathFactory.h"

#include <cmath>

namespace Zelk::PathFactory {

namespace {

// At a share of the way, and by a share of its length to the left of it.
Vec2 Beside(Vec2 start, Vec2 end, float along, float left) {
    // From (0, 0) to (100, 0), a share of 0.25 and 0.2 to the left give (25, 20).
    const Vec2 way = end - start;
    return start + way * along + Vec2{-way.y, way.x} * left;
}

}  // namespace

Path GetThreePointsRandomPath(Vec2 start, Vec2 end, float minPrepOffset, float maxPrepOffset, float side,
                              base::Random& random) {
    // The two offsets are drawn apart but share one side, so the bend is uneven.
    const float first = random.Range(minPrepOffset, maxPrepOffset), second = random.Range(minPrepOffset, maxPrepOffset);
    return {Beside(start, end, 0.25f, first * side), Beside(start, end, 0.75f, second * side), end};
}

Path GetThreePointsRandomPathWithAnticipation(Vec2 start, Vec2 end, float minPrepOffset, float maxPrepOffset,
                                              Vec2 anticipation, float side, base::Random& random) {
    Path path = GetThreePointsRandomPath(start, end, minPrepOffset, maxPrepOffset, side, random);
    // The absolute value keeps the range in order for a negative share: 0.1 or -0.1 of a distance
    // of 500 both give -50 to 50.
    const float aside = std::abs((end - start).Length() * anticipation.x);
    // A negative y share first moves away from the end: with the end 400 higher, -0.1 starts 40
    // lower.
    const Vec2 back{start.x + random.Range(-aside, aside), start.y + (end.y - start.y) * anticipation.y};
    path.insert(path.begin(), back);
    return path;
}

Path GetPathForBoost(Vec2 start, Vec2 end, float prepOffset, float side) {
    return {Beside(start, end, 0.25f, prepOffset * side), Beside(start, end, 0.75f, prepOffset * side), end};
}

Path GetTwoPointsSimplePath(Vec2 start, Vec2 end, float prepOffsetPercent) {
    return {Beside(start, end, 0.25f, prepOffsetPercent), end};
}

Path GetCircPath(Vec2 start, Vec2 end, float eccentricity) {
    constexpr int count = 20;
    Path path(count, end);
    for (int i = 1; i < count; i++) {
        const float along = float(i) / count;
        // Halfway the root is 0.5, half the distance, which is the radius of the circle. The loop
        // fills all points but the last, which stays the end.
        path[size_t(i - 1)] = Beside(start, end, along, std::sqrt(along * (1 - along)) * eccentricity);
    }
    return path;
}

}  // namespace Zelk::PathFactory
