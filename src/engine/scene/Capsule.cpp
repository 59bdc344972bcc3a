/*
 * Tests a point in the object's own space, by its distance from the capsule's middle line.
 */
#include "engine/scene/Capsule.h"

namespace engine {

DESCRIBE(Capsule, BASE(Component), FIELD(offset), FIELD(size));

bool Capsule::OverlapPoint(Vec2 world) const {
    const Vec3 scale = Owner().WorldScale();
    if (scale.x == 0 || scale.y == 0) return false;
    const Vec2 point = Owner().ToLocal().Point({world, Owner().Position().z}).Xy() - offset;
    // For size 4, 2 the radius is 1; the point 1.5, 0.5 is 0.71 from the line and so inside.
    const float radius = std::min(size.x, size.y) / 2;
    // From the line between the centres of its two ends.
    const Vec2 away{std::max(0.0f, std::abs(point.x) - (size.x / 2 - radius)),
                    std::max(0.0f, std::abs(point.y) - (size.y / 2 - radius))};
    return away.Length() <= radius;
}

}  // namespace engine
