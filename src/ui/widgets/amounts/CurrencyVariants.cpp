/*
 * Variants of the amount widget that count up, react to taps, carry a name or a second text, or
 * move their picture. Most extend the base Setup: it stores and writes the amount, and the variant
 * then adds its own tween or label. The counting ones keep a tween apart from the base's own, so
 * they have to kill it themselves when set up again. UICurrencyFXedComponent stands alone and
 * takes its frames from CurrencyIcons.
 */
#include "ui/widgets/amounts/CurrencyVariants.h"

#include "base/Numbers.h"
#include "core/text/TextUtility.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

using engine::Tween;
using Icon = engine::Asset<engine::Sprite>;

DESCRIBE(SelfIncrementalCurrencyComponent, BASE(UICurrencyBaseComponent), FIELD(_incrementDelay),
         FIELD(_incrementDuration), FIELD(_incrementationCurve));
DESCRIBE(UICurrencyAnimatedComponent, BASE(UICurrencyBaseComponent), FIELD(_multiplier), FIELD(_initialDelay),
         FIELD(_timeOfAnimation), METHOD(Animate));
DESCRIBE(UICurrencyBaseComponentWithButton, BASE(UICurrencyBaseComponent), FIELD(_button));
DESCRIBE(UICurrencyBaseComponentWithName, BASE(UICurrencyBaseComponentWithButton), FIELD(_textName));
DESCRIBE(UICurrencyComponentLeagueReward, BASE(UICurrencyBaseComponent), FIELD(_extraNumberText), FIELD(_animator),
         FIELD(_animationHolder));
DESCRIBE(UICurrencyGenerationRateComponent, BASE(UICurrencyBaseComponent), FIELD(_time));
DESCRIBE(UICurrencyFXedComponent, BASE(engine::Component), FIELD(_icon), FIELD(_number));

void SelfIncrementalCurrencyComponent::Setup(const Icon& icon, int64_t value) {
    UICurrencyBaseComponent::Setup(icon, value);
    // The base stops just its own counting; an old increment left running would write the former
    // amount over this one.
    _increment.Kill();
    _increment = Tween::Value(this, 0.0, 1.0, _incrementDuration, [this, value](double part) {
        // The curve may overshoot: a part of 1.1 would show 220 for 200 without the clamp. Value()
        // is the full amount from the beginning.
        _number->text = ToCurrency(std::llrint(std::clamp(part, 0.0, 1.0) * double(value)));
    });
    _increment.SetEase(_incrementationCurve).SetDelay(_incrementDelay);
}

void UICurrencyAnimatedComponent::Setup(const Icon& icon, int64_t value) {
    _animation.Kill();
    UICurrencyBaseComponent::Setup(icon, value);
    // InitialValue divides Value(), so the base must have stored the amount first. With a
    // multiplier of 3, 300 starts at 100; the division drops any remainder. Set the multiplier
    // before this call.
    Show(InitialValue());
    // Animate clears this again; if the object is inactive, it stays set for OnEnable.
    _shouldBeAnimatedOnEnable = true;
    if (IsActive()) Animate();
}

void UICurrencyAnimatedComponent::Setup(const Icon& icon, const std::string& text) {
    std::string digits = text;
    std::erase(digits, ' ');  // 1 500
    // Text that is a number counts up like one, without its fraction.
    if (const auto number = base::ToNumber(digits)) return Setup(icon, int64_t(*number));
    _animation.Kill();
    // Otherwise the next OnEnable would count over this text.
    _shouldBeAnimatedOnEnable = false;
    UICurrencyBaseComponent::Setup(icon, text);
}

void UICurrencyAnimatedComponent::OnEnable() {
    if (_shouldBeAnimatedOnEnable) Animate();
}

void UICurrencyAnimatedComponent::Animate() {
    // Cleared so that switching the object off and on does not count a second time.
    _shouldBeAnimatedOnEnable = false;
    _animation.Kill();
    _animation = Tween::Value(this, double(InitialValue()), double(Value()), _timeOfAnimation,
                              [this](double shown) { Show(std::llrint(shown)); });
    _animation.SetEase(engine::Ease::Linear).SetDelay(_initialDelay);
}

void UICurrencyBaseComponentWithButton::SetButtonAction(base::Delegate<> action) {
    _button->Clicked.Clear();
    _button->Clicked.Add(std::move(action));
}

void UICurrencyComponentLeagueReward::Setup(const Icon& icon, const std::string& text) {
    UICurrencyBaseComponent::Setup(icon, text);
    // Both labels get the text, so UseCustomLocalization can switch between them before or after.
    _extraNumberText->text = text;
}

void UICurrencyComponentLeagueReward::UseCustomLocalization(bool use) {
    _number->Owner().SetActive(!use);
    _extraNumberText->Owner().SetActive(use);
}

void UICurrencyComponentLeagueReward::EnableAnimationWithDelay(float delay) {
    _animationHolder->SetActive(true);
    // The holder appears at once, and just the animator waits for the delay.
    if (_animator) Tween::Wait(delay).OnComplete(_animator.Get(), [one = _animator] { one->SetEnabled(true); });
}

void UICurrencyGenerationRateComponent::Setup(const Icon& icon, int64_t number, float minutes) {
    Setup(icon, number);
    // 2.5 minutes read "/2.5 min".
    _time->text = fmt::format("/{} min", minutes);
}

void UICurrencyFXedComponent::Setup(const std::string& currencyUid, int64_t number) {
    auto frames = CurrencyIcons(currencyUid);
    // Leaves before anything is changed, so the former picture and number stay.
    if (frames.empty()) return base::LogError("Couldn't find icons for currency: {}", currencyUid);
    _icon->SetupSprites(std::move(frames));
    _icon->StartAnimation();
    _number->text = ToCurrency(number);
}

}  // namespace Zelk
