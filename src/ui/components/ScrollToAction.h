#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/RectTransform.h"

namespace Zelk {

// Moves an upright list until one of its items stands in the middle of the viewport.
class ScrollToAction {
public:
    ScrollToAction(engine::SceneObject& viewport, engine::SceneObject& container)
        : _viewport(&viewport), _container(&container) {}

    // It jumps to `from` first. Either item may be missing; without `to` it is done at once.
    base::Async<> DoScrollVertical(engine::SceneObject* from, engine::SceneObject* to, float durationMultiplier = 1);
    void Reset() { _tween.Kill(); }

private:
    float CentredAt(engine::SceneObject& item) const;

    base::Ref<engine::SceneObject> _viewport, _container;
    engine::Tween _tween;
};

}  // namespace Zelk
