/*
 * Decides which widgets of the top bar are out, keeps counters visible while currency flies to
 * them and opens what the buttons lead to. Init must come first, since it resolves the managers
 * and subscribes to the events that drive the rest. ShowHud sets the lasting state of the widgets,
 * while TemporaryShow and the flights bring single ones out through holds. A currency without a
 * counter here is passed to the shared gains counter, unless it has a receiver of its own.
 */
#include "hud/top/TopBarController.h"

#include "core/analytics/events/InteractionEvents.h"
#include "core/time/Rx.h"
#include "hud/top/BalanceIncrementAnimation.h"
#include "hud/wallet/CurrenciesAnimator.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/IAccountManager.h"
#include "player/wallet/WalletCurrencies.h"
#include "ui/audio/AudioProxy.h"
#include "ui/images/AsyncAvatar.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"
#include "ui/widgets/clocks/ClockCountdownText.h"

namespace Zelk {

DESCRIBE(TopBarController, BASE(engine::Component), FIELD(_livesWidget), FIELD(_walletWidget), FIELD(_scoreWidget),
         FIELD(_menuButton), FIELD(_profileWidget), FIELD(_eventWidget), FIELD(_starsWidget), FIELD(_gains),
         FIELD(_avatar), FIELD(_eventCountdown), FIELD(_paletteApplier));

void TopBarController::Init(IContext& context) {
    _context = &context;
    _hud = context.Resolve<GenericHudManager>();
    _uiWallet = context.Resolve<IUIWalletManager>();
    for (auto* widget : GetComponentsInChildren<TopBarWidget>(true)) widget->Init(context);
    context.Resolve<IAccountManager>()->OnAvatarChanged.Add(this, &TopBarController::SetAvatar);
    _menuButton->OnClicked.Add(this, &TopBarController::MenuButtonClickHandler);
    _profileWidget->OnClicked.Add(this, &TopBarController::ProfileButtonClickHandler);
    _uiWallet->CurrenciesScheduledToVisualizeEvent.Add(this, &TopBarController::OnScheduled);
    _uiWallet->CurrenciesVisualizationStartedEvent.Add(this, &TopBarController::AnimateDelta);
}

// --- What stands there ---

void TopBarController::ShowHud(bool shown) {
    // Only a change gets past this line, so the choices made in ShowAll stand until the bar is
    // hidden and shown again.
    if (std::exchange(_isShown, shown) == shown) return;
    if (shown) return ShowAll();
    for (auto* widget : GetComponentsInChildren<TopBarWidget>(true)) widget->SetWanted(false);
}

void TopBarController::ShowAll() {
    _paletteApplier->Apply(&*_hud->GetCurrentPalette());
    const auto event = _hud->GetCurrentEvent();
    // Stars and score exclude each other: a running event shows the score, while no event or the
    // end of content shows the stars.
    const bool hasScore = event && event->gameplayType != GameEventGameplayType::EndOfContent;
    // On the other maps, where the collection's bar has this place, it stands over the level button.
    const bool isCity = _context->Resolve<IScreensManager>()->TargetScreen() == ScreenType::PopupCityScreen;
    const bool hasCountdown = hasScore && isCity;
    if (hasCountdown) _eventCountdown->Init(event->secondsLeft);

    for (const auto& widget : {_profileWidget, _livesWidget, _walletWidget, _menuButton}) widget->SetWanted(true);
    _starsWidget->SetWanted(!hasScore);
    _scoreWidget->SetWanted(hasScore);
    _eventWidget->SetWanted(hasCountdown);
    // Set again on each showing, besides the changes reported by the account manager.
    SetAvatar();
}

void TopBarController::SetAvatar() {
    const Profile& profile = _context->Resolve<IAccountManager>()->Profile();
    _avatar->Setup({profile.Avatar(), profile.Country()});
}

// The widgets stay out as long as the returned Hold lives. With a delay they come out later, but
// only if the Hold has not been released by then.
base::Hold TopBarController::TemporaryShow(TopBarWidgets widgets, float delay) {
    // Shared by both lambdas, because a delayed `show` fills the list after the Hold has already
    // been returned.
    const auto holds = std::make_shared<std::vector<base::Hold>>();
    const auto show = [this, widgets, holds] {
        if (HasAny(widgets, TopBarWidgets::Lives)) holds->push_back(_livesWidget->TemporaryShow());
        if (HasAny(widgets, TopBarWidgets::Stars)) holds->push_back(_starsWidget->TemporaryShow());
        if (HasAny(widgets, TopBarWidgets::Coins)) holds->push_back(_walletWidget->TemporaryShow());
    };
    DelayedCall later;
    if (delay > 0) {
        later = Rx::Invoke(delay, {this, show});
    } else {
        show();
    }
    return base::Hold([holds, later]() mutable {
        // The pending call is killed first; otherwise it could still add holds after the list was
        // cleared, and nothing would release them.
        later.Kill();
        holds->clear();
    });
}

// --- What flies to it ---

TopBarWidget* TopBarController::CounterOf(const std::string& currencyUid) const {
    if (currencyUid == WalletCurrencies::LifeCurrency || currencyUid == InventoryItems::InfLife)
        return _livesWidget.Get();
    if (currencyUid == WalletCurrencies::RegularCurrency) return _walletWidget.Get();
    if (currencyUid == InventoryItems::Star || WalletResources::IsStarCurrency(currencyUid)) return _starsWidget.Get();
    if (InventoryItems::IsSpecialGameEventScore(currencyUid)) return _scoreWidget.Get();
    return nullptr;
}

void TopBarController::OnScheduled(const CurrencyDictionary& currencies) {
    for (const auto& [uid, amount] : currencies) {
        TopBarWidget* counter = CounterOf(uid);
        // Stars and scores share one place.
        const bool isAway = counter == _scoreWidget.Get() ? !counter->IsShown()
                                                          : counter == _starsWidget.Get() && _scoreWidget->IsShown();
        if (counter && !isAway && amount != 0) KeepUpDuringFlights(counter);
    }
}

void TopBarController::AnimateDelta(const CurrencyDictionary& currencies, float flightTime) {
    // Repeats the work of the scheduling event, so counters are also held up for a flight that
    // starts without one.
    OnScheduled(currencies);
    for (const auto& [uid, amount] : currencies) {
        // A currency is counted in one place only: its counter here, its own receiver or the
        // shared one.
        if (amount == 0 || CounterOf(uid) || _uiWallet->CurrenciesAnimator().HasOwnReceiver(uid)) continue;
        _gains->Animate(uid, amount, flightTime);
    }
}

// The widget is taken by value, since the coroutine outlives the temporary reference its caller
// makes.
base::Async<> TopBarController::KeepUpDuringFlights(base::Ref<TopBarWidget> widget) {
    const base::Hold shown = widget->ShowGain();
    do {
        // Waits a frame before the first look, because a flight that was only just scheduled may
        // not be running yet. The wallet is tested again after each frame in case it has gone
        // meanwhile.
        co_await base::NextFrame();
    } while (_uiWallet && _uiWallet->IsVisualizing());
    co_await base::Seconds(0.6);  // the number has counted up by then
}

// --- Its buttons ---

void TopBarController::MenuButtonClickHandler() {
    AudioProxy::PlaySound("MenuButton_Menu");
    LogInteraction("tap_on_hud", "menu");
    OpenThroughFlow(ModalsType::SettingsModal, "Menu");
}

void TopBarController::ProfileButtonClickHandler() {
    LogInteraction("tap_on_hud", "profile");
    OpenThroughFlow(ModalsType::Passport, "Passport");
}

void TopBarController::OpenThroughFlow(ModalsType type, std::string tag) {
    _hud->ThroughFlow({this, [this, type, tag] {
                           // Asked when the flow runs the callback, not at the tap, so a modal
                           // opened in between also stops this one.
                           if (_context->Resolve<IModalsManager>()->IsShowingAModal(true)) return;
                           _context->Resolve<IModalsBuilder>()->Open<ModalsController>(
                               {}, {.mode = ShowMode::Delayed, .tag = tag, .type = type});
                       }});
}

void TopBarController::CloseCurrentScreen() {
    // Unlike the buttons' modals, the change of screen does not depend on whether a modal is
    // showing.
    _hud->ThroughFlow({this, [this] {
                           _context->Resolve<IScreensBuilder>()->Show(
                               {.type = ScreenType::EpisodeScreen, .source = "TopBarClose"});
                       }});
}

}  // namespace Zelk
