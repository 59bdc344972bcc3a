/*
 * Shows progress as a fill, a highlight and a text, given either as a share from 0 to 1 or as
 * whole figures. The figures are turned into a share, and SetProgress stores and shows it.
 * Counting runs on the one _tween, which SetNumbers kills so that an old count can't draw over new
 * figures. A bonus runs as a coroutine instead, and SetupProgressBar and
 * SetupProgressBarWithRelative do nothing while it plays.
 */
#include "ui/widgets/progress/ProgressBar.h"

#include "base/Clock.h"
#include "core/log/BDebug.h"
#include "core/text/TextUtility.h"

#include <algorithm>
#include <cmath>

namespace Zelk {

using engine::Tween;
using engine::Vec2;

DESCRIBE(ProgressBar, BASE(engine::Component), FIELD(least), FIELD(slash), FIELD(_fillImage), FIELD(_highlight),
         FIELD(_progressNumberText), FIELD(_progressBarAlignment), FIELD(_showInitialFillingAnimation),
         FIELD(_delayBeforeInitialFillingAnimation), FIELD(_initialFillingAnimationDuration),
         FIELD(_bonusProgressImage), FIELD(_bonusNumberText), FIELD(_bonusAnimator), FIELD(_bonusProgressDuration),
         PROPERTY(Progress).Named("progress"));

namespace {

// Something of nothing is nothing.
float Share(double part, int64_t whole) { return whole > 0 ? engine::Clamp01(float(part / double(whole))) : 0; }

}  // namespace

// --- From 0 to 1 ---

void ProgressBar::SetProgress(float value) {
    // std::clamp would let a NaN through, so anything that isn't finite becomes 0 first.
    _progress = std::isfinite(value) ? std::clamp(value, 0.0f, 1.0f) : 0;
    // A hidden bar only keeps the value; OnEnable draws it.
    if (IsActive()) Show();
}

void ProgressBar::OnEnable() {
    Show();
    if (_showInitialFillingAnimation && _current > 0) FillFromNothing();
}

void ProgressBar::Show() {
    if (_fillImage) Fill(*_fillImage, _progress);
    const Vec2 end =
        _progressBarAlignment == ProgressBarAlignment::Vertical ? Vec2{0.5f, _progress} : Vec2{_progress, 0.5f};
    // Both anchors are the same point, the end of the fill: 0.3 gives {0.3, 0.5} on a horizontal
    // bar.
    if (_highlight) _highlight->SetAnchors({end, end});
}

void ProgressBar::Fill(engine::Image& image, float share) const {
    if (image.type == engine::ImageType::Filled) {
        image.fillAmount = share;
        return;
    }
    // Images of other types are stretched by their anchors, and switched off at 0 rather than
    // squeezed to no length.
    image.Owner().SetActive(share > 0);
    const bool rises = _progressBarAlignment == ProgressBarAlignment::Vertical;
    image.Owner().Rect()->SetAnchors({{0, 0}, rises ? Vec2{1, share} : Vec2{share, 1}});
}

Tween ProgressBar::AnimateProgressTo(float value, float duration, engine::Curve ease, base::Delegate<float> onComplete,
                                     base::Delegate<float> onUpdate) {
    _tween.Kill(true);
    if (!IsActive()) {
        onComplete(value);
        return {};
    }
    // onUpdate gets the eased value as it is, while SetProgress clamps it, which matters for a
    // curve that overshoots.
    _tween = Tween::Value(this, _progress, value, duration, [this, onUpdate](float shown) {
        onUpdate(shown);
        SetProgress(shown);
    });
    return _tween.SetEase(ease).OnComplete(this, [this, onComplete] { onComplete(_progress); });
}

// --- In numbers ---

void ProgressBar::SetNumbers(int64_t current, int64_t start, int64_t max) {
    _tween.Kill();
    _current = current;
    _start = start;
    _max = max;
    Draw(double(current));
}

void ProgressBar::Draw(double current) {
    if (_progressNumberText) {
        _progressNumberText->text = ToCurrency(_start + std::llrint(current)) + slash + ToCurrency(_max);
    }
    // The current figure counts from the start: 50 with a start of 100 and a max of 300 reads 150
    // of 300 but fills 50 / 200 = 0.25.
    const float share = Share(current, _max - _start);
    // Any progress above 0 shows at least as much as least, while 0 stays empty.
    SetProgress(share > 0 ? std::max(least, share) : 0);
}

void ProgressBar::SetupProgressBar(int64_t current, int64_t max) {
    if (_isBonusAnimationPlaying) return;
    SetNumbers(current, 0, max);
    if (_showInitialFillingAnimation && IsActive()) FillFromNothing();
}

void ProgressBar::SetupProgressBarWithRelative(int64_t relative, int64_t start, int64_t max) {
    if (!_isBonusAnimationPlaying) SetNumbers(relative, start, max);
}

void ProgressBar::SetProgressBarInShortForm(int64_t current, int64_t max) {
    SetNumbers(current, 0, max);
    // Replaces the text and the share that SetNumbers has just drawn: the max is left out, and
    // least doesn't apply.
    if (_progressNumberText) _progressNumberText->text = ToCurrency(current);
    SetProgress(Share(double(current), max));
}

Tween ProgressBar::SetupProgressBarWithAnimation(int64_t previous, int64_t current, int64_t max, float duration) {
    // Stores the final figure first, so _current is already the target while the count still runs.
    SetNumbers(current, 0, max);
    return _tween = Tween::Value(this, double(previous), double(current), duration, [this](double now) { Draw(now); });
}

void ProgressBar::FillFromNothing() {
    _tween.Kill();
    _tween =
        Tween::Value(this, 0.0, double(_current), _initialFillingAnimationDuration, [this](double now) { Draw(now); });
    _tween.SetDelay(_delayBeforeInitialFillingAnimation);
}

// --- A bonus ---

base::Async<> ProgressBar::SetupProgressBarWithBonusAnimation(int64_t target, const std::string& bonusText,
                                                              base::Delegate<float> onProgress) {
    // A call during a bonus gets the running one to wait for; its own target, text and callback
    // are dropped.
    if (_bonus.IsDone()) _bonus = PlayBonus(target, bonusText, std::move(onProgress));
    return _bonus;
}

// Goes on while the bar is hidden: somebody waits for it.
base::Async<> ProgressBar::PlayBonus(int64_t target, std::string text, base::Delegate<float> onProgress) {
    // A gain below 2 isn't played: from 10 to 11 the figures just change, from 10 to 12 the bonus
    // runs.
    if (target - _current >= 2) {
        _tween.Kill();
        _isBonusAnimationPlaying = true;
        if (_bonusNumberText) {
            _bonusNumberText->text = text;
        } else if (!text.empty()) {
            BDebug::LogError(LogCat::Ui,
                             "Progress bar bonus text object not assigned, but trying to display some text.");
        }
        if (_bonusAnimator) _bonusAnimator->SetTrigger("Show");
        if (_bonusProgressImage) Fill(*_bonusProgressImage, Share(double(target), _max - _start));
        // Without a bonus image, or with a duration of 0, the loop is skipped, which also avoids a
        // division by zero.
        for (float time = 0; _bonusProgressImage && time < _bonusProgressDuration; time += base::Clock::Delta()) {
            co_await base::NextFrame();
            // Starts and ends gently: a quarter of the time gives about 0.16, half of it 0.5.
            const float part = time / _bonusProgressDuration, ratio = part * part * (3 - 2 * part);
            // Bypasses Draw, so the number text keeps the old figure until SetNumbers at the end.
            SetProgress(Share(engine::Lerp(double(_current), double(target), ratio), _max - _start));
            onProgress(ratio);
        }
        if (_bonusProgressImage) Fill(*_bonusProgressImage, 0);
        _isBonusAnimationPlaying = false;
    }
    SetNumbers(target, _start, _max);
}

}  // namespace Zelk
