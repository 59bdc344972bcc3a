/*
 * Decides where the city map looks after a level and plays the steps that come next, each a
 * coroutine on the screen's flow. ApplyLevelFocusing places the camera and, after a fresh win with
 * a currency drop, lets the coins fly and waits for the reward. The registered steps then
 * introduce the city, restore a wonder, show one that was paid unseen and land the next group of
 * levels. Each tests its own condition and answers GoOn when it has nothing to do. Markers that
 * wait for the next destination are left to UnlockNextDestination.
 */
#include "meta/city/screen/CityFlow.h"

#include "core/analytics/events/VantorFunnelEvent.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/dialogs/Dialog.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/rewards/IRewardPresenter.h"
#include "logic/locks/ILockManager.h"
#include "meta/city/markers/LevelMarkerManager.h"
#include "meta/city/screen/PopupCityScreenController.h"
#include "meta/city/wonders/WondersManager.h"
#include "meta/flow/ScreenFlow.h"
#include "player/ILocationManager.h"
#include "player/LevelSelectionHelper.h"
#include "player/PlayerProfileLocal.h"
#include "ui/audio/AudioProxy.h"
#include "ui/screens/IScreensManager.h"

// What the city's map shows of the last level, and its own steps of the flow.
namespace Zelk {

namespace {

// The cast is unchecked, so the flow's screen must be the city's; the steps here ensure that by
// registering for PopupCityScreen.
PopupCityScreenController& ScreenOf(Flow& flow) {
    return static_cast<PopupCityScreenController&>(ScreenFlow::Of(flow).Controller);
}

base::Async<> CurtainOpen(Flow& flow) {
    while (flow.Context.Resolve<IScreensManager>()->IsTransitionInProgress()) co_await base::NextFrame();
}

// --- Effects ---

std::string LevelToFocus(const Flow& flow, Location& city) {
    const LastLevelPlayedData& last = flow.LastLevel;
    // A level of another location has no place on this map, so the highest level not yet passed is
    // used, or the fallback once there is none.
    if (last.Location != city.Uid()) {
        const std::string next = LevelSelectionHelper::GetHighestNonPassedLevel(city);
        return next.empty() ? city.GetFallbackLevelUid() : next;
    }
    if (!flow.IsBackFromLevel || !last.Win()) return last.LevelUid;
    // With a currency drop to play, the camera opens on the level the animation belongs to;
    // MoveToLevelFlowAction makes the trip onward afterwards.
    if (!last.LevelUidForCurrencyDropAnimation().empty()) {
        return last.AnimationsBaseLevelUid.empty() ? last.LastPlayedMarkerUid : last.AnimationsBaseLevelUid;
    }
    const std::string next = LevelSelectionHelper::GetHighestAvailableToPlayLevel(city);
    // A stage above 0 means that the level found is already passed, so the camera stays on the
    // marker last played. At stage 0 it goes to the new level.
    return city.GetLevelStage(next) > 0 ? last.LastPlayedMarkerUid : next;
}

void HighlightLevelThatWasWon(Flow& flow, LocationController& map) {
    const auto profile = flow.Context.Resolve<PlayerProfileLocal>();
    // This is a copy, so the flag set below counts only once the record is stored back in the
    // profile.
    LastLevelPlayedData last = profile->GetLastLevelPlayedData();
    map.HighlightBriefly(last.LevelForFireworkAnimation());
    last.FireworkAnimationPlayed = true;
    profile->SetLastLevelPlayedData(last);
}

// Only to a level that this win has opened, and that is on the map already.
base::Async<> MoveToLevelFlowAction(Flow& flow, LocationController* map) {
    const auto city = flow.Context.Resolve<IPlayerManager>()->CurrentLocation();
    const std::string& won = flow.LastLevel.AnimationsBaseLevelUid;
    // Only a won level at exactly stage 1 moves the camera; at stage 2 it stays. It also stays
    // while markers wait, because UnlockNextDestination makes that trip itself.
    if (city->GetLevelStage(won) != 1 || map->Markers().IsWaitingForNextDestinationFlow()) co_return;
    const std::string next = flow.Context.Resolve<ILevelsOrderingManager>()->GetNextLevelUid(won, true);
    // If the order names one level but the highest playable one is another, the camera does not
    // move.
    if (next.empty() || next != LevelSelectionHelper::GetHighestAvailableToPlayLevel(*city)) co_return;
    const auto move = map->MoveToLevel(
        {.LevelUid = next, .ShouldLockByHighestAvailalbeToPlayLevel = true, .FocusingSpeedMultiplier = 0.3f});
    co_await move;
}

// --- Steps ---

base::Async<FlowNext> IntroduceLocation(Flow& flow) {
    if (!ScreenOf(flow).MapView().Map().Markers().IsWaitingForLocationIntroduce()) co_return FlowNext::GoOn;
    const std::string city = flow.Context.Resolve<IPlayerManager>()->CurrentLocationUid();
    const auto dialog = DialogUtility::Show(flow.Context, DialogModalSetupParams("intro_city_dialog_" + city));
    co_await dialog;
    // Stopping is the usual end: with nothing locking this item, the later steps do not run after
    // the dialog. While it is locked, the level flow is started and the steps go on.
    if (!flow.Context.Resolve<ILockManager>()->IsLocked("intro_location_flow_break", LockItemType::Other)) {
        co_return FlowNext::Stop;
    }
    flow.Context.Resolve<FlowController>()->StartLevelFlow();
    co_return FlowNext::GoOn;
}
FLOW_ACTION(IntroduceLocation, ScreenType::PopupCityScreen, FlowOrder::Location);

CurrenciesRewardViewModel RewardLookOf(IContext& context, const Wonder& wonder) {
    // For an entity "Tower" the sights "Tower" and then "GameEvent_Tower" are tried. If both are
    // missing, the window has a title but no subtitle.
    auto sight = CitySight::Find(context, wonder.POIEntityUid);
    if (!sight) sight = CitySight::Find(context, "GameEvent_" + wonder.POIEntityUid);
    CurrenciesRewardViewModel look{.TitleText = "WONDER_REWARD_TITLE"};
    if (!sight) return look;
    const bool isFirstCity = wonder.LocationUid == LocationConstants::DefaultLocation;
    look.SubtitleText = isFirstCity ? "AIRPORT_REWARD_COMPLETION_SUBTITLE" : "WONDER_REWARD_SUBTITLE";
    look.SubtitleTextLocParams = {sight->Name};
    return look;
}

// The camera goes to the wonder, its stars fly to it, and the veil falls. Empty if it could not be restored.
base::Async<Granted> UnveilWonder(Flow& flow, Wonder wonder) {
    MapScreenViewPresenter& view = ScreenOf(flow).MapView();
    // Held to the end of the coroutine, so every return below gives the screen back.
    const base::Hold show = view.TakeScreen();
    VantorFunnelEvent::WonderRevealSetup(wonder.LevelUid);
    const auto move = ScreenOf(flow).MoveToLevel({.LevelUid = wonder.LevelUid, .IsFocusingOnWonder = true});
    co_await move;
    // Started ahead of the stars with the time until the first one lands, because the next line
    // waits for their whole flight.
    view.Buildings().PlayImpact(view.Wonders().SecondsToFirstStar());
    co_await view.Wonders().PlayStarsAnimation(wonder);

    const auto wonders = flow.Context.Resolve<WondersManager>();
    // The awaits above take time, so the wonder may stand by now. An empty result then keeps the
    // caller from opening a reward window.
    if (wonders->IsWonderRestored(wonder.Uid)) co_return Granted();
    Granted prize = wonders->TryToRestoreWonder(wonder.Uid);
    if (!prize) co_return prize;
    // Hidden only after the restoring has succeeded, so a failure leaves the markers alone.
    const base::Hold noMarkers = view.HideMarkers();
    flow.Context.Resolve<MessageDispatcher>()->TriggerEvent(MonumentFadeEvent{});
    AudioProxy::PlaySound("WonderRestored");
    view.ShowWonderFirework();
    // A wonder without a view skips just this animation; it is restored already, so its end must
    // still be reported below.
    if (auto* ribbon = view.Wonders().GetWonderView(wonder.Uid)) co_await ribbon->PlayRestoration();
    wonders->OnWonderRestorationFinished(wonder);
    view.Map().Markers().RefreshPOIMarkers();
    co_return prize;
}

base::Async<FlowNext> RestoreWonder(Flow& flow) {
    const std::string city = flow.Context.Resolve<IPlayerManager>()->CurrentLocationUid();
    // OnShow has made the same call before loading the map. Here its result counts: the one wonder
    // left to be shown.
    const auto wonder = flow.Context.Resolve<WondersManager>()->RestoreAllButLast(city);
    if (!wonder) co_return FlowNext::GoOn;
    flow.SkipAutoPopups = true;
    co_await CurtainOpen(flow);
    const Granted prize = co_await UnveilWonder(flow, *wonder);
    // A failed restoring and a prize that earned nothing both end without a window.
    if (!prize || prize.transaction.Balance.EarnedDictionary.empty()) co_return FlowNext::GoOn;

    // UnveilWonder gave up its hold on returning, so the map needs another to stand still behind
    // the window.
    const base::Hold stands = ScreenOf(flow).MapView().LockScroll();
    VantorFunnelEvent::WonderRevealReward(wonder->LevelUid);
    const auto window = flow.Context.Resolve<IRewardPresenter>()->Show(prize, RewardLookOf(flow.Context, *wonder));
    co_await window;
    VantorFunnelEvent::WonderRevealRewardTap(wonder->LevelUid);
    MapScreenViewPresenter& view = ScreenOf(flow).MapView();
    // While markers wait, the glow belongs to UnlockNextDestination, which starts it after the
    // camera has reached the next wonder.
    if (!view.Map().Markers().IsWaitingForNextDestinationFlow()) view.Buildings().FadeInWonderGlow();
    co_return FlowNext::GoOn;
}
FLOW_ACTION(RestoreWonder, ScreenType::PopupCityScreen, FlowOrder::Location + 30);

// One that was paid while nobody looked: the game was closed on the win.
base::Async<FlowNext> ShowUnseenWonder(Flow& flow) {
    const std::string city = flow.Context.Resolve<IPlayerManager>()->CurrentLocationUid();
    const auto unseen = flow.Context.Resolve<WondersManager>()->TakeUnseenWonder(city);
    if (!unseen) co_return FlowNext::GoOn;
    // The prize comes along with the wonder, so this step only shows it and never calls
    // TryToRestoreWonder.
    const auto& [wonder, prize] = *unseen;
    flow.SkipAutoPopups = true;
    co_await CurtainOpen(flow);
    MapScreenViewPresenter& view = ScreenOf(flow).MapView();
    const base::Hold show = view.TakeScreen();
    const auto move = ScreenOf(flow).MoveToLevel({.LevelUid = wonder.LevelUid, .IsFocusingOnWonder = true});
    co_await move;
    AudioProxy::PlaySound("WonderRestored");
    view.ShowWonderFirework();
    const auto window = flow.Context.Resolve<IRewardPresenter>()->Show(prize, RewardLookOf(flow.Context, wonder));
    co_await window;
    co_return FlowNext::GoOn;
}
FLOW_ACTION(ShowUnseenWonder, ScreenType::PopupCityScreen, FlowOrder::Location + 40);

// The camera follows the markers as they land, up to the next wonder, which begins to glow.
base::Async<FlowNext> UnlockNextDestination(Flow& flow) {
    MapScreenViewPresenter& view = ScreenOf(flow).MapView();
    if (!view.Map().Markers().IsWaitingForNextDestinationFlow()) co_return FlowNext::GoOn;
    flow.SkipAutoPopups = true;
    base::Hold show = view.TakeScreen();
    co_await CurtainOpen(flow);
    flow.Context.Resolve<IModalsManager>()->PrioritizeNextModalWithTag(ModalsTags::Level);
    view.ShowLevelsFirework();
    co_await view.Map().Markers().RevealLevels();
    co_await ScreenOf(flow).MoveToNextWonder();

    // LoadLocation set the wonders up before these levels were revealed, so they are set up once
    // more.
    view.Wonders().Setup(flow.Context);
    // Let go before the glow, so this show does not hold the map while it fades in.
    show.LetGo();
    flow.Context.Resolve<GenericHudManager>()->ResetTemporaryHud();
    co_await view.Buildings().FadeInWonderGlow();
    co_return FlowNext::GoOn;
}
FLOW_ACTION(UnlockNextDestination, ScreenType::PopupCityScreen, FlowOrder::Location + 60);

}  // namespace

base::Async<> ApplyLevelFocusing(Flow& flow, MapScreenViewPresenter* view) {
    LocationController& map = view->Map();
    const auto city = flow.Context.Resolve<IPlayerManager>()->CurrentLocation();
    flow.Context.Resolve<MessageDispatcher>()->TriggerEvent(CityLevelPlayedEvent{flow.LastLevel});
    map.FocusOnLevel(LevelToFocus(flow, *city));
    map.InitLoadables();
    HighlightLevelThatWasWon(flow, map);

    // Both last until the coroutine ends, the early return included.
    const base::Hold stands = view->LockScroll(), noWonders = view->HideWondersUI();
    // The last level may be of another location, and its coins are not played on this map.
    const bool isFresh = flow.IsBackFromLevel && flow.LastLevel.Location == city->Uid();
    if (isFresh && !flow.LastLevel.LevelUidForCurrencyDropAnimation().empty()) {
        co_await WaitForHudShownFlowAction(flow);
        // Must exist before the flight is triggered, and goes at the closing brace, after the
        // reward's transaction has completed.
        const base::Hold coinsFly = map.HoldCoinsFlight();
        TriggerCurrencyFlightFlowAction(flow);
        co_await MoveToLevelFlowAction(flow, &map);
        co_await WaitForLevelRewardTransactionCompletedFlowAction(flow);
    }
    // A later group waits for its wonder; the first, and one whose landing was cut short, wait only for the curtain.
    if (map.Markers().IsWaitingForNextDestinationFlow()) co_return;
    co_await CurtainOpen(flow);
    // Not awaited, unlike in UnlockNextDestination: the loop below asks the markers each frame
    // whether they are still landing.
    map.Markers().RevealLevels();
    while (map.Markers().IsLanding()) co_await base::NextFrame();
}

}  // namespace Zelk
