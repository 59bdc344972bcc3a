/*
 * Turns requests to play, build or replay into windows and screens, for whichever screen derives
 * from it. Each showing has one ScreenFlow, which OnShow starts and OnHide ends. A request for a
 * level goes through FlowController to choose the level, then through TellPrizes, which lets
 * pending popups go first, and then through the checks of OpenStartLevelModal. As these steps take
 * time, the state of the screen is asked again after each wait. _prizes holds the one request that
 * is under way, and later ones are dropped until it is done.
 */
#include "meta/flow/FlowActionsScreenController.h"

#include "config/tables/Match3.h"
#include "core/device/GameFacts.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/bottom/MapScreenCombinedFlowButtonsController.h"
#include "hud/downloads/AwaitDownload.h"
#include "hud/flow/FlowMessages.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/modals/HudModals.h"
#include "hud/popups/AutoPopupManager.h"
#include "level/LevelHelper.h"
#include "level/modals/StartLevelController.h"
#include "logic/locks/ILockManager.h"
#include "meta/episodes/EpisodicScenesManager.h"
#include "meta/flow/ScreenFlow.h"
#include "player/ILivesManager.h"
#include "player/ILocationManager.h"
#include "player/LevelSelectionHelper.h"
#include "player/PlayerProfileLocal.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"
#include "ui/screens/ScreenStay.h"

namespace Zelk {

FlowActionsScreenController::FlowActionsScreenController() = default;
FlowActionsScreenController::~FlowActionsScreenController() = default;

// A screen that is reloaded is shown again without having been hidden.
void FlowActionsScreenController::OnShow() {
    ScreensController::OnShow();
    _messages = Context->Resolve<MessageDispatcher>();
    // On a reload the listeners of the last showing are still there, and adding them again would
    // answer each request twice.
    _messages->Unsubscribe(this);
    ListenForRequests();
    _flow = std::make_shared<ScreenFlow>(*Context, *this);
    // The parameters serve one showing only; the exchange empties them, and a later flow starts
    // without. They must be set before Start.
    _flow->Params = std::exchange(_flowParams, std::nullopt);
    _flow->Start();
}

// The flow ends first, while the context can still be resolved from. _messages is null if the
// screen was never shown.
void FlowActionsScreenController::OnHide() {
    EndFlow();
    if (_messages) _messages->Unsubscribe(this);
    ScreensController::OnHide();
}

void FlowActionsScreenController::DisposeContext() {
    // The flow was built on this context, so it is let go before the context is. Unlike EndFlow,
    // this does not mark the level's data as used.
    _flow.reset();
    ScreensController::DisposeContext();
}

// The last level has been dealt with, or the start window would open again at every later showing.
void FlowActionsScreenController::EndFlow() {
    // The exchange makes a second call harmless: the data is marked once for each flow, and not at
    // all without one.
    if (std::exchange(_flow, nullptr)) Context->Resolve<PlayerProfileLocal>()->MarkDataUsed();
}

Flow* FlowActionsScreenController::CurrentFlow() const { return _flow.get(); }
bool FlowActionsScreenController::IsFlowInProgress() const { return _flow && _flow->IsInProgress(); }

// Breaks off what runs on the screen in favour of the action. A running flow takes the action
// over; without one it is called at once. With an empty action only the flow is interrupted, while
// stays and prizes go on.
void FlowActionsScreenController::InterruptLevelRewarding(std::function<void()> action) {
    const auto modals = Context->Resolve<IModalsManager>();
    if (action && !modals->IsShowingAModal()) ScreenStay::DisturbAll();
    // Stopped before the action runs, or the level asked for earlier could still open on top of
    // it.
    if (action && !modals->IsShowingAModal(true)) _prizes.Stop();  // with the level that he has asked for before
    if (IsFlowInProgress()) {
        _flow->Interrupt(std::move(action));
    } else if (action) {
        action();
    }
}

void FlowActionsScreenController::TryToExecuteDeeplink() {
    // There is no flow while the screen is hidden. The deeplink is not consumed here when one of
    // these conditions holds it back, so the call can be repeated later.
    if (!_flow || Context->Resolve<FlowController>()->IsBlockedByTutorial()) return;
    if (!Context->Resolve<IModalsManager>()->IsShowingAModal(true)) _flow->ExecuteDeeplink();
}

// A game that was left open overnight has news as well. Whoever left it in the middle of something goes on with that.
void FlowActionsScreenController::OnNextVisit(const NextVisitEvent&) {
    // A missing flow counts as busy too: the screen is not being shown, and the next OnShow starts
    // one anyway.
    const bool isBusy = !_flow || IsFlowInProgress() || ScreensManager->IsTransitionInProgress() ||
                        Context->Resolve<IModalsManager>()->IsShowingAModal(true) ||
                        !Context->Resolve<GenericHudManager>()->IsHudVisible();
    if (isBusy) return;
    // Ends the old flow properly, so that the last level is marked as dealt with before the new
    // flow starts.
    EndFlow();
    Context->Resolve<FlowController>()->WindowsInARow = 0;
    _flow = std::make_shared<ScreenFlow>(*Context, *this);
    _flow->Start();
}

// --- What is asked of it ---

void FlowActionsScreenController::ListenForRequests() {
    // Level and event requests set the kind of flow first, because ApplyFlowBasedOnFlowController
    // reads it. A request to continue keeps the kind that is set, and a manual one sets it without
    // opening anything.
    const auto flow = Context->Resolve<FlowController>();
    _messages->AddListener<LevelFlowRequestedEvent>(this, [this, flow](const LevelFlowRequestedEvent&) {
        flow->StartLevelFlow();
        ApplyFlowBasedOnFlowController();
    });
    _messages->AddListener<EventFlowRequestedEvent>(this, [this, flow](const EventFlowRequestedEvent&) {
        flow->StartEventFlow();
        ApplyFlowBasedOnFlowController();
    });
    _messages->AddListener<FlowContinueRequestedEvent>(
        this, [this](const FlowContinueRequestedEvent&) { ApplyFlowBasedOnFlowController(); });
    _messages->AddListener(this, &FlowActionsScreenController::OnNextVisit);
    _messages->AddListener(this, &FlowActionsScreenController::OnReplayRequested);
    _messages->AddListener(this, &FlowActionsScreenController::OnBuildRequested);
    _messages->AddListener<ManualFlowRequestedEvent>(
        this, [flow](const ManualFlowRequestedEvent&) { flow->StartManualFlow(); });
}

// The request is taken by value, since the event it came from may be gone when the wait for the
// location ends.
static base::Async<> ReplayScene(base::Object& screen, IContext* context, ViewEpisodicSceneEvent request) {
    const auto arrival = AwaitLocation(screen, context, request.SceneUid);
    const bool isThere = co_await arrival;
    // The caller checked for a transition too, but another screen may have been asked for during
    // the wait.
    if (!isThere || context->Resolve<IScreensManager>()->IsTransitionInProgress()) co_return;
    const EpisodicSceneOpenData from{request.IsFromZereruvorev, request.FromScreen};
    // Prepared before the screen is shown, so that the replay is known when the episode screen
    // opens.
    context->Resolve<EpisodicScenesManager>()->PrepareReplay(request.SceneUid, from);
    context->Resolve<IScreensBuilder>()->ShowScreen(ScreenType::EpisodeScreen);
}

void FlowActionsScreenController::OnReplayRequested(const ViewEpisodicSceneEvent& request) {
    if (!ScreensManager->IsTransitionInProgress()) ReplayScene(*this, Context.get(), request);
}

// The default for screens other than home: it goes to the episode screen. EpisodeScreenController
// overrides it, as it is there already. The open data has to be set before ShowScreen.
void FlowActionsScreenController::OnBuildRequested(const BuildEpisodicSceneEvent& request) {
    if (ScreensManager->IsTransitionInProgress()) return;
    Context->Resolve<EpisodicScenesManager>()->OpenData = {request.IsFromZereruvorev, request.FromScreen};
    ScreensBuilder->ShowScreen(ScreenType::EpisodeScreen);
}

// --- Offering levels ---

bool FlowActionsScreenController::IsLocationLocked() const {
    const std::string location = Context->Resolve<IPlayerManager>()->CurrentLocationUid();
    return Context->Resolve<ILockManager>()->IsLocked(location, LockItemType::Location);
}

// Finds the next level for the current kind of flow and tries to open it. Without one, a level or
// event flow may still take a detour, or go on after the last level if the player is at home and
// the location is completed. A manual flow looks for no level and ends at the warning.
void FlowActionsScreenController::ApplyFlowBasedOnFlowController() {
    if (IsLocationLocked()) return;
    const FlowType flow = Context->Resolve<FlowController>()->CurrentFlow;
    const auto location = Context->Resolve<IPlayerManager>()->CurrentLocation();
    std::shared_ptr<PBGame::LevelState> next;
    if (flow == FlowType::Level) next = LevelSelectionHelper::GetNextLevelInLevelFlow(*location);
    if (flow == FlowType::Event) next = LevelSelectionHelper::GetNextLevelInEventFlow(*location);
    if (next) return TryToOpenStartLevelModal(next->SourceUid.Or(""));
    if (flow != FlowType::Manual && CanOpenLevelsHere()) {  // after the last level
        // The empty id tells the detours that no level is left.
        if (TakesDetour("")) return;
        const bool isAtHome = ScreensManager->TargetScreen() == ScreenType::EpisodeScreen;
        if (isAtHome && location->IsCompleted()) return GoOnAfterLastLevel(*Context);
    }
    // An event flow that runs out of levels in a completed location is expected, so it is not
    // logged.
    if (flow != FlowType::Event || !location->IsCompleted()) base::LogWarning("Null level in {}", base::ToText(flow));
}

// Side maps have a start window of their own.
bool FlowActionsScreenController::CanOpenLevelsHere() const {
    const ScreenType screen = ScreensManager->TargetScreen();
    return HasAny(ScreenType::EpisodeScreen | ScreenType::PopupCityScreen, screen);
}

// Asks the registered detours in turn and stops at the first that takes over, so at most one of
// them acts for a request.
bool FlowActionsScreenController::TakesDetour(const std::string& levelUid) const {
    return std::ranges::any_of(base::Registry<LevelStartDetour>::All(),
                               [&](const auto& detour) { return detour.entry.take(*Context, levelUid); });
}

// Tells whether the level may be played at its present stage. A level that the location has no
// state for is refused, even for a developer.
bool FlowActionsScreenController::PassesStageGate(const std::string& levelUid, Location& location,
                                                  bool isDailyEvent) const {
    const auto state = location.GetLevelState(levelUid);
    if (!state) {
        BDebug::LogError(LogCat::Match3, "Level state for level '{}' not found in current location {}.", levelUid,
                         location.Uid());
        return false;
    }
    const bool isOpenAnyway = location.ReplayMode() || isDailyEvent;
    // A developer may play any level again, as if for the first time.
    if (Context->Resolve<GameFacts>()->flags.ZelkDebug) {
        // Replays and daily events play at their own stage, so the override is cleared for them;
        // it would otherwise stay set from an earlier level.
        LevelHelper::PlayOnlyStageOverride = isOpenAnyway ? std::nullopt : std::optional(Stage::Good);
        return true;
    }
    if (isOpenAnyway) return true;
    const auto stage = Stage(state->Stage);
    // Good passes by itself, Better needs silver mastery and Best needs gold. So a level at Better
    // is refused until silver is unlocked, and any other stage is refused outright.
    return stage == Stage::Good || (stage == Stage::Better && location.SilverMasteryUnlocked()) ||
           (stage == Stage::Best && location.GoldMasteryUnlocked());
}

void FlowActionsScreenController::TryToOpenStartLevelModal(const std::string& levelUid, bool isDailyEvent,
                                                           const std::string& tag) {
    if (levelUid.empty()) return base::LogError("Trying to open empty level");
    if (!CanOpenLevelsHere()) return;
    // Captured by value, because the opening may come many frames later, when the caller's strings
    // are gone.
    OpenAfterPrizes([=, this] { OpenStartLevelModal(levelUid, isDailyEvent, tag); });
}

// A second request, as of a second finger, would open the window again after the level has begun.
static bool IsStartOpen(const IContext& context) {
    const auto modals = context.Resolve<IModalsManager>();
    return modals->IsShowingModal(ModalsType::LevelStart, true) || modals->IsShowingModal(ModalsType::RoundStart, true);
}

void FlowActionsScreenController::OpenAfterPrizes(std::function<void()> openLevel) {
    // While one request still waits for its popups, the next is dropped rather than queued, so the
    // first level asked for is the one that opens.
    if (!IsStartOpen(*Context) && _prizes.IsDone()) _prizes = TellPrizes(std::move(openLevel));
}

// Waits for the transition, shows the popups that are due, and then opens the level. If the player
// has left for another screen by then, the level is not opened. A tutorial that blocks skips the
// popups but not the level.
base::Async<> FlowActionsScreenController::TellPrizes(std::function<void()> openLevel) {
    const auto isHere = [this] { return ScreensManager->TargetScreen() == Type(); };
    // Held until the coroutine ends, including when it is stopped midway.
    const base::Hold awaited = Context->Resolve<FlowController>()->AwaitLevel();
    while (ScreensManager->IsTransitionInProgress()) co_await base::NextFrame();
    if (isHere() && !Context->Resolve<FlowController>()->IsBlockedByTutorial()) {
        // Lives as long as this block. If _prizes is stopped, it goes with the coroutine, the
        // reference turns null, and the popups learn that they are no longer wanted.
        base::Object wish;
        const auto isCalledAway = [held = base::Ref(&wish)] { return !held; };
        const auto prizes = Context->Resolve<AutoPopupManager>()->ShowForCurrentScreen(isCalledAway, true);
        co_await prizes;
    }
    // Asked anew, since a popup may have led to another screen or opened a start window itself.
    if (isHere() && !IsStartOpen(*Context)) openLevel();
}

// The order matters: a detour comes before the lives, so it can be taken without any left, and the
// lives come before the stage, so a player without lives gets that window first.
void FlowActionsScreenController::OpenStartLevelModal(const std::string& levelUid, bool isDailyEvent,
                                                      const std::string& tag) {
    if (TakesDetour(levelUid)) return;
    if (!Context->Resolve<ILivesManager>()->CanPlayLevel()) {
        // A window about lives that is already there is not opened twice.
        if (Context->Resolve<IModalsManager>()->IsShowingModal(ModalsType::MapNoMoreLives, true)) return;
        return void(ShowNoMoreLives(*Context, {.sourceLevelUid = levelUid, .tag = tag}));
    }
    if (!PassesStageGate(levelUid, *Context->Resolve<IPlayerManager>()->CurrentLocation(), isDailyEvent)) return;
    // A level can have a state in the location and yet no config; the start window is not opened
    // for it.
    if (const auto levels = Context->Resolve<IConfig>()->Get<ProgressionLevelConfig>(); !levels.Get(levelUid)) {
        return BDebug::LogError(LogCat::Match3, "Level config for level '{}' not found. Configs count = {}", levelUid,
                                levels.size());
    }
    ModalsBuilder->Open<StartLevelController>([levelUid](auto& start) { start.SetupAsStartLevel(levelUid); },
                                              {.mode = ShowMode::Delayed, .tag = tag, .type = ModalsType::LevelStart});
}

}  // namespace Zelk
