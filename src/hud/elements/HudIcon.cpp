/*
 * Finds the parts of the icon's view by path and hands them caption, countdown, badge and
 * progress. The larger share follows a gain of one currency: its announcement brings the icon up
 * and holds it there, the start of the flight launches a coroutine that waits for the landing and
 * the highlight, and EndGain closes it all, whether it ran through or was cut short.
 * _amountUnderway keeps the sum until OnGain has been told of it.
 */
#include "hud/elements/HudIcon.h"

#include "base/Clock.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/badges/NotifierWidget.h"
#include "hud/elements/HudSlotsManager.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/wallet/CurrenciesAnimator.h"
#include "hud/wallet/IUIWalletManager.h"
#include "ui/effects/OverlayEffectRenderer.h"
#include "ui/screens/IScreensManager.h"
#include "ui/widgets/clocks/ClockCountdownText.h"
#include "ui/widgets/progress/ProgressBar.h"

namespace Zelk {

DESCRIBE(HudIcon, BASE(GenericHudDrivenHudComponent));

// A missing object and a missing component both end in BadData, so callers use the reference
// unchecked.
template <class T>
T& HudIcon::Part(std::string_view path) const {
    const engine::SceneObject* object = Owner().Find(path);
    if (T* part = object ? object->GetComponent<T>() : nullptr) return *part;
    throw base::BadData(fmt::format("{} has no {}: it must stand on hud/Icon", Name(), path));
}

void HudIcon::Init(IContext& context) {
    // Set before the base Init, which listens for clicks only if there is a _button.
    _button = &Part<engine::Button>("Body");
    _body = &_button->Owner();
    GenericHudDrivenHudComponent::Init(context);
}

bool HudIcon::HasPrizeToClaim() { return _notifier && _notifier->GetRewardStatus() >= 1; }

void HudIcon::SetIcon(engine::Asset<engine::Sprite> sprite) {
    Part<engine::Image>("Body/Icon").sprite = std::move(sprite);
}

void HudIcon::SetCountdown(std::function<double()> secondsLeft) {
    auto& clock = Part<ClockCountdownText>("Body/Time");
    clock.Owner().SetActive(true);
    clock.TimerExpired.Add(this, &HudIcon::OnTimerExpired);
    clock.Init(std::move(secondsLeft));
    // A caption set earlier would otherwise stand in place of the countdown.
    _caption.clear();
    ShowCaption();
}

void HudIcon::OnTimerExpired() {
    if (_countdownReport.IsDone()) _countdownReport = ReportCountdownEnded();
}

// A frame later, since the answer may well be to set the countdown anew.
base::Async<> HudIcon::ReportCountdownEnded() {
    co_await base::NextFrame();
    if (IsShown()) co_await OnCountdownEnded();
}

void HudIcon::SetCaption(const std::string& textId) {
    Part<ClockCountdownText>("Body/Time").Owner().SetActive(!textId.empty());
    _caption = textId;
    ShowCaption();
}

void HudIcon::ShowCaption() {
    const bool isOpen = _notifier && _notifier->GetRewardStatus() >= 1;
    Part<ClockCountdownText>("Body/Time").OverrideText(isOpen ? "OPEN_LOC" : _caption);
}

void HudIcon::SetBadge(INotifierStatus& notifier) {
    // OnWanted comes again with each refresh, so the same notifier must cost nothing here and ask
    // for no rearrangement.
    if (_notifier == &notifier) return;
    if (_notifier) _notifier->StatusUpdated.Remove(this, &HudIcon::OnBadgeChanged);
    _notifier = &notifier;
    Part<NotifierWidget>("Body/Badge").Init(notifier);
    notifier.StatusUpdated.Add(this, &HudIcon::OnBadgeChanged);
    OnBadgeChanged();
}

void HudIcon::OnBadgeChanged() {
    ShowCaption();
    // The status decides HasPrizeToClaim, and with it who wins a slot and who is folded away.
    _context->Resolve<HudSlotsManager>()->RearrangeSoon();
}

void HudIcon::SetProgress(float share) {
    auto& ring = Part<engine::Image>("Body/Progress");
    // A fill still running would pull the ring towards its old share. A new share of 1.2 fills it
    // to 1.
    engine::Tween::KillAll(ring);
    engine::Tween::Fill(ring, std::clamp(share, 0.0f, 1.0f), 0.5f);
}

void HudIcon::SetNumber(const std::string& text) {
    Part<engine::Image>("Body/Number").Owner().SetActive(!text.empty());
    Part<engine::Label>("Body/Number/Text").text = text;
}

void HudIcon::SetRibbonColor(engine::Color color) { Part<engine::Image>("Body/Number").color = color; }

// --- What flies to it ---

void HudIcon::CollectCurrency(const std::string& currencyUid, GainStyle style) {
    // The uid is empty until the first call, so a former value means that the listeners below are
    // in place. A later call changes only currency, style and route.
    const bool isListening = !std::exchange(_currencyUid, currencyUid).empty();
    _gainStyle = style;
    const auto wallet = _context->Resolve<IUIWalletManager>();
    wallet->CurrenciesAnimator().RouteTo(currencyUid, Part<CurrencyImpactReceiver>("Target"));
    if (isListening) return;

    wallet->CurrenciesScheduledToVisualizeEvent.Add(this, &HudIcon::OnFlightsScheduled);
    wallet->CurrenciesVisualizationStartedEvent.Add(this, &HudIcon::OnFlightStarted);
    wallet->CurrenciesVisualizationEndedEvent.Add(this, &HudIcon::OnFlightsEnded);
    _context->Resolve<MessageDispatcher>()->AddListener<LevelRewardInterruptionEvent>(
        this, [this](const LevelRewardInterruptionEvent&) { _isGainCutShort = true; });
    _context->Resolve<IScreensManager>()->OnScreenChanged.Add(this, [this](ScreenType, ScreensController*) {
        // Once stopped, the coroutine reports nothing more, so EndGain delivers the rest: with 5
        // still under way, OnGain(5) and then OnGainShown.
        _gain.Stop();
        EndGain();
    });
}

void HudIcon::OnFlightsScheduled(const CurrencyDictionary& currencies) {
    const int64_t amount = currencies.Amount(_currencyUid);
    if (amount <= 0 || !TakesGain()) return;
    _amountUnderway = amount;
    _isShowingGain = true;
    // Held before TryToShow, so that MustBeSeen is already true when the slots decide whom to fold
    // away.
    _staysShown = ForceShow();
    TryToShow();
    OnGainAnnounced(amount);
}

void HudIcon::OnFlightStarted(const CurrencyDictionary& currencies, float secondsToLand) {
    const int64_t amount = currencies.Amount(_currencyUid);
    if (amount <= 0 || !TakesGain()) return;
    TryToShow();
    // Without a place no coroutine starts, and an amount announced before stays under way until
    // EndGain.
    if (!IsShown()) return;
    _amountUnderway = amount;
    _isShowingGain = true;
    _staysShown = ForceShow();
    OnGainStarted(amount);
    _gain.Stop();
    _gain = ReceiveGain(amount, secondsToLand);
}

// Looks at its conditions anew each frame. Started at 10 with 2 seconds to land and a highlight of
// 0.5, it shows the gain at 12 and ends at 12.5. Cut short at 11, it shows the gain then and ends
// without waiting for a highlight.
base::Async<> HudIcon::ReceiveGain(int64_t amount, float secondsToLand) {
    // Being local, it blocks the flow until the coroutine is over, EndGain included.
    base::Hold flowWaits;
    if (_gainStyle.holdsFlow) flowWaits = _hud->BlockBy(SlotUid);
    const auto wallet = _context->Resolve<IUIWalletManager>();
    const auto isBefore = [this](double time) { return base::Clock::Time() < time && !_isGainCutShort && IsShown(); };

    const double landing = base::Clock::Time() + secondsToLand;
    while (isBefore(landing) && wallet && wallet->IsVisualizing()) co_await base::NextFrame();
    const bool hasLandedEarly = base::Clock::Time() < landing;
    ShowGain(amount);
    OnGain(std::exchange(_amountUnderway, 0));

    const double end = base::Clock::Time() + _gainStyle.highlightTime;
    while (!hasLandedEarly && isBefore(end)) co_await base::NextFrame();
    EndGain();
}

// What was announced may never fly, as when the icon has found no slot.
void HudIcon::OnFlightsEnded() {
    const bool isMoreToCome = _context->Resolve<IUIWalletManager>()->IsVisualizing();
    // While ReceiveGain still runs, it closes the gain by itself.
    if (_isShowingGain && _gain.IsDone() && !isMoreToCome) EndGain();
}

void HudIcon::EndGain() {
    // Cleared before the early return, so that a change of screens also forgets an interruption
    // that came while no gain was showing.
    _isGainCutShort = false;
    if (!std::exchange(_isShowingGain, false)) return;
    if (_amountUnderway > 0) OnGain(std::exchange(_amountUnderway, 0));
    OnGainShown();
    // Comes last, as letting go may make the icon hide if the HUD has gone meanwhile.
    _staysShown.LetGo();
}

void HudIcon::ShowGain(int64_t amount) {
    auto& gain = Part<engine::Label>("Body/Gain");
    gain.text = fmt::format("+{}", amount);
    for (engine::SceneObject* part : {&gain.Owner(), &Part<engine::Image>("Body/Flash").Owner()}) {
        part->SetActive(false);  // its motion starts anew
        part->SetActive(true);
    }
    engine::SceneObject& icon = Part<engine::Image>("Body/Icon").Owner();
    engine::Tween::KillAll(icon);
    engine::Tween::PunchScale(icon, {0.3f, 0.3f, 0}, 0.35f, 4, 0.5f);
}

}  // namespace Zelk
