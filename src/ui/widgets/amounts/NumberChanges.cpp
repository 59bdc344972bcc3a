/*
 * Shows changes of a number in three ways: one popup after another, a rolling label, and a text
 * that pops up. The latter two each keep one tween and kill it before starting another, so two
 * never write to the same label.
 */
#include "ui/widgets/amounts/NumberChanges.h"

#include "base/Format.h"
#include "core/text/TextUtility.h"

namespace Zelk {

DESCRIBE(BalanceChangingAnimator, BASE(engine::Component), FIELD(_animation), FIELD(_uiCurrencyComponent));
DESCRIBE(TextMeshNumberDeltaAnimation, BASE(engine::Component), FIELD(_text));
DESCRIBE(SimpleIncrementText, BASE(engine::Component), FIELD(_text), FIELD(_fadeAnimCurve), FIELD(_scaleUpCurve),
         FIELD(_duration));

// The list is taken by value because the coroutine goes on using it after each wait, when a
// caller's list might be gone.
base::Async<> BalanceChangingAnimator::ApplyDelta(Changes changes) {
    for (const auto& change : changes) {
        if (change.second == 0) continue;
        _uiCurrencyComponent->Setup(change.first, change.second);
        _animation->Owner().SetActive(true);
        co_await _animation->Done();
        _animation->Owner().SetActive(false);
    }
}

void TextMeshNumberDeltaAnimation::SetNumber(int64_t number) {
    _roll.Kill();
    _goalNumber = number;
    Show(number);
}

void TextMeshNumberDeltaAnimation::AnimateDelta(int64_t delta, float seconds) {
    if (delta == 0) return;
    _roll.Kill();
    // Adds to the goal, not to what is shown, so an interrupted roll loses nothing: from 10, +5
    // and then +3 end at 18.
    _goalNumber += delta;
    _roll = engine::Tween::Value(this, 1.0f, 0.0f, seconds, [this, delta](float left) {
        // `left` falls from 1 to 0: with goal 18 and delta 3 it shows 15 first, 17 at 0.4, and 18
        // at the end.
        Show(_goalNumber - std::llrint(double(left) * double(delta)));
    });
    _roll.SetEase(engine::Ease::Linear);
}

void TextMeshNumberDeltaAnimation::Show(int64_t number) {
    _curNumber = number;
    _text->text = ToCurrency(number);
}

void SimpleIncrementText::Show(int64_t incrementNumber, const std::string& mask) {
    _text->text = base::Format(mask, ToCurrency(incrementNumber));
    // Comes before the check, so that an inactive text is left invisible and not half faded.
    Hide();
    if (!IsActive()) return;
    _pop = engine::Tween::Value(this, 0.0f, 1.0f, _duration,
                                [this](float share) { Pose(_fadeAnimCurve.At(share), _scaleUpCurve.At(share)); });
    _pop.SetEase(engine::Ease::Linear);
}

void SimpleIncrementText::Hide() {
    _pop.Kill();
    if (_text) Pose(0, 0);
}

void SimpleIncrementText::Pose(float alpha, float scale) {
    // The fade is clamped but the scale is not, so its curve may overshoot.
    _text->color.a = engine::Clamp01(alpha);
    _text->Owner().SetLocalScale({scale, scale, scale});
}

}  // namespace Zelk
