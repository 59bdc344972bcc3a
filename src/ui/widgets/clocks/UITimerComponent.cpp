/*
 * Counts down to a fixed moment of server time, ticking and rewriting its text each real second.
 * SetupTime sets that moment and starts the count; OnEnable starts it anew when the component
 * comes back. As the rest is worked out from the end each time, late ticks or a hidden spell do
 * not make it drift.
 */
#include "ui/widgets/clocks/UITimerComponent.h"

#include "base/Clock.h"
#include "core/time/TimeText.h"
#include "engine/motion/Tween.h"

namespace Zelk {

DESCRIBE(UITimerComponent, BASE(ContextedUiBehaviour), FIELD(_timeText), METHOD(SetupTime));

void UITimerComponent::InitWithContextInternal(IContext& context) {
    _localization = context.Find<ILocalizationManager>();
}

double UITimerComponent::Now() {
    return std::chrono::duration<double>(base::Clock::ServerNow().time_since_epoch()).count();
}

void UITimerComponent::SetupTime(int64_t remainingSeconds) {
    _end = Now() + double(remainingSeconds);
    _isRunning = true;
    // Goes before the start: with 0 seconds left it reports the expiry and clears _isRunning, so
    // no count begins.
    Refresh();
    OnEnable();
}

void UITimerComponent::LateTimerStart(float delay) {
    // The end does not move: with 10 seconds left and a delay of 3, the count begins at 7.
    engine::Tween::Wait(delay).OnComplete(this, &UITimerComponent::OnEnable);
}

void UITimerComponent::OnEnable() {
    StopAll();  // a second count would tick twice
    if (_isRunning && IsActive()) Start(Count());
}

base::Async<> UITimerComponent::Count() {
    while (_end > Now()) {
        co_await base::RealSeconds(1);
        Tick();
        Refresh();
    }
}

void UITimerComponent::Refresh() {
    // Holds back the text while Count goes on ticking.
    if (Now() < _refreshFrom) return;
    if (_end <= Now()) {
        _isRunning = false;
        return TimerExpired();
    }
    // Rounded to the nearest second, so a tick that comes slightly late at 8.98 still shows 9.
    SetRawTime(std::llround(_end - Now()));
}

void UITimerComponent::SetRawTime(int64_t seconds) {
    LazyInit();
    _timeText->text = _localization ? ToLocalizedTimeFormat(seconds, *_localization) : SecondsToMS(seconds);
}

void UITimerComponent::DisableTimerRefreshForDuration(float seconds) { _refreshFrom = Now() + seconds; }

}  // namespace Zelk
