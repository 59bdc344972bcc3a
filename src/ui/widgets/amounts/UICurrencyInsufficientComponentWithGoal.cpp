/*
 * Splits progress towards a goal over two labels and hands the way from the previous balance to
 * the current one to a counting animation. Setup sets the goal, the setters prepare the next
 * check, and the check paints the end state before the animation takes over the number. Once a
 * count has been started, checks with the same balance leave it alone.
 */
#include "ui/widgets/amounts/UICurrencyInsufficientComponentWithGoal.h"

#include "core/text/TextUtility.h"

#include <algorithm>

namespace Zelk {

DESCRIBE(UICurrencyInsufficientComponentWithGoal, BASE(UICurrencyInsufficientComponent), FIELD(_goalNumberText),
         FIELD(_textIncrementationAnimation), FIELD(_additionalCurrencyImage), FIELD(_animator), FIELD(_pulseBool),
         FIELD(_clamp));

void UICurrencyInsufficientComponentWithGoal::Setup(const engine::Asset<engine::Sprite>& icon, int64_t goal) {
    // Lets the next check start a count even if the balance is the same as before.
    _animated = false;
    UICurrencyBaseComponent::Setup(icon, goal);
    if (_additionalCurrencyImage) _additionalCurrencyImage->sprite = icon;
}

int64_t UICurrencyInsufficientComponentWithGoal::Shown(int64_t balance) const {
    return _clamp ? std::clamp<int64_t>(balance, 0, std::max<int64_t>(0, Value())) : balance;
}

void UICurrencyInsufficientComponentWithGoal::Show(int64_t goal) {
    UICurrencyInsufficientComponent::Show(goal);
    _number->text = TextOf(Shown(Balance()));
    _goalNumberText->text = "/" + ToCurrency(goal);
}

void UICurrencyInsufficientComponentWithGoal::CheckForInsufficient(int64_t balance) {
    if (_animated && balance == Balance()) return;  // nothing new, and a count goes on
    UICurrencyInsufficientComponent::CheckForInsufficient(balance);
    if (!_textIncrementationAnimation || _locked) return;
    // Used up by one check; without it the count starts and ends at the balance. With a goal of
    // 100, 30 before and 130 now, it runs from 30 to 100 when clamped, and goes from insufficient
    // to sufficient.
    const int64_t before = std::exchange(_previousBalance, {}).value_or(balance);
    _textIncrementationAnimation->Setup(_timeDelay, Shown(before), Shown(balance), IsInsufficient(), before < Value());
    _textIncrementationAnimation->Animate();
    _animated = true;
}

void UICurrencyInsufficientComponentWithGoal::EnablePulsationAnimation(bool enable) {
    _pulses = enable;
    if (_animator) _animator->SetBool(_pulseBool, enable);
}

}  // namespace Zelk
