#pragma once

#include "engine/scene/SceneObject.h"

// What puts one object where another is, once. TransformFollower does so in every frame.
namespace Zelk {

// Takes the target's x, y or both when it is created, and when it is told to.
class CopyCoordsComponent : public engine::Component {
public:
    DESCRIBED;
    void Refresh();

protected:
    void OnCreate() override { Refresh(); }

private:
    base::Ref<engine::SceneObject> _target;
    bool _copyX = false, _copyY = false;
};

// For a clip to call: brings the global target to where the local one is.
class SetGlobalPosition : public engine::Component {
public:
    DESCRIBED;
    void SetGlobalWaypoint();

private:
    base::Ref<engine::SceneObject> _localTarget, _globalTarget;
};

}  // namespace Zelk
