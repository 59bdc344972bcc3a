/*
 * Writes a number into a label and keeps apart what is shown, `_shown`, and where it is heading,
 * `_current`. The label is written only by Show, and a running count moves only `_shown`. Cutting
 * the count short jumps to `_current`.
 */
#include "level/hud/AnimatableNumberText.h"

#include "core/text/TextUtility.h"

namespace Zelk {

DESCRIBE(AnimatableNumberText, BASE(engine::Component), FIELD(_commaFormatting), FIELD(_slashMaxFormat));

std::string AnimatableNumberText::GetCurrentText(int value) const {
    const auto write = [this](int number) { return _commaFormatting ? ToCurrency(number) : std::to_string(number); };
    return _slashMaxFormat ? write(value) + "/" + write(_max) : write(value);
}

void AnimatableNumberText::Show(int value) {
    _shown = value;
    GetComponent<engine::Label>()->text = GetCurrentText(value);
}

void AnimatableNumberText::SetMaxScore(int max) {
    _max = max;
    Show(_shown);
}

void AnimatableNumberText::SetScoreInstant(int score) {
    _current = score;
    KillIfNeeded();
}

void AnimatableNumberText::SetScoreAnimated(int previous, int current, float seconds) {
    // Ends a count that still runs and puts `previous` on the label, so a tween value equal to it
    // raises no Stepped.
    SetScoreInstant(previous);
    _current = current;
    _scoreTween = engine::Tween::Value(this, previous, current, seconds, [this](int value) {
        if (value == _shown) return;
        Show(value);
        Stepped(value);
    });
}

void AnimatableNumberText::KillIfNeeded() {
    _scoreTween.Kill();
    Show(_current);
}

}  // namespace Zelk
