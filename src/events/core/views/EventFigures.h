#pragma once

#include "base/Async.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Skeleton.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectTransform.h"

// Small parts for the views that events bring along.
namespace Zelk {

// Scales a figure so that its drawing, at rest, fills a rectangle.
class SpineUIScaler : public engine::Component {
public:
    DESCRIBED;
    bool Refresh();  // false while there is nothing to measure

    base::Ref<engine::Skeleton> _spine;
    base::Ref<engine::RectTransform> _targetSizeRect;

protected:
    void OnEnable() override { _isScaled = !_spine || !_targetSizeRect || Refresh(); }
    void OnUpdate() override { _isScaled = _isScaled || Refresh(); }

private:
    bool _isScaled = false;
};

// A picture that flies to a place in the world. Of several, only the master plays its animator.
class GameEventFlyingTile : public engine::Component {
public:
    DESCRIBED;
    void Init(engine::Asset<engine::Sprite> sprite, engine::Vec3 targetPosition, bool isMaster);
    base::Async<> StartFlying(float flyDuration);

    base::Ref<engine::Animator> _animator;
    base::Ref<engine::Image> _image;

private:
    engine::Curve _flyScoreEasing = engine::Ease::OutQuad;
    engine::Vec3 _targetPosition;
};

}  // namespace Zelk
