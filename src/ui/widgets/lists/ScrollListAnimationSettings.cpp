/*
 * Describes the fields of ScrollListAnimationSettings by name; it holds no behaviour, and the
 * default values stand in the struct.
 */
#include "ui/widgets/lists/ScrollListAnimationSettings.h"

namespace Zelk {

// Each field of the struct is listed, so one that is added there needs its FIELD here to be
// described too. There is no BASE, unlike with the components, because the struct derives from
// nothing.
DESCRIBE(ScrollListAnimationSettings, FIELD(animatedRemovingEasingType), FIELD(animatedRemovingEasingValue),
         FIELD(animatedRemovingDuration), FIELD(animatedRemovingEndPositionX), FIELD(animatedMoveWithBumpEasingType),
         FIELD(animatedMoveWithSmoothEasingType), FIELD(animatedMoveEasingValue), FIELD(animatedMoveSmoothDuration),
         FIELD(animatedMoveWithBumpDuration), FIELD(animatedMoveFarWithBumpEasingType),
         FIELD(animatedMoveFarSmoothEasingType), FIELD(animatedMoveFarEasingValue),
         FIELD(animatedMoveFarSmoothDuration), FIELD(animatedMoveFarWithBumpDuration), FIELD(animatedPausedStepDelay),
         FIELD(animatedAppearingEasingType), FIELD(animatedAppearingEasingValue), FIELD(animatedAppearingDuration),
         FIELD(scaleTransformUp), FIELD(animatedScaleUpEasingType), FIELD(animatedScaleUpEasingValue),
         FIELD(animatedScaleUpDuration), FIELD(animatedScaleToNormalEasingType),
         FIELD(animatedScaleToNormalEasingValue), FIELD(animatedScaleToNormalDuration));

}  // namespace Zelk
