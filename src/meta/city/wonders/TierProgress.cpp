/*
 * Shows a count against a goal as fill and text. Setup stores the numbers and draws them at once,
 * while the two Increment methods redraw from the stored numbers. All fills share one tween, so a
 * new one replaces the old.
 */
#include "meta/city/wonders/TierProgress.h"

namespace Zelk {

DESCRIBE(TierProgress, BASE(engine::Component), FIELD(_fillImages), FIELD(_progressText), FIELD(_checkMarkHolder),
         FIELD(_progressFillingDuration), METHOD(IncrementText), METHOD(IncrementProgressBar));

void TierProgress::Setup(int current, int goal) {
    _current = current;
    _goal = goal;
    _filling.Kill();
    // A count of 7 for a goal of 5 gives 1.4, which SetFillAmount cuts to 1; a goal of 0 counts as
    // full.
    SetFillAmount(Share());
    IncrementText();
    _progressText->Owner().SetActive(current < goal);
    if (_checkMarkHolder) _checkMarkHolder->SetActive(current >= goal);
}

void TierProgress::SetFillAmount(float value) {
    for (const auto& image : _fillImages) {
        if (image) image->fillAmount = engine::Clamp01(value);
    }
}

void TierProgress::IncrementText() { _progressText->text = fmt::format("{}/{}", std::min(_current, _goal), _goal); }

void TierProgress::IncrementProgressBar() {
    // It starts from the fill now on screen, so a bar caught halfway goes on without a jump.
    if (!_fillImages.empty()) RunFillAnimation(_fillImages[0]->fillAmount, Share(), _progressFillingDuration, 0);
}

void TierProgress::RunFillAnimation(float from, float to, float animationLength, float delayBeforeFilling) {
    _filling.Kill();
    _filling = engine::Tween::Value(this, from, to, animationLength, [this](float value) { SetFillAmount(value); });
    _filling.SetDelay(delayBeforeFilling);
}

}  // namespace Zelk
