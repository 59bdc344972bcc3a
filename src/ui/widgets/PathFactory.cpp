/*
 * Builds randomly bent paths between two points, given as the points to pass after the start.
 * Offsets are shares of the distance, so long and short flights bend alike; the variant with
 * anticipation first draws back a little.
 */
#include "ui/widgets/PathFactory.h"

#include <cmath>

namespace Zelk {

PathFactory::Path PathFactory::GetThreePointsRandomPath(Vec2 start, Vec2 end, float minPrepOffset, float maxPrepOffset,
                                                        float side, base::Random& random) {
    // As long as the way itself, at a right angle to it. From (0, 0) to (100, 0) with side 1, an
    // offset of 0.1 gives (25, 10); side -1 gives (25, -10).
    const Vec2 way = end - start, across{-way.y * side, way.x * side};
    const float first = random.Range(minPrepOffset, maxPrepOffset), second = random.Range(minPrepOffset, maxPrepOffset);
    return {start + way * 0.25f + across * first, start + way * 0.75f + across * second, end};
}

PathFactory::Path PathFactory::GetThreePointsRandomPathWithAnticipation(Vec2 start, Vec2 end, float minPrepOffset,
                                                                        float maxPrepOffset, Vec2 anticipation,
                                                                        float side, base::Random& random) {
    Path path = GetThreePointsRandomPath(start, end, minPrepOffset, maxPrepOffset, side, random);
    const float aside = std::abs((end - start).Length() * anticipation.x);
    // For a way of 100 straight up and {0.12, -0.06}, this is 6 below the start and up to 12 to
    // either side.
    const Vec2 back{start.x + random.Range(-aside, aside), start.y + (end.y - start.y) * anticipation.y};
    path.insert(path.begin(), back);
    return path;
}

}  // namespace Zelk
