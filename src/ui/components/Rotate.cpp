/*
 * Adds 100 degrees a second to the y angle, scaled by the frame's time and wrapped at 360.
 */
#include "ui/components/Rotate.h"

#include "base/Clock.h"

namespace Zelk {

DESCRIBE(Rotate, BASE(engine::Component));

void Rotate::OnUpdate() {
    constexpr float degreesPerSecond = 100;
    engine::Vec3 angles = Owner().LocalAngles();
    angles.y = std::fmod(angles.y + degreesPerSecond * base::Clock::Delta(), 360.0f);
    Owner().SetLocalAngles(angles);
}

}  // namespace Zelk
