/*
 * Copies another object's position or rotation onto the owner, once when a target is given and
 * again in each late update. With no target the owner stays as it is.
 */
#include "ui/effects/TransformFollower.h"

namespace Zelk {

DESCRIBE(TransformFollower, BASE(engine::Component), FIELD(_absolute), FIELD(_offset));
DESCRIBE(TransformRotationFollower, BASE(engine::Component), FIELD(_absolute));

void TransformFollower::FollowThis(const engine::SceneObject* target, bool updatePosition) {
    _targetToFollow = target;
    if (updatePosition) UpdatePosition();
}

void TransformFollower::UpdatePosition() {
    if (!_targetToFollow) return;
    // With _offset {0, 10, 0}, a target at local (5, 5, 0) puts the owner at (5, 15, 0) in its own
    // parent.
    _absolute ? Owner().SetPosition(_targetToFollow->Position() + _offset)
              : Owner().SetLocalPosition(_targetToFollow->LocalPosition() + _offset);
}

void TransformRotationFollower::FollowThis(const engine::SceneObject* target) {
    _targetToFollow = target;
    UpdateRotation();
}

void TransformRotationFollower::UpdateRotation() {
    if (!_targetToFollow) return;
    _absolute ? Owner().SetRotation(_targetToFollow->Rotation())
              : Owner().SetLocalRotation(_targetToFollow->LocalRotation());
}

}  // namespace Zelk
