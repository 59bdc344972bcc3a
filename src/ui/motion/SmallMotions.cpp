/*
 * Moves, turns, scales and destroys objects by a few numbers. Some components hand the work to a
 * tween when they start, while the spinning and falling ones add a step in each update, scaled by
 * the time since the last frame. The curve functions share one helper, which is told by a getter
 * and a setter what it is to change.
 */
#include "ui/motion/SmallMotions.h"

#include "base/Clock.h"
#include "engine/ui/RectTransform.h"

namespace Zelk {

using engine::Curve, engine::SceneObject, engine::Tween, engine::Vec2, engine::Vec3;

DESCRIBE(YoyoAnimator, BASE(engine::Component), FIELD(distance), FIELD(duration));
DESCRIBE(MoveTweener, BASE(engine::Component), FIELD(_duration), FIELD(_deltaX), FIELD(_deltaY), FIELD(_ease),
         FIELD(_loop));
DESCRIBE(RotateAnimator, BASE(engine::Component), FIELD(_rotationSpeed));
DESCRIBE(FallRotateAnimator, BASE(engine::Component));
DESCRIBE(AutoDestroy, BASE(engine::Component), FIELD(delay));

namespace {

void SpinForOneFrame(SceneObject& object, float degreesPerSecond) {
    if (std::abs(degreesPerSecond) <= 0.001f) return;
    // The remainder keeps the angle from growing without end: 350 and 20 more give 10.
    object.SetLocalAngle(std::fmod(object.LocalAngles().z + degreesPerSecond * base::Clock::Delta(), 360.0f));
}

Tween TweenByCurves(SceneObject& object, Vec3 (SceneObject::*get)() const, void (SceneObject::*set)(Vec3), Vec2 to,
                    float seconds, Curve x, Curve y) {
    // The start is read once, when the tween is made; z is read anew at each step, so changes to
    // it from elsewhere survive.
    const Vec2 from = (object.*get)().Xy();
    return Tween::Value(&object, 0.0f, 1.0f, seconds, [=, &object](float share) {
        (object.*set)({from + (to - from) * Vec2{x.At(share), y.At(share)}, (object.*get)().z});
    });
}

}  // namespace

void YoyoAnimator::OnLateUpdate() {
    // The tween loops without end, so it is normally begun once; its top and distance are fixed at
    // that moment.
    if (_tweener.IsActive()) return;
    engine::RectTransform* rect = Owner().Rect();
    const float top = rect->AnchoredPosition().y;
    _tweener = Tween::Value(this, top, top - distance, duration,
                            [rect](float y) { rect->SetAnchoredPosition({rect->AnchoredPosition().x, y}); });
    _tweener.SetEase(engine::Ease::InOutQuad).SetLoops(-1, Tween::Loop::Yoyo);
}

void MoveTweener::OnCreate() {
    Tween move = Tween::Move(Owner(), {_deltaX, _deltaY}, _duration).SetRelative().SetEase(_ease);
    if (_loop) move.SetLoops(-1, Tween::Loop::Yoyo);
}

RotateAnimator& RotateAnimator::SetRotation(float rotationSpeed) {
    _rotationSpeed = rotationSpeed;
    return *this;
}

void RotateAnimator::OnUpdate() { SpinForOneFrame(Owner(), _rotationSpeed); }

void FallRotateAnimator::Run(Fall fall) {
    // A fall still under way is replaced without its onDone being called.
    _fall = std::move(fall);
    Owner().SetLocalAngle(_fall.startRotation);
    SetEnabled(true);
}

void FallRotateAnimator::OnUpdate() {
    const float seconds = base::Clock::Delta();
    // Moves by the speed from before this frame's acceleration: at 600 upwards, -2400 and 0.1
    // seconds it rises 60, and the speed becomes 360.
    if (_fall.speed != Vec2{}) Owner().SetLocalPosition(Owner().LocalPosition() + _fall.speed * seconds);
    _fall.speed.y += _fall.acceleration * seconds;
    SpinForOneFrame(Owner(), _fall.rotationSpeed);
    // Asked before the time is taken off, so that a fall without end stays one, while a lifeTime
    // of 0 ends in the first frame that takes time.
    if (_fall.lifeTime < 0) return;
    _fall.lifeTime -= seconds;
    if (_fall.lifeTime < 0) ForceComplete();
}

// Whoever is told may begin the next fall right then.
void FallRotateAnimator::ForceComplete() {
    Owner().SetLocalAngle(0);
    Stop();
    // The fall is emptied and the component stopped before the call; done afterwards, either would
    // undo a Run made by onDone.
    std::exchange(_fall, {}).onDone();
}

void AutoDestroy::OnStart() {
    Tween::Wait(delay).SetOwner(this).OnComplete(this, [this] { Owner().Destroy(); });
}

Tween MoveByCurves(SceneObject& object, Vec2 to, float seconds, Curve x, Curve y) {
    return TweenByCurves(object, &SceneObject::Position, &SceneObject::SetPosition, to, seconds, x, y);
}

Tween ScaleByCurves(SceneObject& object, Vec2 to, float seconds, Curve x, Curve y) {
    return TweenByCurves(object, &SceneObject::LocalScale, &SceneObject::SetLocalScale, to, seconds, x, y);
}

}  // namespace Zelk
