#pragma once

#include "engine/ui/LayoutGroup.h"

namespace Zelk {

// Puts the active children on an arc around its middle, centred in a range of angles. Degrees count clockwise from
// straight up.
class CircularLayout : public engine::LayoutGroup {
public:
    DESCRIBED;
    float radius = 100;
    float cellAngle = 0;  // between neighbours, as long as the range allows; 0: they share the range
    float StartAngle = 0, MinAngle = 0, MaxAngle = 360;

    engine::Vec2 PreferredSize(float) const override { return {-1, -1}; }

protected:
    void Arrange(const engine::Rect& inside) override;
};

// A row that follows a curve: each child is raised by the curve's height at its share of the row's width.
class BendedLayout : public engine::HorizontalLayout {
public:
    DESCRIBED;
    std::vector<engine::Vec2> Points;  // of cubic Bézier segments: the start, then three for each

    float HeightAt(float share) const;

protected:
    void Arrange(const engine::Rect& inside) override;
};

}  // namespace Zelk
