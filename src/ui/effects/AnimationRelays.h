#pragma once

#include "engine/motion/Animator.h"
#include "engine/motion/Particles.h"
#include "engine/motion/Tween.h"

namespace Zelk {

// What a clip hands over:  "0.3 OnAnimationEventWithParameter {\"stringParameter\": \"step\", \"intParameter\": 3}"
struct AnimationEventParameters {
    DESCRIBED;
    std::string stringParameter;
    float floatParameter = 0;
    int intParameter = 0;
};

// Turns the events of a clip into events that code elsewhere can listen to.
class AnimationEventCatcher : public engine::Component {
public:
    DESCRIBED;
    base::Event<> AnimatorEnabled, AnimationEvent;
    base::Event<const std::string&, float, int> AnimationEventWithParameter;

    void OnAnimationEvent() { AnimationEvent(); }
    void OnAnimationEventWithParameter(const AnimationEventParameters& event) {
        AnimationEventWithParameter(event.stringParameter, event.floatParameter, event.intParameter);
    }

protected:
    void OnEnable() override { AnimatorEnabled(); }
};
using AnimationEventHandler = AnimationEventCatcher;

// Holds an animator back for a while, whenever its object is switched on.
class DelayedAnimatorEnabled : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnEnable() override;

private:
    base::Ref<engine::Animator> _animator;
    float _delay = 0;
    engine::Tween _wait;
};

// For clips and buttons: "0.3 PlayTriggeredSound".
class PlaySoundOnTrigger : public engine::Component {
public:
    DESCRIBED;
    void PlayTriggeredSound();

private:
    std::string _soundId;
    base::Ref<engine::SceneObject> _relevantObject;  // silent while this is off
};

// Beside particles: a sound when new ones come, the first few times.
class PlaySoundOnParticlesSpawn : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnUpdate() override;
    void OnDisable() override { _playedNumerOfTimes = 0; }

private:
    std::string _soundId;
    float _minimalDelay = 0.5f;
    int _limitNumberOfSounds = 2;  // after the first one
    int _playedNumerOfTimes = 0, _lastParticlesCount = 0;
    double _quietUntil = 0;
};

}  // namespace Zelk
