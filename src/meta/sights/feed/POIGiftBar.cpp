/*
 * Turns the state of one kind of gift into a bar that fills towards a target, offers its gift, or
 * rests with a countdown. RefreshState reads the state afresh and picks the look; it runs when the
 * bar is enabled, when something is counted, after a collecting click and, during a rest, in each
 * frame. What was shown last is kept in _current and _shownRest, and decides whether to animate,
 * redraw or do nothing.
 */
#include "meta/sights/feed/POIGiftBar.h"

#include "core/time/TimeText.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

DESCRIBE(POIGiftBar, BASE(ContextedUiBehaviour), FIELD(_kind), FIELD(_hintTextId), FIELD(_cooldownImageAlpha),
         FIELD(_fillAnimDurationMin), FIELD(_fillAnimDurationMax), FIELD(_images), FIELD(_fill), FIELD(_rewardIcon),
         FIELD(_statusText), FIELD(_collectButtonState), FIELD(_particles), FIELD(_overlayButton),
         FIELD(_speechBubble));

void POIGiftBar::InitWithContextInternal(IContext& context) {
    _gifts = context.Find<POIGifts>();
    _localization = context.Find<ILocalizationManager>();
    // Without gifts no handler is attached, which is why OnClick can use _gifts unchecked.
    if (!_gifts) return;
    _gifts->Counted.Add(this, &POIGiftBar::OnCounted);
    _overlayButton->Clicked.Add(this, &POIGiftBar::OnClick);
}

void POIGiftBar::OnUpdate() {
    // During a rest the look changes with time alone, so it is polled; counts arrive through
    // OnCounted.
    if (_shownRest > 0) RefreshState();
}

void POIGiftBar::RefreshState() {
    if (!_gifts) return;
    const POIGifts::State state = _gifts->StateOf(_kind);
    _rewardIcon->sprite = CurrencyIcon(state.reward.begin()->first);
    _images->alpha = state.secondsOfRest > 0 ? _cooldownImageAlpha : 1;
    if (state.secondsOfRest > 0) return ShowRest(state.secondsOfRest);
    _shownRest = 0;
    // The count is capped, so 12 of 10 shows as 10. The old value is kept as the point from which
    // a fill starts.
    const int former = std::exchange(_current, std::min(state.count, state.target));
    if (_current <= former && !_fillAnim.IsActive()) return Show(float(_current), state.target, state.IsComplete());
    if (!_fillAnim.IsActive()) Fill(former, state.target);
}

void POIGiftBar::ShowRest(int64_t seconds) {
    // Called in each frame of a rest, but goes on only when the second has changed.
    if (std::exchange(_shownRest, seconds) == seconds) return;
    _fillAnim.Kill();
    // The first fill after the rest starts from zero.
    _current = 0;
    // Show writes "0/1" into the label and makes it visible, so the time has to be written after
    // it.
    Show(0, 1, false);
    _statusText->text = ToLocalizedTimeFormat(seconds, *_localization);
}

void POIGiftBar::Fill(int from, int target) {
    _fillAnim =
        engine::Tween::Value(this, float(from), float(_current), GetInterpolatedDuration(_current - from, target),
                             [this, target](float count) { Show(count, target, false); });
    // A count that comes during a fill only raises _current. The running fill keeps its end, and
    // this last step then shows the newer value.
    _fillAnim.OnComplete(this, [this, target] { Show(float(_current), target, _current >= target); });
}

float POIGiftBar::GetInterpolatedDuration(int diff, int target) const {
    // With durations of 0.5 and 1.8 and a target of 11, a step of 1 takes 0.5 seconds, one of 6
    // takes 1.15 and one of 11 takes 1.8. A target of 1 would divide by zero, and gets the
    // longest.
    const float share = target <= 1 ? 1 : std::clamp(float(diff - 1) / float(target - 1), 0.0f, 1.0f);
    return std::lerp(_fillAnimDurationMin, _fillAnimDurationMax, share);
}

void POIGiftBar::Show(float count, int target, bool isComplete) {
    _fill->Owner().SetActive(count > 0);
    // The right anchor is a share of the parent's width: 3 of 10 puts it at 0.3.
    _fill->Owner().Rect()->SetAnchorMax({count / float(target), 1});
    _statusText->text = fmt::format("{}/{}", int(count), target);
    _statusText->Owner().SetActive(!isComplete);
    _collectButtonState->SetActive(isComplete);
}

void POIGiftBar::OnCounted(POIGiftKind kind) {
    if (kind != _kind || !IsActive()) return;
    RefreshState();
    _particles->SetActive(false);
    _particles->SetActive(true);
    engine::Tween::KillAll(_rewardIcon->Owner());
    engine::Tween::PunchScale(_rewardIcon->Owner(), {0.3f, 0.3f, 0}, 0.4f, 6);
}

void POIGiftBar::OnClick() {
    const POIGifts::State state = _gifts->StateOf(_kind);
    if (!state.IsComplete()) return _speechBubble->ShowSpeechBubble(_hintTextId, Owner(), {int64_t(state.target)});
    _speechBubble->HideSpeechBubble();
    _gifts->Collect(_kind);
    RefreshState();
}

}  // namespace Zelk
