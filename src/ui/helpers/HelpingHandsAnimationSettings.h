#pragma once

#include "engine/motion/Tween.h"

namespace Zelk {

// How the board of a helping-hands level makes way for its picture.
struct HelpingHandsAnimationSettings {
    DESCRIBED;
    float GridMoveDuration = 5;
    engine::Vec3 GridMoveOffset{0, 100, 0};
    engine::Curve GridEaseType = engine::Ease::InOutSine;

    engine::Tween MoveAway(engine::SceneObject& boardLayer) const;
};

}  // namespace Zelk
