#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"

// Motions that a view sets by a few numbers, where a clip would be too much or the numbers come from code.

namespace Zelk {

// Bobs down and up again without end, from where the first layout has put it.
class YoyoAnimator : public engine::Component {
public:
    DESCRIBED;
    void SetDistance(float points) { distance = points; }  // until it has begun

protected:
    void OnLateUpdate() override;
    bool NeedsRect() const override { return true; }

private:
    float distance = 20, duration = 0.6f;
    engine::Tween _tweener;
};

// Moves by so much in the world as soon as it is there: once, or forth and back without end.
class MoveTweener : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnCreate() override;

private:
    float _duration = 1, _deltaX = 0, _deltaY = 0;
    engine::Ease _ease = engine::Ease::Default;
    bool _loop = false;
};

// Turns in the plane, by so many degrees a second.
class RotateAnimator : public engine::Component {
public:
    DESCRIBED;
    RotateAnimator& SetRotation(float rotationSpeed);
    void Run() { SetEnabled(true); }

protected:
    void OnUpdate() override;

private:
    float _rotationSpeed = 0;
};

// Throws its object, which spins as it falls:
//
//     lid.Run({.speed = {120, 600}, .acceleration = -2400, .rotationSpeed = 300, .lifeTime = 1, .onDone = hide});
class FallRotateAnimator : public engine::Component {
public:
    DESCRIBED;
    struct Fall {
        engine::Vec2 speed;
        float acceleration = 0;  // upwards
        float startRotation = 0, rotationSpeed = 0;
        float lifeTime = -1;  // below 0: without end
        base::Delegate<> onDone;
    };

    void Run(Fall fall);
    void Stop() { SetEnabled(false); }
    void Clear() { _fall = {}; }
    void ForceComplete();  // upright again, and ready for the next fall

protected:
    void OnUpdate() override;

private:
    Fall _fall;
};

// Destroys its object so many seconds after its start.
class AutoDestroy : public engine::Component {
public:
    DESCRIBED;
    void SetDelay(float seconds) { delay = seconds; }

protected:
    void OnStart() override;

private:
    float delay = 1;
};

// Tweens whose x and y each follow a curve of their own, as in a hop: in the world, and of the scale.
engine::Tween MoveByCurves(engine::SceneObject& object, engine::Vec2 to, float seconds, engine::Curve x,
                           engine::Curve y);
engine::Tween ScaleByCurves(engine::SceneObject& object, engine::Vec2 to, float seconds, engine::Curve x,
                            engine::Curve y);

}  // namespace Zelk
