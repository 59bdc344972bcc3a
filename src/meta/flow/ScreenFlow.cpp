#include "meta/flow/ScreenFlow.h"

#include "core/context/GameHooks.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/flow/FlowMessages.h"
#include "logic/locks/ILockManager.h"
#include "meta/flow/FlowActionsScreenController.h"
#include "player/PlayerProfileLocal.h"
#include "ui/modals/GenericModalsBlocker.h"
#include "ui/modals/ModalSequences.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// Nobody comes back from a level that an earlier session has played.
static void ForgetEarlierSession(IContext& context) { context.Resolve<PlayerProfileLocal>()->MarkDataUsed(); }
GAME_HOOK(PlayerReady, Features, ForgetEarlierSession);

ScreenFlow::ScreenFlow(IContext& context, FlowActionsScreenController& screen)
    : Flow(context, screen.Type()), Controller(screen) {
    LastLevel = context.Resolve<PlayerProfileLocal>()->GetLastLevelPlayedData();
    IsBackFromLevel = !LastLevel.WasUsed;
    const auto flow = context.Resolve<FlowController>();
    if (IsBackFromLevel && LastLevel.LevelOutcome != LevelOutcome::ExitWithoutPlaying) flow->WindowsInARow = 0;
    // Whoever goes from home to another map wants to see that one: what can wait does not open over it.
    const ScreenType former = context.Resolve<IScreensManager>()->LeftScreen();
    const bool hasChosenMap =
        !IsBackFromLevel && Screen != ScreenType::EpisodeScreen && former != Screen && HasAny(ScreenType::Map, former);
    if (hasChosenMap && flow->WindowsInARow == 0) {
        flow->WindowsInARow = 1;
        _countsMap = flow;
    }
    context.Resolve<IModalsManager>()->ModalShown.Add(this, [this, flow](ModalsController&) {
        if (IsInProgress()) flow->WindowsInARow++;
    });
}

ScreenFlow::~ScreenFlow() {
    if (_countsMap) _countsMap->WindowsInARow = std::max(_countsMap->WindowsInARow - 1, 0);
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
    co_await RunSteps(std::nullopt);
    const auto tapped = std::exchange(Tapped, nullptr);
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
    return Controller.IsPostFxFlowAvailable();
}

base::Async<FlowNext> ScreenFlow::RunSteps(std::optional<int> onlyOrder) {
    const base::Ref flow(this);  // a step that changes the screen ends it on the spot
    const auto screens = Context.Resolve<IScreensManager>();
    const auto speech = Context.Resolve<FlowController>();
    const auto modals = Context.Resolve<IModalsManager>();
    const auto sequences = Context.Resolve<IModalSequences>();
    for (const auto& step : base::Registry<FlowAction>::All()) {
        if (!HasAny(step.entry.screens, Screen) || step.order != onlyOrder.value_or(step.order)) continue;
        // What the last step has led to, or what has come meanwhile, such as a purchase that has arrived late.
        if (modals->IsShowingAModal(true)) co_await sequences->AtRest();
        while (speech->IsSomebodySpeaking() && !Tapped) co_await base::NextFrame();
        const bool isLeaving = screens->TargetScreen() != Screen;  // windows would open there
        if (isLeaving || (Tapped && step.order >= FlowOrder::Tapped)) co_return FlowNext::Stop;
        const FlowNext next = co_await Take(step.entry, step.order >= FlowOrder::Tapped);
        if (!flow) co_return FlowNext::Stop;
        if (next == FlowNext::GoOn) continue;
        if (step.order < FlowOrder::Tapped) Tapped = nullptr;  // the step has put something before the player
        co_return FlowNext::Stop;
    }
    co_return FlowNext::GoOn;
}

// What only waits, as for a server, gives way to a tap.
base::Async<FlowNext> ScreenFlow::Take(const FlowAction& step, bool givesWay) {
    auto running = step.run(*this);
    base::Async<> rest;
    for (bool isCalledAway = false; !running.IsDone(); co_await base::NextFrame()) {
        if (!givesWay || !Tapped) continue;
        if (!std::exchange(isCalledAway, true)) rest = Context.Resolve<IModalSequences>()->AtRest();
        if (!rest.IsDone()) continue;
        running.Stop();
        co_return FlowNext::Stop;
    }
    co_return co_await running;
}

void ScreenFlow::Interrupt(std::function<void()> action) {
    if (action) Tapped = std::move(action);  // a tap beside the buttons only hurries the prizes
    if (_phase == Phase::Effects) Context.Resolve<MessageDispatcher>()->TriggerEvent(LevelRewardInterruptionEvent{});
}

void ScreenFlow::ExecuteDeeplink() {
    if (!IsInProgress() && _deeplink.IsDone()) _deeplink = RunSteps(FlowOrder::Deeplink);
}

}  // namespace Zelk
