#pragma once

#include "engine/scene/SceneObject.h"

namespace Zelk {

// Keeps its object where another one is: in the world, or each in its own parent.
class TransformFollower : public engine::Component {
public:
    DESCRIBED;
    bool _absolute = false;

    void FollowThis(const engine::SceneObject* target, bool updatePosition = true);
    void SetOffset(engine::Vec3 offset) { _offset = offset; }
    void UpdatePosition();

protected:
    void OnLateUpdate() override { UpdatePosition(); }

private:
    engine::Vec3 _offset;
    base::Ref<const engine::SceneObject> _targetToFollow;
};

// The same for how it is turned.
class TransformRotationFollower : public engine::Component {
public:
    DESCRIBED;
    bool _absolute = false;

    void FollowThis(const engine::SceneObject* target);
    void UpdateRotation();

protected:
    void OnLateUpdate() override { UpdateRotation(); }

private:
    base::Ref<const engine::SceneObject> _targetToFollow;
};

}  // namespace Zelk
