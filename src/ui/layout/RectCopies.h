#pragma once

#include "engine/ui/RectTransform.h"

namespace Zelk {

// Where a rectangle stands and how large it is: to put it back later, or to put another in its place.
struct RectTransformData {
    engine::Vec3 LocalPosition, LocalScale;
    engine::Vec2 SizeDelta, AnchorMin, AnchorMax, AnchoredPosition, Pivot;
};
RectTransformData CopyRectTransformData(const engine::RectTransform& rect);
void ApplyRectTransformData(engine::RectTransform& rect, const RectTransformData& data);

// Takes the middle and the size of another rectangle, once.
class AlignRectTransformByTargetOnAwake : public engine::Component {
public:
    DESCRIBED;
    base::Ref<engine::RectTransform> Target;

protected:
    void OnCreate() override;
    bool NeedsRect() const override { return true; }
};

}  // namespace Zelk
