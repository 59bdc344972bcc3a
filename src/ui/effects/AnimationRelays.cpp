/*
 * Small components that turn clip events, being switched on and growing particle counts into
 * forwarded events, delayed animators and sounds. Clips reach them through the methods described
 * here, while the others act from OnEnable or OnUpdate.
 */
#include "ui/effects/AnimationRelays.h"

#include "base/Clock.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(AnimationEventParameters, FIELD(stringParameter), FIELD(floatParameter), FIELD(intParameter));
DESCRIBE(AnimationEventCatcher, BASE(engine::Component), METHOD(OnAnimationEvent),
         METHOD(OnAnimationEventWithParameter));

DESCRIBE(DelayedAnimatorEnabled, BASE(engine::Component), FIELD(_animator), FIELD(_delay));
DESCRIBE(PlaySoundOnTrigger, BASE(engine::Component), FIELD(_soundId), FIELD(_relevantObject),
         METHOD(PlayTriggeredSound));
DESCRIBE(PlaySoundOnParticlesSpawn, BASE(engine::Component), FIELD(_soundId), FIELD(_minimalDelay),
         FIELD(_limitNumberOfSounds));

void DelayedAnimatorEnabled::OnEnable() {
    if (!_animator) return;
    _animator->SetEnabled(false);
    // Without this, a quick off and on would leave the earlier wait running, and it would enable
    // the animator before the new delay is over.
    _wait.Kill();
    _wait = engine::Tween::Wait(_delay).OnComplete(_animator.Get(), [one = _animator] { one->SetEnabled(true); });
}

void PlaySoundOnTrigger::PlayTriggeredSound() {
    const bool isRelevant = !_relevantObject || _relevantObject->IsActive();
    if (isRelevant && Enabled() && !_soundId.empty()) AudioProxy::PlaySound(_soundId);
}

void PlaySoundOnParticlesSpawn::OnUpdate() {
    const int count = GetComponent<engine::Particles>()->Count();
    // The exchange stores the count on every update, even when this returns, so only growth since
    // the previous update matters.
    if (count <= std::exchange(_lastParticlesCount, count) || base::Clock::Time() < _quietUntil) return;
    _quietUntil = base::Clock::Time() + _minimalDelay;
    // With a limit of 2 the counter passes at 0, 1 and 2, so three sounds play before OnDisable
    // sets it back.
    if (_playedNumerOfTimes > _limitNumberOfSounds) return;
    _playedNumerOfTimes++;
    AudioProxy::PlaySound(_soundId);
}

}  // namespace Zelk
