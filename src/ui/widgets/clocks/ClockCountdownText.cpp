/*
 * Asks a function for the seconds left and writes them as text, at most once per clock second from
 * OnUpdate. Init, SetAsFinished and OverrideText change what is shown and reset the remembered
 * second. Refresh then picks by rank: the override, the offline text or the time, and at zero the
 * finished text together with TimerExpired.
 */
#include "ui/widgets/clocks/ClockCountdownText.h"

#include "base/Clock.h"
#include "core/device/Connectivity.h"
#include "core/time/TimeText.h"

namespace Zelk {

DESCRIBE(ClockCountdownText, BASE(ContextedUiBehaviour), FIELD(finishedText), FIELD(hideWhenFinished),
         FIELD(offlineText), FIELD(_clockText));

void ClockCountdownText::InitWithContextInternal(IContext& context) {
    _localization = context.Find<ILocalizationManager>();
}

void ClockCountdownText::Init(std::function<double()> secondsLeft) {
    _secondsLeft = std::move(secondsLeft);
    _instead.clear();
    // Makes the next update refresh even within the same second; with nobody to ask, the change
    // waits for that update.
    _shownAt = -1;
    if (_secondsLeft) Refresh();
}

void ClockCountdownText::SetAsFinished() {
    Uninit();
    Refresh();
}

void ClockCountdownText::OverrideText(const std::string& textId) {
    _instead = textId;
    _shownAt = -1;
    Refresh();
}

void ClockCountdownText::OnUpdate() {
    if (int64_t(base::Clock::Time()) > _shownAt) Refresh();
}

void ClockCountdownText::Refresh() {
    LazyInit();
    _shownAt = int64_t(base::Clock::Time());
    if (!_instead.empty()) {
        if (_localization) _clockText->text = _localization->getLocalizedText(_instead);
        // While a text is overridden the time is not asked for and TimerExpired is not raised.
        return;
    }
    const double left = _secondsLeft ? std::max(0.0, _secondsLeft()) : 0;
    // Fractions are cut off: 59.9 shows as 59, and 0.4 as 0 although the time is not over yet.
    _clockText->text =
        _localization ? ToLocalizedTimeFormat(int64_t(left), *_localization) : SecondsToMS(int64_t(left));
    if (left > 0 && _localization && !offlineText.empty() && !Connectivity::Reachable)
        _clockText->text = _localization->getLocalizedText(offlineText);
    if (left > 0) return;
    // The other text wins even if it is empty; then the zero time written above stays, unless it
    // is hidden.
    const std::string finished = _otherFinishedText.value_or(finishedText);
    if (hideWhenFinished) {
        _clockText->text.clear();
    } else if (_localization && !finished.empty()) {
        _clockText->text = _localization->getLocalizedText(finished);
    }
    // Comes last, so a listener may call Init and its text is not overwritten here.
    TimerExpired();
}

}  // namespace Zelk
