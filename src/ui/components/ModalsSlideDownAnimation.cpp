/*
 * Shows and hides a panel by tweening its local height, by setting triggers on its animators, or
 * both. A hide can end through the slide, a clip's event or a timer, and all three lead to
 * OnHideAnimationCompleted. The running timer also marks a hide as under way, which is how Hide
 * ignores a second call.
 */
#include "ui/components/ModalsSlideDownAnimation.h"

#include "engine/scene/SceneObject.h"

namespace Zelk {

using engine::Tween;

DESCRIBE(ModalsSlideDownAnimation, BASE(engine::Component), FIELD(_useSlideAnim), FIELD(_startPosY), FIELD(_finalPosY),
         FIELD(_duration), FIELD(_animationCurve), FIELD(_animators), FIELD(_enableAnimatorsOnlyForAnimation),
         FIELD(_instantHide), FIELD(_fallbackHidingTimerDuration), METHOD(ShowAnimationFinished),
         METHOD(OnHideAnimationCompleted));

void ModalsSlideDownAnimation::Show() {
    StopHiding();
    if (_useSlideAnim) {
        PutAt(_startPosY);
        _sliding = Tween::MoveLocalY(Owner(), _finalPosY, _duration).SetEase(_animationCurve);
    }
    Trigger("Show", "Hide");
}

void ModalsSlideDownAnimation::ShowAnimationFinished() {
    for (const auto& animator : _animators) {
        if (animator && _enableAnimatorsOnlyForAnimation) animator->SetEnabled(false);
    }
}

void ModalsSlideDownAnimation::Hide(base::Delegate<> onCompleted) {
    if (_hidingTimer.IsActive()) return;
    _sliding.Kill();
    if (_instantHide) {
        if (_useSlideAnim) PutAt(_startPosY);
        for (const auto& animator : _animators) {
            if (animator) animator->Rebind();
        }
        // An instant hide calls back before it returns, and never starts the timer.
        return onCompleted();
    }
    _onHideCompleted = std::move(onCompleted);
    // With the default durations the slide ends the hide after 0.3 seconds. The 2 seconds count
    // when there is no slide and no clip sends its event.
    _hidingTimer =
        Rx::Invoke(_fallbackHidingTimerDuration, {this, &ModalsSlideDownAnimation::OnHideAnimationCompleted});
    if (_useSlideAnim) {
        _sliding = Tween::MoveLocalY(Owner(), _startPosY, _duration).SetEase(_animationCurve).OnComplete(this, [this] {
            if (auto* animator = GetComponent<engine::Animator>()) animator->Rebind();
            OnHideAnimationCompleted();
        });
    }
    Trigger("Hide", "Show");
}

void ModalsSlideDownAnimation::OnHideAnimationCompleted() {
    _hidingTimer.Kill();
    // The field is emptied before the call, because the callback may hide the panel again or
    // disable it, and both write to this field.
    std::exchange(_onHideCompleted, nullptr)();
}

void ModalsSlideDownAnimation::OnDisable() {
    StopHiding();
    for (const auto& animator : _animators) {
        // A trigger that was not used up could otherwise start the hide clip when the panel is
        // next enabled.
        if (animator) animator->ResetTrigger("Hide");
    }
}

// Drops the callback without calling it: whoever asked for the hide hears nothing if Show or a
// disable comes first.
void ModalsSlideDownAnimation::StopHiding() {
    _sliding.Kill();
    _hidingTimer.Kill();
    _onHideCompleted = nullptr;
}

void ModalsSlideDownAnimation::PutAt(float y) {
    const engine::Vec3 place = Owner().LocalPosition();
    Owner().SetLocalPosition({place.x, y, place.z});
}

void ModalsSlideDownAnimation::Trigger(const char* trigger, const char* opposite) {
    for (const auto& animator : _animators) {
        if (!animator) continue;
        // ShowAnimationFinished may have switched the animators off, so they are woken before they
        // get a trigger.
        if (_enableAnimatorsOnlyForAnimation) animator->SetEnabled(true);
        // Without this, a quick Show after Hide could leave both triggers set.
        animator->ResetTrigger(opposite);
        animator->SetTrigger(trigger);
    }
}

}  // namespace Zelk
