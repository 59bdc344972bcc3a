#include "meta/flow/ScreenFlow.h"

#include "base/Clock.h"
#include "core/context/GameHooks.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/flow/FlowMessages.h"
#include "logic/locks/ILockManager.h"
#include "meta/flow/FlowActionsScreenController.h"
#include "player/PlayerProfileLocal.h"
#include "ui/modals/GenericModalsBlocker.h"
#include "ui/modals/IModalsManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// The first question of a session disowns what an earlier one has left. A new player is in a level before any screen
// has asked, and that level's end must count.
static void ForgetEarlierSession(IContext& context) { context.Resolve<PlayerProfileLocal>()->WasDataUsed(); }
GAME_HOOK(PlayerReady, Features, ForgetEarlierSession);

ScreenFlow::ScreenFlow(IContext& context, FlowActionsScreenController& screen)
    : Flow(context, screen.Type()), Controller(screen) {
    const auto profile = context.Resolve<PlayerProfileLocal>();
    IsBackFromLevel = !profile->WasDataUsed();
    LastLevel = profile->GetLastLevelPlayedData();
    context.Resolve<IModalsManager>()->ModalShown.Add(this, [this](ModalsController&) { WindowsShown++; });
}

// However the run ends, the HUD's buttons must act again afterwards.
void ScreenFlow::Start() {
    Run().Then(this, [this](const base::Async<>& run) {
        _phase = Phase::Ended;
        if (!run.Succeeded() && run.Error()) base::LogException(run.Error(), "the flow of " + base::ToText(Screen));
        if (run.Succeeded()) Controller.FlowEndedEvent.Guarded();
    });
}

base::Async<> ScreenFlow::Run() {
    co_await PlayEffects();
    _phase = Phase::Steps;
    Controller.OnFxFlowEnded();
    Context.Resolve<MessageDispatcher>()->TriggerEvent(LevelFXChainCompleted{LastLevel.LastPlayedMarkerUid});
    if (!IsPostFxFlowAvailable()) co_return;
    Controller.ResetAutoPopups(*this);
    const FlowNext end = co_await RunSteps(std::nullopt);
    if (end == FlowNext::Stop) co_return;
    // What the player has tapped while a step was busy behind the scenes.
    const auto tapped = TakeInterruption();
    if (tapped && !Context.Resolve<IModalsManager>()->IsShowingAModal(true)) tapped();
}

base::Async<> ScreenFlow::PlayEffects() {
    const base::Hold noModals =
        Context.Resolve<IGenericModalsBlocker>()->Block(BlockingReason::LevelFX, LongestLevelFX);
    co_await Controller.PlayLevelEffects(*this);
}

bool ScreenFlow::IsPostFxFlowAvailable() const {
    if (!HasAny(ScreenType::Map, Screen)) {
        BDebug::LogError(LogCat::General, "Expecting SideMapScreen, PopupCityScreen or EpisodeScreen, but got {}",
                         base::ToText(Screen));
        return false;
    }
    if (Controller.IsLocationLocked() || Context.Resolve<FlowController>()->IsBlockedByTutorial()) return false;
    if (!Controller.IsPostFxFlowAvailable()) return false;
    if (const auto modals = Context.Resolve<IModalsManager>(); modals->IsShowingAModal(true)) {
        BDebug::LogError(LogCat::General,
                         "Flow in Screen: {} is interrupted with other modals, they will be force hidden: {}",
                         base::ToText(Screen), modals->LogQueue());
        modals->HideAllModals();
    }
    return true;
}

base::Async<FlowNext> ScreenFlow::RunSteps(std::optional<int> onlyOrder) {
    const base::Ref flow(this);  // a step that changes the screen ends it on the spot
    const auto screens = Context.Resolve<IScreensManager>();
    for (const auto& step : base::Registry<FlowAction>::All()) {
        if (!HasAny(step.entry.screens, Screen) || step.order != onlyOrder.value_or(step.order)) continue;
        const bool isLeaving = screens->TargetScreen() != Screen;  // windows would open there
        if (isLeaving) co_return FlowNext::Stop;
        const FlowNext next = co_await step.entry.run(*this);
        if (next == FlowNext::Stop || !flow) co_return FlowNext::Stop;
    }
    co_return FlowNext::GoOn;
}

void ScreenFlow::Interrupt(std::function<void()> action) {
    const bool hasWindow = Context.Resolve<IModalsManager>()->CurrentActiveModal();
    if (_phase == Phase::Steps && hasWindow) return;      // it has the player's attention
    if (action) _interruptionAction = std::move(action);  // a tap beside the buttons only hurries the prizes
    if (_phase == Phase::Effects) Context.Resolve<MessageDispatcher>()->TriggerEvent(LevelRewardInterruptionEvent{});
}

// The time counts from when the curtain is open.
base::Async<> ScreenFlow::AwaitInterruption(float seconds) {
    _phase = Phase::AwaitingInterruption;
    const auto screens = Context.Resolve<IScreensManager>();
    while (screens->IsTransitionInProgress()) co_await base::NextFrame();
    const double end = base::Clock::Time() + seconds;
    while (!_interruptionAction && base::Clock::Time() < end) co_await base::NextFrame();
    _phase = Phase::Steps;
}

void ScreenFlow::ExecuteDeeplink() {
    if (!IsInProgress() && _deeplink.IsDone()) _deeplink = RunSteps(FlowOrder::Deeplink);
}

}  // namespace Zelk
