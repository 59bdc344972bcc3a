/*
 * Shows an amount with an icon and can count to a new one. _value is the goal and _shown is what
 * is written now; they differ while a count runs. SetValue and Setup stop the count and write at
 * once, CountTo moves _shown towards _value, and OnDisable finishes a count early.
 */
#include "ui/widgets/amounts/UICurrencyBaseComponent.h"

#include "core/text/TextUtility.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::Tween;

DESCRIBE(UICurrencyBaseComponent, BASE(engine::Component), FIELD(showsSign), FIELD(before), FIELD(countTime),
         FIELD(fewSteps), FIELD(tickSound), FIELD(_icon), FIELD(_number), FIELD(_hit));

void UICurrencyBaseComponent::SetIcon(const engine::Asset<engine::Sprite>& icon) {
    if (!_icon) return;
    _icon->sprite = icon;
    _icon->SetEnabled(bool(icon));
}

void UICurrencyBaseComponent::Setup(const engine::Asset<engine::Sprite>& icon, int64_t value) {
    SetIcon(icon);
    SetValue(value);
}

void UICurrencyBaseComponent::Setup(const engine::Asset<engine::Sprite>& icon, const std::string& text) {
    SetIcon(icon);
    Setup(text);
}

void UICurrencyBaseComponent::Setup(const std::string& text) {
    // A count still running would replace the text at its next step.
    _counting.Kill();
    _number->text = text;
}

void UICurrencyBaseComponent::SetValue(int64_t value) {
    _counting.Kill();
    _value = value;
    Show(value);
}

void UICurrencyBaseComponent::CountTo(int64_t value, float delay) {
    // The same goal again leaves a running count undisturbed.
    if (value == _value) return;
    _counting.Kill();
    _value = value;
    // One that nobody sees has no time to lose.
    if (!IsActive()) return Show(value);

    // Starts from what is shown, so a count that is redirected midway goes on without a jump.
    const double from = double(_shown), way = double(value) - from;
    // With 8 few steps, a way of 4 takes half of countTime, 0.25 s by default; 0 or less gives the
    // full time.
    const float share = fewSteps > 0 ? std::min(1.0f, float(std::abs(way)) / fewSteps) : 1;
    _counting = Tween::Value(this, 0.0, 1.0, countTime * share, [this, from, way](double part) {
                    // The end is written from _value itself, as large amounts can lose digits in a
                    // double.
                    Show(part >= 1 ? _value : int64_t(std::nearbyint(from + way * part)));
                }).SetDelay(delay);
    if (way > 0 && !tickSound.empty())
        _counting.OnStart(base::Delegate<>(this, [this] { AudioProxy::PlaySound(tickSound); }));
}

void UICurrencyBaseComponent::Show(int64_t value) {
    _shown = value;
    _number->text = TextOf(value);
}

std::string UICurrencyBaseComponent::TextOf(int64_t value) const {
    return before + (showsSign ? ToSignedValue(value) : ToCurrency(value));
}

void UICurrencyBaseComponent::Hit() {
    if (!IsActive()) return;
    if (_hit) _hit->Play();
    Tween::KillAll(Target());  // a punch that is killed ends where it began
    Tween::PunchScale(Target(), {0.25f, 0.25f, 0}, 0.3f, 4, 0.5f);
}

void UICurrencyBaseComponent::OnDisable() {
    // Nothing is left half counted when the object is shown again.
    if (IsCounting()) SetValue(_value);
}

}  // namespace Zelk
