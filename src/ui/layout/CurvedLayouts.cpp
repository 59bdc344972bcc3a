/*
 * Places children along an arc, or lifts the children of a plain row along a curve.
 */
#include "ui/layout/CurvedLayouts.h"

namespace Zelk {

DESCRIBE(CircularLayout, BASE(engine::LayoutGroup), FIELD(radius), FIELD(cellAngle), FIELD(StartAngle), FIELD(MinAngle),
         FIELD(MaxAngle));
DESCRIBE(BendedLayout, BASE(engine::HorizontalLayout), FIELD(Points));

// Four children in a range of 360 with no cellAngle get a step of 90 and stand at 45, 135, 225 and
// 315 from StartAngle. Half of what the steps leave over goes before the first child.
void CircularLayout::Arrange(const engine::Rect& inside) {
    const auto& children = Wishes();
    if (children.empty()) return;
    const float count = float(children.size()), range = MaxAngle - MinAngle;
    const float step = cellAngle > 0 ? std::min(cellAngle, range / count) : range / count;
    float angle = StartAngle + (range - step * (count - 1)) / 2;
    for (const Wish& child : children) {
        const engine::Vec2 size = child.rect->Size();
        Place(*child.rect, inside.Centre() + engine::Vec2{0, radius}.Rotated(-angle) - size / 2, size);
        angle += step;
    }
}

float BendedLayout::HeightAt(float share) const {
    const int segments = (int(Points.size()) - 1) / 3;
    if (segments < 1) return 0;
    const float along = engine::Clamp01(share) * float(segments);
    // Seven points make two segments. A share of 0.75 is halfway through the second; a share of 1
    // would begin a third, so it is held to the end of the second.
    const int segment = std::min(int(along), segments - 1);
    const engine::Vec2* point = &Points[size_t(segment) * 3];
    const float done = along - float(segment), left = 1 - done;
    return left * left * (left * point[0].y + 3 * done * point[1].y) +
           done * done * (3 * left * point[2].y + done * point[3].y);
}

void BendedLayout::Arrange(const engine::Rect& inside) {
    // The row must be laid out first, as the curve is added to the heights it sets.
    HorizontalLayout::Arrange(inside);
    const engine::Rect whole = Owner().Rect()->Rect();
    if (whole.Empty()) return;
    for (const Wish& child : Wishes()) {
        engine::Vec3 place = child.rect->Owner().LocalPosition();
        place.y += HeightAt((place.x - whole.x) / whole.width);
        child.rect->Owner().SetLocalPosition(place);
    }
}

}  // namespace Zelk
