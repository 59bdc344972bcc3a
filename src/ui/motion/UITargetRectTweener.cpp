/*
 * Slides an object by the size of a target rectangle, with a tween or at once. Forth and back are
 * two records with a tween and callbacks each, and Slide gets the one to start and the one to
 * stop. The instant moves touch neither tweens nor callbacks.
 */
#include "ui/motion/UITargetRectTweener.h"

namespace Zelk {

DESCRIBE(UITargetRectTweener, BASE(engine::Component), FIELD(_targetRectTransform), FIELD(tweenDirection), FIELD(ease),
         FIELD(tweenTime), FIELD(_helpHandsOffset), METHOD(MoveForth), METHOD(MoveBack));

engine::Vec2 UITargetRectTweener::Step() const {
    const engine::Vec2 size = _targetRectTransform->Size();
    switch (tweenDirection) {
    case TweenDir::Down:
        return {0, -size.y};
    case TweenDir::Up:
        return {0, size.y};
    case TweenDir::Right:
        return {size.x, 0};
    case TweenDir::Left:
        return {-size.x, 0};
    }
    return {};
}

void UITargetRectTweener::Slide(Way& way, Way& opposite, float sign) {
    if (way.tween.IsActive()) return;
    opposite.tween.Kill();
    way.onStart();
    // With a height of 100 and an offset of 20, Up slides 120 forth and 120 back; the instant
    // moves go 100.
    const engine::Vec2 step = Step() + engine::Vec2{0, tweenDirection == TweenDir::Up ? _helpHandsOffset : 0};
    way.tween = engine::Tween::MoveLocal(Owner(), Owner().LocalPosition().Xy() + step * sign, tweenTime);
    way.tween.SetEase(ease).OnComplete(this, [&way] {
        // Emptied first, so that onEnd can start the same way again.
        way.tween = {};
        // The copy keeps the callback alive while it runs, even if it sets another in its place.
        const auto onEnd = way.onEnd;  // it may set the next one
        onEnd();
    });
}

void UITargetRectTweener::MoveForthInstant() { Owner().SetLocalPosition(Owner().LocalPosition().Xy() + Step()); }

void UITargetRectTweener::MoveBackInstant() {
    // Going Down by 100 from a start at 0, back is at 100: from 0 it moves there, and a second
    // call finds it there and does nothing.
    const engine::Vec2 place = Owner().LocalPosition().Xy(), back = _initialPos.Xy() - Step();
    if ((place - back).Length() > DistanceOffsetValue) Owner().SetLocalPosition(place - Step());
}

void UITargetRectTweener::Kill() {
    _forth.tween.Kill();
    _back.tween.Kill();
}

UITargetRectTweener& UITargetRectTweener::Set(base::Delegate<>& callback, base::Delegate<> action) {
    callback = std::move(action);
    return *this;
}

}  // namespace Zelk
