#include "hud/elements/HudIcon.h"

#include "base/Clock.h"
#include "hud/badges/NotifierWidget.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/wallet/CurrenciesAnimator.h"
#include "hud/wallet/IUIWalletManager.h"
#include "ui/widgets/clocks/ClockCountdownText.h"
#include "ui/widgets/progress/ProgressBar.h"

namespace Zelk {

DESCRIBE(HudIcon, BASE(GenericHudDrivenHudComponent));

template <class T>
T& HudIcon::Part(std::string_view path) const {
    const engine::SceneObject* object = Owner().Find(path);
    if (T* part = object ? object->GetComponent<T>() : nullptr) return *part;
    throw base::BadData(fmt::format("{} has no {}: it must stand on hud/Icon", Name(), path));
}

void HudIcon::Init(IContext& context) {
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
    clock.OverrideText("");
    clock.Init(std::move(secondsLeft));
    if (_notifier) OnBadgeChanged();
}

void HudIcon::SetCaption(const std::string& textId) {
    auto& clock = Part<ClockCountdownText>("Body/Time");
    clock.Owner().SetActive(!textId.empty());
    clock.OverrideText(textId);
}

void HudIcon::SetBadge(INotifierStatus& notifier) {
    if (_notifier) _notifier->StatusUpdated.Remove(this, &HudIcon::OnBadgeChanged);
    _notifier = &notifier;
    Part<NotifierWidget>("Body/Badge").Init(notifier);
    notifier.StatusUpdated.Add(this, &HudIcon::OnBadgeChanged);
    if (HasPrizeToClaim()) OnBadgeChanged();
}

void HudIcon::OnBadgeChanged() { StatusUpdatedHandler(*_notifier, &Part<ClockCountdownText>("Body/Time")); }

void HudIcon::SetProgress(float share) {
    auto& ring = Part<engine::Image>("Body/Progress");
    engine::Tween::KillAll(ring);
    engine::Tween::Fill(ring, std::clamp(share, 0.0f, 1.0f), 0.5f);
}

void HudIcon::CollectCurrency(const std::string& currencyUid) {
    _currencyUid = currencyUid;
    const auto wallet = _context->Resolve<IUIWalletManager>();
    wallet->CurrenciesAnimator().RouteTo(currencyUid, Part<CurrencyImpactReceiver>("Target"));
    wallet->CurrenciesVisualizationStartedEvent.Add(this, &HudIcon::OnFlightStarted);
}

void HudIcon::OnFlightStarted(const CurrencyDictionary& currencies, float secondsToLand) {
    const int64_t amount = currencies.Amount(_currencyUid);
    // Started so that it ends, and lets go of the flow, when the element is switched off.
    if (amount > 0 && IsShown()) Start(ReceiveGain(amount, secondsToLand));
}

base::Async<> HudIcon::ReceiveGain(int64_t amount, float secondsToLand) {
    const base::Hold flowWaits = _hud->BlockBy(SlotUid);
    const auto wallet = _context->Resolve<IUIWalletManager>();
    const double landing = base::Clock::Time() + secondsToLand;
    while (base::Clock::Time() < landing && wallet && wallet->IsVisualizing()) co_await base::NextFrame();
    ShowGain(amount);
    OnGain(amount);
    if (base::Clock::Time() >= landing) co_await base::Seconds(0.5);
}

void HudIcon::ShowGain(int64_t amount) {
    auto& gain = Part<engine::Label>("Body/Gain");
    gain.text = fmt::format("+{}", amount);
    gain.Owner().SetActive(false);  // its motion starts anew
    gain.Owner().SetActive(true);
    engine::SceneObject& icon = Part<engine::Image>("Body/Icon").Owner();
    engine::Tween::KillAll(icon);
    engine::Tween::PunchScale(icon, {0.3f, 0.3f, 0}, 0.35f, 4, 0.5f);
}

}  // namespace Zelk
