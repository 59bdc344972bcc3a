/*
 * Keeps the index a row was last filled with, passes each filling on to listeners, and supplies
 * the default scaling that makes a row stand out.
 */
#include "ui/widgets/lists/LoopScrollListItem.h"

namespace Zelk {

using engine::Tween;

DESCRIBE(LoopScrollListItem, BASE(engine::Component), FIELD(_scalingRoot));

void LoopScrollListItem::OnInit(int index, const std::any& model) {
    _listIndex = index;
    onInitEvent(index, model);
}

Tween LoopScrollListItem::PlayAnimation(LoopScrollListItemAnimationType type, const ScrollListAnimationSettings& how) {
    if (type == LoopScrollListItemAnimationType::ScaleUp) {
        return Tween::Scale(ScalingRoot(), how.scaleTransformUp, how.animatedScaleUpDuration)
            .SetEase(how.animatedScaleUpEasingType, how.animatedScaleUpEasingValue);
    }
    // Any type but ScaleUp ends here and goes back to scale 1, whatever the scale is now.
    return Tween::Scale(ScalingRoot(), 1, how.animatedScaleToNormalDuration)
        .SetEase(how.animatedScaleToNormalEasingType, how.animatedScaleToNormalEasingValue);
}

}  // namespace Zelk
