#pragma once

#include "base/Random.h"
#include "engine/Math.h"

#include <vector>

// The points of curves along which things fly. `side` is 1 or -1 and says to which side they bend; offsets are shares
// of the distance. A path leaves its start out, as Tween::Path wants it.
namespace Zelk::PathFactory {

using engine::Vec2;
using Path = std::vector<engine::Vec3>;

Path GetThreePointsRandomPath(Vec2 start, Vec2 end, float minPrepOffset, float maxPrepOffset, float side,
                              base::Random& random = base::Random::Shared());
// Gathers itself first: up to a share of the distance to a side, and up or down by a share of the height.
Path GetThreePointsRandomPathWithAnticipation(Vec2 start, Vec2 end, float minPrepOffset, float maxPrepOffset,
                                              Vec2 anticipation, float side,
                                              base::Random& random = base::Random::Shared());

Path GetPathForBoost(Vec2 start, Vec2 end, float prepOffset, float side);
Path GetTwoPointsSimplePath(Vec2 start, Vec2 end, float prepOffsetPercent);
// Twenty points of half a circle; flatter below an eccentricity of 1, and to the other side below 0.
Path GetCircPath(Vec2 start, Vec2 end, float eccentricity);

}  // namespace Zelk::PathFactory
