#pragma once

#include "base/Random.h"
#include "engine/Math.h"

#include <vector>

namespace Zelk {

// The points of curves along which things fly. `side` is 1 or -1 and says to which side they bend; offsets are shares
// of the distance.
class PathFactory {
public:
    using Vec2 = engine::Vec2;
    using Path = std::vector<engine::Vec3>;

    static Path GetThreePointsRandomPath(Vec2 start, Vec2 end, float minPrepOffset, float maxPrepOffset, float side,
                                         base::Random& random = base::Random::Shared());
    // Gathers itself first: up to a share of the distance to a side, and up or down by a share of the height.
    static Path GetThreePointsRandomPathWithAnticipation(Vec2 start, Vec2 end, float minPrepOffset, float maxPrepOffset,
                                                         Vec2 anticipation, float side,
                                                         base::Random& random = base::Random::Shared());
};

}  // namespace Zelk
