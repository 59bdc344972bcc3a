#pragma once

#include "core/time/Rx.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "ui/modals/IModalsAnimation.h"

namespace Zelk {

// Lets a panel slide in from above and out again, and has its animators play "Show" and "Hide" meanwhile.
class ModalsSlideDownAnimation : public engine::Component, public IModalsAnimation {
public:
    DESCRIBED;

    void Show() override;
    // Calls back once: when the slide or an animator's clip has ended, or else after a while. While it is hiding,
    // another Hide is ignored.
    void Hide(base::Delegate<> onCompleted) override;

protected:
    void OnDisable() override;

private:
    // For the clips' events.
    void ShowAnimationFinished();
    void OnHideAnimationCompleted();

    void PutAt(float y);
    void Trigger(const char* trigger, const char* opposite);
    void StopHiding();

    bool _useSlideAnim = true, _enableAnimatorsOnlyForAnimation = false, _instantHide = false;
    float _startPosY = 2000, _finalPosY = 300;
    float _duration = 0.3f, _fallbackHidingTimerDuration = 2;
    engine::Curve _animationCurve{engine::Ease::OutCubic};
    std::vector<base::Ref<engine::Animator>> _animators;

    engine::Tween _sliding;
    DelayedCall _hidingTimer;
    base::Delegate<> _onHideCompleted;
};

}  // namespace Zelk
