#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/RectTransform.h"

namespace Zelk {

ENUM(TweenDir, Down, Up, Right, Left);

// Slides its object forth and back by the size of a rectangle. Each move counts from where the object is.
class UITargetRectTweener : public engine::Component {
public:
    DESCRIBED;
    static constexpr float DistanceOffsetValue = 50;  // so near to the place behind its start, it is back already

    // Nothing happens while it goes that way already; a move the other way stops where it is.
    void MoveForth() { Slide(_forth, _back, 1); }
    void MoveBack() { Slide(_back, _forth, -1); }
    void MoveForthInstant();
    void MoveBackInstant();
    void Kill();

    void CacheResetPosition() { _resetPos = Owner().LocalPosition(); }
    void ResetPosition() { Owner().SetLocalPosition(_resetPos); }
    void OverrideTargetRect(engine::RectTransform& rect) { _targetRectTransform = &rect; }
    void OverrideTweenTime(float seconds) { tweenTime = seconds; }

    // Each takes the place of the one before.
    UITargetRectTweener& OnForthStart(base::Delegate<> action) { return Set(_forth.onStart, std::move(action)); }
    UITargetRectTweener& OnForthEnd(base::Delegate<> action) { return Set(_forth.onEnd, std::move(action)); }
    UITargetRectTweener& OnBackStart(base::Delegate<> action) { return Set(_back.onStart, std::move(action)); }
    UITargetRectTweener& OnBackEnd(base::Delegate<> action) { return Set(_back.onEnd, std::move(action)); }

protected:
    void OnCreate() override { _initialPos = Owner().LocalPosition(); }

private:
    struct Way {
        engine::Tween tween;
        base::Delegate<> onStart, onEnd;
    };
    void Slide(Way& way, Way& opposite, float sign);
    engine::Vec2 Step() const;  // one move forth
    UITargetRectTweener& Set(base::Delegate<>& callback, base::Delegate<> action);

    base::Ref<engine::RectTransform> _targetRectTransform;
    TweenDir tweenDirection = TweenDir::Down;
    engine::Ease ease = engine::Ease::OutCubic;
    float tweenTime = 0.5f;
    float _helpHandsOffset = 0;  // slides in the direction Up go so much further

    Way _forth, _back;
    engine::Vec3 _initialPos, _resetPos;
};

}  // namespace Zelk
