/*
 * Writes a number into labels and moves it to a goal over time, with animator triggers along the
 * way. Setup stops what runs and writes the start; Animate then starts the count, or waits for
 * OnEnable if the component is not active. A goal that was and still is covered skips the count
 * and is written at once.
 */
#include "ui/widgets/amounts/UITextNumberIncrementationAnimation.h"

#include "base/Clock.h"
#include "core/text/TextUtility.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(UITextNumberIncrementationAnimation, BASE(engine::Component), FIELD(_textsToAnimate), FIELD(_animator),
         FIELD(_timeOfAnimation), FIELD(_oneByOneAnimationMaxNumber));

void UITextNumberIncrementationAnimation::Setup(float delay, int64_t startNumber, int64_t goalNumber,
                                                bool isInsufficient, bool wasInsufficient) {
    // A count still running would write its old numbers over the new start.
    StopAll();
    _delay = delay;
    _startNumber = startNumber;
    _goalNumber = goalNumber;
    _isInsufficient = isInsufficient;
    _wasInsufficient = wasInsufficient;
    _animated = _animateOnEnable = false;
    Write(startNumber);
}

void UITextNumberIncrementationAnimation::OnEnable() {
    if (_animateOnEnable) return Animate();
    if (_animated) Write(_goalNumber);  // it may have been hidden on its way
}

void UITextNumberIncrementationAnimation::Animate() {
    _animateOnEnable = !IsActive();
    // While the goal is still out of reach and nothing has come, the start number just stays,
    // without any trigger.
    if (_animateOnEnable || _animated || (_isInsufficient && _startNumber == _goalNumber)) return;
    _animated = true;
    if (_isInsufficient || _wasInsufficient) {
        Start(Count());
    } else {
        Write(_goalNumber);
        Trigger("CompletedIdle");
    }
}

base::Async<> UITextNumberIncrementationAnimation::Count() {
    if (_delay > 0) co_await base::Seconds(_delay);
    Trigger("Hit");
    if (_timeOfAnimation > 0) AudioProxy::PlaySound("CurrencyIncrementationTick");
    const double way = double(_goalNumber - _startNumber), begun = base::Clock::Time();
    // With the defaults a way of 4 takes half a second, and 8 or more the full second. A way of 0
    // or less gives no time to fill, so the loop is skipped, and with it the division by the
    // duration.
    const double duration = _timeOfAnimation * std::min(1.0, way / std::max(1, _oneByOneAnimationMaxNumber));
    while (base::Clock::Time() < begun + duration) {
        Write(_startNumber + int64_t((base::Clock::Time() - begun) / duration * way));
        TextUpdated();
        co_await base::NextFrame();
    }
    // The loop rounds towards the start and may end just short of the goal, so the last number is
    // written here.
    Write(_goalNumber);
    TextUpdated();
    Trigger(_isInsufficient ? "Stop" : "Completed");
}

void UITextNumberIncrementationAnimation::Write(int64_t number) {
    for (const auto& label : _textsToAnimate) label->text = ToCurrency(number);
}

void UITextNumberIncrementationAnimation::Trigger(const char* name) {
    if (!_animator) return;
    // A "Hit" still pending must not fire after the trigger that follows it.
    _animator->ResetTrigger("Hit");
    _animator->SetTrigger(name);
}

}  // namespace Zelk
