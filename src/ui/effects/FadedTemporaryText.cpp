/*
 * Fades a label in after a delay and, if so set, hides it again on disable.
 */
#include "ui/effects/FadedTemporaryText.h"

namespace Zelk {

DESCRIBE(FadedTemporaryText, BASE(engine::Component), FIELD(TargetText), FIELD(_showDelay), FIELD(_fadeInDuration),
         FIELD(_fadeInCurve), FIELD(_hideOnDisable), METHOD(ShowTextWithDelay));

void FadedTemporaryText::ShowTextWithDelay() {
    Owner().SetActive(true);
    // Text already showing is left alone; a call during the delay, while alpha is still 0, starts
    // the wait anew.
    if (!IsActive() || TargetText->color.a > 0) return;
    _fade.Kill();
    _fade = engine::Tween::Fade(*TargetText, 1, _fadeInDuration).SetEase(_fadeInCurve).SetDelay(_showDelay);
}

void FadedTemporaryText::OnDisable() {
    _fade.Kill();
    if (_hideOnDisable && TargetText) TargetText->color.a = 0;
}

}  // namespace Zelk
