#pragma once

#include "base/Describe.h"
#include "engine/motion/Ease.h"

namespace Zelk {

// How the rows of a LoopScroll move. An easing's value is its overshoot.
struct ScrollListAnimationSettings {
    DESCRIBED;
    using Ease = engine::Ease;

    Ease animatedRemovingEasingType = Ease::InBack;
    float animatedRemovingEasingValue = 1.01f, animatedRemovingDuration = 0.65f;
    float animatedRemovingEndPositionX = -1000;  // where rows go to, and appear from

    Ease animatedMoveWithBumpEasingType = Ease::OutBounce, animatedMoveWithSmoothEasingType = Ease::InOutQuad;
    float animatedMoveEasingValue = 1.01f, animatedMoveSmoothDuration = 0.5f, animatedMoveWithBumpDuration = 0.5f;

    Ease animatedMoveFarWithBumpEasingType = Ease::OutBounce, animatedMoveFarSmoothEasingType = Ease::InOutQuad;
    float animatedMoveFarEasingValue = 1.01f, animatedMoveFarSmoothDuration = 0.5f;
    float animatedMoveFarWithBumpDuration = 0.5f;

    float animatedPausedStepDelay = 0.3f;  // before a row that stood still makes room

    Ease animatedAppearingEasingType = Ease::InOutCubic;
    float animatedAppearingEasingValue = 1.01f, animatedAppearingDuration = 0.45f;

    float scaleTransformUp = 1.2f;
    Ease animatedScaleUpEasingType = Ease::Linear, animatedScaleToNormalEasingType = Ease::Linear;
    float animatedScaleUpEasingValue = 1.01f, animatedScaleUpDuration = 0.2f;
    float animatedScaleToNormalEasingValue = 1.01f, animatedScaleToNormalDuration = 0.2f;
};

}  // namespace Zelk
