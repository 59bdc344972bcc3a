/*
 * Runs a visit to the pop-up city, from loading its map to going back. OnShow starts the level
 * flow and then the watchers, which end the visit when the event is over or, if the host wants it,
 * when the network is gone. Callbacks and watchers are bound to _showing, which exists only during
 * a visit and is tested before the camera moves. Every way out goes through ReturnToMapScreen,
 * which does nothing during a transition, so the event's watcher keeps asking.
 */
#include "meta/city/screen/PopupCityScreenController.h"

#include "config/tables/Map.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/device/Connectivity.h"
#include "hud/bottom/BottomBarController.h"
#include "hud/frame/GenericHudManager.h"
#include "meta/city/PopupCity.h"
#include "meta/city/markers/LevelMarkerManager.h"
#include "meta/city/screen/CityFlow.h"
#include "meta/city/wonders/MapPoiPopupController.h"
#include "meta/city/wonders/WondersManager.h"
#include "meta/flow/MapGreeting.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

SCREEN(PopupCityScreen, PopupCityScreenController);

// --- Coming and going ---

// The event may have gone while the curtain was closed. Then the map stays empty, and leads back at once.
void PopupCityScreenController::OnShow() {
    _city = Context->Resolve<PopupCity>();
    _showing = std::make_unique<base::Object>();
    const auto location = Context->Resolve<ILocationManager>()->GetPopupCity();
    _hasCity = location != nullptr;
    if (_hasCity) {
        CrashLoggerService::Log("Loading City: " + location->Uid());
        // Of several wonders that are due only the last is shown, so the others must stand before the map is made.
        Context->Resolve<WondersManager>()->RestoreAllButLast(location->Uid());
        View().LoadLocation(location->Uid());
        View().Map().Markers().POIMarkerClicked.Add(this, &PopupCityScreenController::OnPoiMarkerClicked);
    }
    Context->Resolve<FlowController>()->StartLevelFlow();
    FlowActionsScreenController::OnShow();

    Context->Resolve<WondersManager>()->ValidateFailedWonders();
    _city->LeaveRequested.Add(_showing.get(), [this] { ReturnToMapScreen(); });
    // Must come after StartLevelFlow: it waits while a flow is in progress, and earlier it would
    // have none to wait for.
    WatchEvent(*_showing, this);
    if (_city->Host().kickOutIfNoNetworkConnection) WatchConnection(*_showing, this);
}

void PopupCityScreenController::OnTransitionCompleted() {
    PlayMapMusicAndGreeting(*Context, Context->Resolve<IPlayerManager>()->CurrentLocation()->Config().BgMusicId);
    const ScreenType previous = ScreensManager->LeftScreen();
    // Coming from the city's own screen or from one that is no map keeps the earlier value, so a
    // level played in between does not change the way back.
    if (HasAny(ScreenType::Map, previous) && previous != Type()) _previousMapScreen = previous;
    // The visit may have ended before the curtain opened; the back button must not be claimed
    // then.
    if (!_showing) return;
    Context->Resolve<GenericHudManager>()->BottomBar().OverrideBackButtonAction(
        {_showing.get(), [this] { ReturnToMapScreen(); }});
}

void PopupCityScreenController::EndShowing() {
    // The exchange lets only the call that really ends the visit give the back button up.
    if (std::exchange(_showing, nullptr))
        Context->Resolve<GenericHudManager>()->BottomBar().OverrideBackButtonAction({});
}

void PopupCityScreenController::OnHide() {
    EndShowing();
    FlowActionsScreenController::OnHide();
}

void PopupCityScreenController::DisposeContext() {
    // Unlike EndShowing this leaves the bottom bar alone, as the context is being disposed of.
    _showing.reset();
    FlowActionsScreenController::DisposeContext();
}

base::Async<> PopupCityScreenController::PlayLevelEffects(Flow& flow) {
    // Without a city there is no map to focus, but the reward is still shown.
    return _hasCity ? ApplyLevelFocusing(flow, &View()) : ShowLevelReward(flow);
}

// --- The camera and the badges ---

base::Async<std::string> PopupCityScreenController::MoveToLevel(MoveToLevelSettings settings) {
    const bool isRefused = !_showing || !_hasCity || Context->Resolve<FlowController>()->IsBlockedByTutorial();
    // A refusal returns the wanted level as if the camera had arrived, so TravelAndOffer can still
    // offer it while a tutorial blocks the trip.
    if (isRefused) co_return settings.LevelUid;
    const auto move = View().Map().MoveToLevel(std::move(settings));
    co_return co_await move;
}

base::Async<std::string> PopupCityScreenController::MoveToNextWonder() {
    const auto next = Context->Resolve<WondersManager>()->GetFirstNotRestoredWonderOnLocation();
    // With no wonder left to restore, the level passed on is empty.
    return MoveToLevel({.LevelUid = next ? next->LevelUid : "", .IsFocusingOnWonder = true});
}

void PopupCityScreenController::MoveToLevelAndOpenStartLevelModal(MoveToLevelSettings settings, std::string tag) {
    if (_showing) TravelAndOffer(*_showing, this, std::move(settings), std::move(tag));
}

base::Async<> PopupCityScreenController::TravelAndOffer(base::Object&, PopupCityScreenController* screen,
                                                        MoveToLevelSettings settings, std::string tag) {
    // Covers the trip and the opening of the modal, so no tap on the map comes between them.
    const base::Hold show = screen->View().TakeScreen();
    const auto move = screen->MoveToLevel(std::move(settings));
    const std::string levelUid = co_await move;
    if (!levelUid.empty()) screen->TryToOpenStartLevelModal(levelUid, false, tag);
}

void PopupCityScreenController::OnPoiMarkerClicked(POIMarkerController& badge) {
    if (IsFlowInProgress() || Context->Resolve<IModalsManager>()->IsShowingAModal(true)) return;
    // The badge keeps the sight as it was at Init, so it is looked up again for the popup. If it
    // is gone, nothing opens.
    if (const auto sight = CitySight::Find(*Context, badge.Sight().Uid)) {
        ShowMapPoiPopup(*Context, *sight, badge.LevelUid());
    }
}

// --- The event's end ---

bool PopupCityScreenController::IsPostFxFlowAvailable() const { return _hasCity && !_city->IsGameEventEnded(); }

// What the last level has brought is shown first.
base::Async<> PopupCityScreenController::WatchEvent(base::Object& showing, PopupCityScreenController* screen) {
    constexpr float checkDelay = 0.5f;
    while (screen->IsFlowInProgress() || screen->ScreensManager->IsTransitionInProgress()) co_await base::NextFrame();
    // Not awaited, so the event is still checked every half second while the offer is open.
    if (!Connectivity::Reachable) LeaveUnlessItReturns(showing, screen);
    while (true) {
        // A return refused during a transition is tried again on the next pass.
        if (!screen->IsPostFxFlowAvailable()) screen->ReturnToMapScreen();
        co_await base::RealSeconds(checkDelay);
    }
}

base::Async<> PopupCityScreenController::WatchConnection(base::Object& showing, PopupCityScreenController* screen) {
    constexpr float connectionCheckDelay = 5;
    while (true) {
        co_await base::Seconds(connectionCheckDelay);
        const bool isTold =
            screen->Context->Resolve<IModalsManager>()->IsShowingModal(ModalsType::NoConnectionModal, true);
        // With the network gone at second 5 and a flow running until second 8, the offer comes at
        // the check around second 10.
        const bool isFree = !isTold && !screen->IsFlowInProgress();
        // Awaited, so this loop opens no second offer before the first is answered.
        if (!Connectivity::Reachable && isFree) co_await LeaveUnlessItReturns(showing, screen);
    }
}

// The player stays if the network is back before he has read why he has to go.
base::Async<> PopupCityScreenController::LeaveUnlessItReturns(base::Object&, PopupCityScreenController* screen) {
    const auto choice = screen->Context->Resolve<GenericModalFactory>()->OfferToTryAgain();
    const bool triesAgain = co_await choice;
    // Trying again helps only if the network is back by then; otherwise it leads out just as
    // declining does.
    if (!triesAgain || !Connectivity::Reachable) screen->ReturnToMapScreen();
}

void PopupCityScreenController::ReturnToMapScreen() {
    if (ScreensManager->IsTransitionInProgress()) return;
    const auto modals = Context->Resolve<IModalsManager>();
    modals->HideAllModals();
    if (const auto complete = _city->Host().tryCompleteRelativeEvent) complete();
    InterruptLevelRewarding([this, modals] {
        // Ending the rewards may have brought up a modal or a transition. Then the return is
        // dropped, and _previousMapScreen is still there for the next try.
        if (modals->IsShowingAModal(true) || ScreensManager->IsTransitionInProgress()) return;
        // Taken and cleared together, so a later visit does not inherit it. With None the way
        // leads to the episode screen.
        const ScreenType former = std::exchange(_previousMapScreen, ScreenType::None);
        ScreensBuilder->Show(
            {.type = former == ScreenType::None ? ScreenType::EpisodeScreen : former, .source = "MapPoiPopupReturn"});
    });
}

}  // namespace Zelk
