/*
 * Carries out what the buttons of a city's page ask for: restoring a wonder, previewing the city,
 * going on to play, and claiming its reward. Where the player stands decides the route: the
 * current screen and his current location are looked up at the moment of the tap. A trip to the
 * city prepares the map first and may carry an action to run on arrival. Claims run as coroutines
 * held in one field; a claim with VIP currency asks the server first, then joins the same local
 * grant as the others.
 */
#include "meta/passport/city/PassportTabCityController.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/flow/FlowController.h"
#include "hud/flow/FlowMessages.h"
#include "hud/frame/HudDoors.h"
#include "hud/rewards/IRewardPresenter.h"
#include "meta/city/wonders/WondersManager.h"
#include "meta/locations/LocationManager.h"
#include "meta/locations/SafeMapOpener.h"
#include "meta/passport/booklet/PassportModalController.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "player/wallet/WalletCurrencies.h"
#include "protocol/backend/Vip.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"
#include "ui/screens/ScreensController.h"

#include <algorithm>

namespace Zelk {

bool PassportTabCityController::IsAtHome() const {
    return _context->Resolve<IScreensManager>()->TargetScreen() == ScreenType::EpisodeScreen;
}

bool PassportTabCityController::IsPlayerInCity() const {
    return _context->Resolve<IPlayerManager>()->CurrentLocationUid() == _locationUid;
}

void PassportTabCityController::ClosePassport() {
    // A claim reaches this after waiting, when the player may have closed the booklet himself.
    if (_passport && _passport->IsVisible()) _passport->Hide();
}

// The parameters are taken by value because the coroutine goes on after its caller has returned.
base::Async<> PassportTabCityController::TravelToCity(FlowActionsScreenControllerFlowParam onArrival,
                                                      std::string source) {
    auto preparing = SafeMapOpener::Prepare(*_context, _locationUid);
    const bool isOnDevice = co_await preparing;
    // Without a prepared map the trip ends here, and onArrival is never run.
    if (!isOnDevice) co_return;
    // The arrival action is copied into the setup, which therefore does not lean on this
    // coroutine's frame. The cast to a reference throws if the screen that opens does not take
    // flow actions.
    const auto setUp = [onArrival](ScreensController& screen) {
        dynamic_cast<IFlowActionsScreenController&>(screen).Setup(onArrival);
    };
    _context->Resolve<IScreensBuilder>()->Show({.type = ScreenType::EpisodeScreen, .setup = setUp, .source = source});
}

// --- Wonders ---

std::string PassportTabCityController::WonderToRestore() const {
    if (!_context->Resolve<ILocationManager>()->IsLocationUnlocked(_locationUid)) {
        base::LogError("Attempt to restore wonder on not unlocked yet location: {}", _locationUid);
        return {};
    }
    const auto wonder = _context->Resolve<WondersManager>()->GetFirstNotRestoredWonderOnLocation(_locationUid);
    return wonder ? wonder->Uid : std::string();
}

void PassportTabCityController::StartCrossScreenRestorationFlow(const std::string& wonderUid) {
    // This may run much later, on another screen, so it holds the manager and the uid rather than
    // the controller. It asks again whether the wonder is restored, since that can change on the
    // way.
    const auto restore = [wonders = _context->Resolve<WondersManager>(), wonderUid] {
        if (!wonders->IsWonderRestored(wonderUid)) wonders->TryToRestoreWonder(wonderUid);
    };
    _passport->LeaveForElsewhere();
    // The city of an event is never the player's home, so there is no screen to change to.
    if (_context->Resolve<ILocationManager>()->IsOutGlobeLocation(_locationUid)) return restore();
    // On the episode screen the wonder is restored at once if the player is in this city, and
    // otherwise leaving the booklet is all that happens. From another screen he travels, and the
    // restoration waits for his arrival.
    if (IsAtHome()) return IsPlayerInCity() ? restore() : void();
    TravelToCity({FlowType::Manual, restore}, "OpenEpisodeScreenCallback");
}

void PassportTabCityController::Preview() {
    LogInteraction("tap_on_hud", "passport", "preview_button");
    _passport->LeaveForElsewhere();
    // Preview travels only when the player comes from another screen; the empty flow parameter
    // means that no action is handed over for the arrival.
    if (IsAtHome()) {
        if (IsPlayerInCity()) base::LogError("Preview somehow invoked within preview location: {}", _locationUid);
    } else if (_context->Resolve<LocationManager>()->IsLocationAvailableForPreview(_locationUid)) {
        TravelToCity({}, "OpenMapScreenCallbackNo");
    } else {
        base::LogError("Attempt to preview location on not available for preview yet location: {}", _locationUid);
    }
}

void PassportTabCityController::GoFromWonder(bool justRevealed) {
    if (!_context->Resolve<ILocationManager>()->IsLocationUnlocked(_locationUid)) return;
    // The wonder was restored just now, so the city's map lies behind the booklet.
    if (justRevealed) return ClosePassport();
    _passport->LeaveForElsewhere();
    // The level flow is asked for only when the player is already in this city; elsewhere he just
    // leaves the booklet.
    if (IsAtHome() && IsPlayerInCity()) _context->Resolve<MessageDispatcher>()->TriggerEvent(LevelFlowRequestedEvent{});
}

// --- The city's reward ---

Transaction PassportTabCityController::CompletionReward() const {
    Transaction reward;
    // If the city can no longer be found the transaction earns nothing, but it still carries its
    // tag and analytics data.
    if (const auto city = _context->Resolve<ILocationManager>()->GetLocationByUid(_locationUid))
        reward.Earn(city->CompletionReward());
    return reward.AddTag(TransactionTag::VIP_Updated).SetAnalyticsData("passport", "location_completed", _locationUid);
}

void PassportTabCityController::Claim() {
    // The field holds the running claim, so a second tap cannot send another request or replace
    // the coroutine before it is done.
    if (!_claim.IsDone()) return;
    const bool needsServer = CompletionReward().Balance.EarnedDictionary.contains(WalletCurrencies::VipCurrency);
    _claim = needsServer ? ClaimCompletionRewardOnServer() : ClaimCompletionReward();
}

base::Async<> PassportTabCityController::ClaimCompletionRewardOnServer() {
    WaitingForServer(true);
    try {
        auto claiming = _context->Resolve<BrainCloudManager>()->Send(Backend::ClaimVipForLocation, _locationUid);
        co_await claiming;
    } catch (const BackendError& error) {
        // The signal is lowered on the failing path as well as after success, or the page would
        // stay under its loading cover.
        WaitingForServer(false);
        if (error.Is(ClaimVipLocationResponseCode::LocationAlreadyClaimed)) {
            _context->Resolve<IWalletManager>()->MakeOnlyVisualTransaction(CompletionReward());
            ClosePassport();
        } else {
            // Other errors leave the booklet open and grant nothing. The claim is done after the
            // return, so the player can tap again.
            _context->Resolve<GenericModalFactory>()->ShowVipProductsNoConnectionModal();
        }
        co_return;
    }
    WaitingForServer(false);
    // This also waits for the reward's presentation, so the store opens after it and not over it.
    co_await ClaimCompletionReward();

    // The store opener is optional here: without it the purchase path is not labelled, but the
    // visit below still takes place.
    if (const auto store = _context->Find<IStoreOpener>()) {
        store->StartPurchasePath("passport");
        store->AppendToPurchasePath("auto_popup");
    }
    VisitStore(*_context, {.mode = ShowMode::Immediate, .category = "vip"});
}

base::Async<> PassportTabCityController::ClaimCompletionReward() {
    // Answers false and adds nothing if the city is already on the list, so its uid is not entered
    // twice.
    const auto markAsClaimed = [this] {
        auto& claimed = _context->Resolve<IPlayerManager>()->Player()->PlayerDO().ClaimedLocations;
        if (std::ranges::count(claimed, _locationUid) > 0) return false;
        claimed.push_back(_locationUid);
        return true;
    };
    const Granted granted = _context->Resolve<Rewards>()->Grant(CompletionReward(), markAsClaimed);
    // The badge counts down only for a claim that was granted; a refused one must not lower it.
    if (granted) _context->Resolve<GameNotificationManager>()->Leaf("CityExplored").DecrementNotifier();
    ClosePassport();

    CurrenciesRewardViewModel look{.TitleText = "ANNOUNCEMENT_REWARD_TITLE"};
    // For a city that has gone, the presentation keeps its title and has no subtitle.
    if (const auto city = _context->Resolve<ILocationManager>()->GetLocationByUid(_locationUid)) {
        look.SubtitleText = "LEVES_COMPLETED_FLOW_CELEBRATORY_NUMBER_TITLE";
        look.SubtitleTextLocParams = {city->LocalizedName(*_context->Resolve<ILocalizationManager>())};
    }
    auto showing = _context->Resolve<IRewardPresenter>()->Show(granted, look);
    co_await showing;
}

}  // namespace Zelk
