/*
 * Animates the scale of objects in three ways: a single bump, a two-way show and hide, and an
 * endless pulse. Each component keeps its running tween, which decides whether a new run is
 * ignored, replaces the old one or is ended on disabling.
 */
#include "ui/animators/ScaleAnimators.h"

namespace Zelk {

DESCRIBE(ImpactAnimator, BASE(engine::Component), FIELD(_targetTransform), FIELD(_duration), FIELD(_scaleCurve),
         METHOD(Run));
DESCRIBE(ScaleUpAnimator, BASE(engine::Component), FIELD(_forthDuration), FIELD(_forthAnimationCurve),
         FIELD(_backDuration), FIELD(_backAnimationCurve), FIELD(_targetScale), FIELD(_startScale),
         FIELD(_playForthOnEnable), METHOD(PlayForth), METHOD(PlayBack));
DESCRIBE(ThrobbingAnimator, BASE(engine::Component), FIELD(_prePause), FIELD(_scale), FIELD(_duration), FIELD(_pause),
         FIELD(_throbsBeforePause));

void ImpactAnimator::Run() {
    // A second run would read the enlarged size as the normal one and restore that at its end.
    if (_tween.IsActive()) return;
    const base::Ref<engine::SceneObject> target = _targetTransform ? _targetTransform.Get() : &Owner();
    const engine::Vec3 scale = target->LocalScale();
    // With the default curve the peak key of 0.15 gives 1.15 times the size.
    _tween = engine::Tween::Scale(*target, scale * 2, _duration).SetEase(_scaleCurve);
    _tween.OnComplete(this, [target, scale] { target->SetLocalScale(scale); });
}

void ScaleUpAnimator::OnEnable() {
    if (_playForthOnEnable) PlayForth();
}

void ScaleUpAnimator::PlayForth() {
    _lastPlayedForth = true;
    ScaleTo(_targetScale, _forthDuration, _forthAnimationCurve);
}

void ScaleUpAnimator::PlayBack() {
    _lastPlayedForth = false;
    ScaleTo(_startScale, _backDuration, _backAnimationCurve);
}

void ScaleUpAnimator::ScaleTo(engine::Vec3 scale, float duration, const engine::Curve& curve) {
    // Two live tweens would pull the same scale in different directions.
    _tween.Kill();
    _tween = engine::Tween::Scale(Owner(), scale, duration).SetEase(curve);
}

void ThrobbingAnimator::OnEnable() {
    _counter = 0;
    engine::Sequence group;
    for (int throb = 0; throb < _throbsBeforePause; throb++) {
        // By default each throb takes 0.25 s to scale 2 and 0.25 s back.
        for (const float scale : {_scale, _initialScale})
            group.Append(engine::Tween::Scale(Owner(), scale, _duration / 2).SetEase(engine::Ease::InOutQuad));
    }
    group.Wait(_pause).SetDelay(_prePause).SetLoops(-1).SetOwner(this);
    _tween = group.OnStep({this, &ThrobbingAnimator::OnStepDone});
}

void ThrobbingAnimator::OnStepDone() {
    const int before = _counter++;
    // Called through a copy, since the callback may disable this object or set another callback,
    // which would destroy the function while it runs.
    if (const auto callback = _stepDoneCallback) callback(before);
}

void ThrobbingAnimator::OnDisable() {
    _tween.Kill();
    // Whoever wants the steps must set the callback again after each disabling.
    _stepDoneCallback = nullptr;
    Owner().SetLocalScale({_initialScale, _initialScale, _initialScale});
}

}  // namespace Zelk
