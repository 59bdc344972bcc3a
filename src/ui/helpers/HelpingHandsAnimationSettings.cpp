/*
 * Builds the tween that moves a board layer by an offset from its world position at the call: by
 * default, y 20 goes to y 120.
 */
#include "ui/helpers/HelpingHandsAnimationSettings.h"

#include "engine/scene/SceneObject.h"

namespace Zelk {

DESCRIBE(HelpingHandsAnimationSettings, FIELD(GridMoveDuration), FIELD(GridMoveOffset), FIELD(GridEaseType));

engine::Tween HelpingHandsAnimationSettings::MoveAway(engine::SceneObject& boardLayer) const {
    const engine::Vec3 target = boardLayer.Position() + GridMoveOffset;
    return engine::Tween::Move(boardLayer, target, GridMoveDuration).SetEase(GridEaseType);
}

}  // namespace Zelk
