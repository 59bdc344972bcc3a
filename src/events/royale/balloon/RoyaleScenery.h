#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"

// What the views of a royale's pack carry.
namespace Zelk {

// A layer of the scenery. It sinks with each step, so that the balloon seems to rise.
class RoyaleBalloonMovableObject : public engine::Component {
public:
    DESCRIBED;
    void SetToStep(int step);
    void MoveToStep(int step, float seconds);

private:
    engine::Vec2 PlaceAt(int step) const;

    float _startPosY = 0, _endPosY = 0;
    engine::Tween _tweener;
};

// The balloon.
class RoyaleEventCentralObjectView : public engine::Component {
public:
    DESCRIBED;
    base::Ref<engine::SceneObject> _transformToFollow;  // the middle of its deck
};

}  // namespace Zelk
