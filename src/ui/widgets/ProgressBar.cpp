/*
 * Draws a share between 0 and 1 on a fill image and a highlight, with an optional label. Amounts
 * are turned into a share and handed to SetProgress, which stores it and redraws if the bar is
 * active; otherwise OnEnable draws it later. The animated calls and those that take amounts share
 * one tween and kill the old one first, so that it cannot write over the new state.
 */
#include "ui/widgets/ProgressBar.h"

#include <algorithm>
#include <cmath>

namespace Zelk {

using engine::Tween;

DESCRIBE(ProgressBar, BASE(engine::Component), FIELD(least), FIELD(slash), FIELD(_fillImage), FIELD(_highlight),
         FIELD(_progressNumberText), PROPERTY(Progress).Named("progress"));

void ProgressBar::SetProgress(float value) {
    // NaN and infinity become 0 here, because clamp would let NaN through to the anchors.
    _progress = std::isfinite(value) ? std::clamp(value, 0.0f, 1.0f) : 0;
    if (IsActive()) Show();
}

void ProgressBar::Show() {
    if (_fillImage && _fillImage->type == engine::ImageType::Filled) {
        _fillImage->fillAmount = _progress;
    } else if (_fillImage) {
        _fillImage->Owner().SetActive(_progress > 0);
        // A share of 0.4 covers the left 40% of the parent.
        _fillImage->Owner().Rect()->SetAnchors({{0, 0}, {_progress, 1}});
    }
    if (_highlight) _highlight->SetAnchors({{_progress, 0.5f}, {_progress, 0.5f}});
}

Tween ProgressBar::AnimateProgressTo(float value, float duration) {
    _tween.Kill(true);
    // The start is read after the kill, so it is wherever that left the bar.
    _tween = Tween::Value(this, _progress, value, duration, [this](float shown) {
                 SetProgress(shown);
             }).SetEase(engine::Ease::OutQuad);
    return _tween;
}

// Something of nothing is nothing.
float ProgressBar::Share(double current, int64_t max) const {
    if (max <= 0 || current <= 0) return 0;
    // 1 of 100 is 0.01 and is raised to 0.03; more than max gives over 1, which SetProgress cuts.
    return std::max(least, float(current / double(max)));
}

void ProgressBar::Write(int64_t current, int64_t max) {
    if (_progressNumberText) _progressNumberText->text = std::to_string(current) + slash + std::to_string(max);
}

void ProgressBar::SetupProgressBar(int64_t current, int64_t max) {
    _tween.Kill();
    Write(current, max);
    SetProgress(Share(double(current), max));
}

void ProgressBar::SetupProgressBarWithRelative(int64_t relative, int64_t start, int64_t max) {
    _tween.Kill();
    Write(start + relative, max);
    SetProgress(Share(double(relative), max - start));
}

void ProgressBar::SetProgressBarInShortForm(int64_t current, int64_t max) {
    _tween.Kill();
    if (_progressNumberText) _progressNumberText->text = std::to_string(current);
    // Here `least` does not apply: 1 of 100 shows as 0.01.
    SetProgress(max > 0 ? float(double(current) / double(max)) : 0);
}

Tween ProgressBar::SetupProgressBarWithAnimation(int64_t previous, int64_t current, int64_t max, float duration) {
    _tween.Kill();
    _tween = Tween::Value(this, double(previous), double(current), duration, [this, max](double shown) {
        // The label is rounded but the filling is not: 3.6 of 10 reads "4/10" and fills 0.36.
        Write(int64_t(std::nearbyint(shown)), max);
        SetProgress(Share(shown, max));
    });
    return _tween;
}

}  // namespace Zelk
