/*
 * Carries placement from one rectangle to another, either as a whole by way of RectTransformData
 * or, in the component, just centre and size on creation. Rotation is not in the data, so applying
 * it sets none.
 */
#include "ui/layout/RectCopies.h"

namespace Zelk {

DESCRIBE(AlignRectTransformByTargetOnAwake, BASE(engine::Component), FIELD(Target));

RectTransformData CopyRectTransformData(const engine::RectTransform& rect) {
    return {.LocalPosition = rect.Owner().LocalPosition(),
            .LocalScale = rect.Owner().LocalScale(),
            .SizeDelta = rect.SizeDelta(),
            .AnchorMin = rect.AnchorMin(),
            .AnchorMax = rect.AnchorMax(),
            .AnchoredPosition = rect.AnchoredPosition(),
            .Pivot = rect.Pivot()};
}

void ApplyRectTransformData(engine::RectTransform& rect, const RectTransformData& data) {
    rect.Owner().SetLocalPosition(data.LocalPosition);
    rect.Owner().SetLocalScale(data.LocalScale);
    rect.SetSizeDelta(data.SizeDelta);
    rect.SetAnchors({data.AnchorMin, data.AnchorMax});
    rect.SetAnchoredPosition(data.AnchoredPosition);
    rect.SetPivot(data.Pivot);
}

void AlignRectTransformByTargetOnAwake::OnCreate() {
    if (!Target) return base::LogError("Alignment target doesn't exist: {}", Owner().Path());
    Owner().SetPosition({Target->WorldCentre().Xy(), Owner().Position().z});
    // This is the target's real size, which a size delta equals only where the object's own
    // anchors meet in one point.
    Owner().Rect()->SetSizeDelta(Target->Size());
}

}  // namespace Zelk
