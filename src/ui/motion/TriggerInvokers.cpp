// Ways in which a view sets an animator's trigger without code of its own.
#include "base/Async.h"
#include "base/Random.h"
#include "engine/motion/Animator.h"

namespace Zelk {

// For a button's "onClick", or an event of another clip.
class TriggerInvoker : public engine::Component {
public:
    DESCRIBED;
    void Trigger() { _animator->SetTrigger(_triggerName); }

private:
    base::Ref<engine::Animator> _animator;
    std::string _triggerName;
};
DESCRIBE(TriggerInvoker, BASE(engine::Component), FIELD(_animator), FIELD(_triggerName), METHOD(Trigger));

// For a clip that sets off several, by their numbers.
class AnimationToTriggerInvoker : public engine::Component {
public:
    DESCRIBED;
    void Invoke(int index) {
        if (index < 0 || index >= std::ssize(_triggerInvoker)) return;
        if (const auto& invoker = _triggerInvoker[size_t(index)]) invoker->Trigger();
    }

private:
    std::vector<base::Ref<TriggerInvoker>> _triggerInvoker;
};
DESCRIBE(AnimationToTriggerInvoker, BASE(engine::Component), FIELD(_triggerInvoker), METHOD(Invoke));

// Every few seconds while it is on. Each begins at a moment of its own, so that neighbours do not move as one.
class AnimatorTriggerInvoker : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnEnable() override { _repeating = Repeat(); }
    void OnDisable() override { _repeating.Stop(); }

private:
    base::Async<> Repeat() {
        static base::Random dice(1);  // not the game's, whose luck must not depend on what is on the screen
        if (_definePeriodRandomly) _period = dice.Range(_minPeriod, _maxPeriod);
        co_await base::Seconds(dice.Range(0.0f, (_minPeriod + _maxPeriod) / 2));
        while (true) {
            _animator->SetTrigger(_triggerName);
            co_await base::Seconds(_period);
        }
    }

    base::Ref<engine::Animator> _animator;
    std::string _triggerName;
    float _period = 3, _minPeriod = 2, _maxPeriod = 4;
    bool _definePeriodRandomly = true;
    base::Async<> _repeating;
};
DESCRIBE(AnimatorTriggerInvoker, BASE(engine::Component), FIELD(_animator), FIELD(_triggerName), FIELD(_period),
         FIELD(_minPeriod), FIELD(_maxPeriod), FIELD(_definePeriodRandomly));

}  // namespace Zelk
