/*
 * Takes a point from its own space to the world and from there into each mask's space, where the
 * mask's own Catches decides. It listens for touches while enabled, and raises ClickHandled for a
 * press that no mask would catch.
 */
#include "ui/components/RaycastTargetBasedOnRaycastMasks.h"

#include "engine/ui/Canvas.h"

namespace Zelk {

using engine::Touches;

DESCRIBE(RaycastTargetBasedOnRaycastMasks, BASE(engine::Graphic), FIELD(copyRaycastStateFromMasks));

bool RaycastTargetBasedOnRaycastMasks::Catches(engine::Vec2 point) const {
    const engine::Vec3 world = Owner().ToWorld().Point(point);
    // Empty references are skipped; without masks nothing is caught.
    return std::ranges::any_of(copyRaycastStateFromMasks, [&](const auto& mask) {
        return mask && mask->Catches(mask->Owner().ToLocal().Point(world).Xy());
    });
}

void RaycastTargetBasedOnRaycastMasks::OnEnable() {
    Touches::TouchStart.Add(this, &RaycastTargetBasedOnRaycastMasks::OnTouch);
}

void RaycastTargetBasedOnRaycastMasks::OnDisable() { Touches::TouchStart.RemoveAll(this); }

void RaycastTargetBasedOnRaycastMasks::OnTouch(const engine::Gesture& touch) {
    if (!Catches(engine::Canvas::LocalPoint(Owner(), touch.position))) ClickHandled();
}

}  // namespace Zelk
