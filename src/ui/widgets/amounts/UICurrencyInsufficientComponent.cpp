/*
 * Judges an amount against a balance and colours its number; until the first check it stays a
 * plain amount, and afterwards each Show judges its value against the balance kept from the last
 * check.
 */
#include "ui/widgets/amounts/UICurrencyInsufficientComponent.h"

#include <algorithm>

namespace Zelk {

DESCRIBE(UICurrencyInsufficientComponent, BASE(UICurrencyBaseComponent), FIELD(showsBalance), FIELD(enoughColor),
         FIELD(insufficientColor));

void UICurrencyInsufficientComponent::CheckForInsufficient(int64_t balance) {
    _balance = balance;
    _isChecked = true;
    Show(Value());
}

void UICurrencyInsufficientComponent::Show(int64_t value) {
    UICurrencyBaseComponent::Show(value);
    if (!_isChecked) return;
    _number->color = IsInsufficient() ? insufficientColor : enoughColor;
    if (!showsBalance) return;
    // A balance of 130 for 100 counts as 100, one of -5 as 0; the inner max keeps the bounds of
    // clamp in order if the amount is negative.
    _number->text = TextOf(std::clamp<int64_t>(_balance, 0, std::max<int64_t>(0, value))) + "/" + TextOf(value);
}

}  // namespace Zelk
