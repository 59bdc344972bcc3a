#include "base/Clock.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/flow/FlowMessages.h"
#include "hud/popups/AutoPopupManager.h"
#include "logic/actions/SimpleAction.h"
#include "logic/locks/ILockManager.h"
#include "meta/flow/FlowActionsScreenController.h"
#include "meta/flow/ScreenFlow.h"
#include "player/IEpisodes.h"
#include "player/IPlayerManager.h"
#include "player/Location.h"
#include "ui/screens/IScreensManager.h"

// The steps that every map screen has. Tutorials and links register theirs before these.
namespace Zelk {

namespace {

base::Async<FlowNext> InvokeParamsCallback(Flow& flow) {
    const auto params = ScreenFlow::Of(flow).Params;
    if (!params || !params->Callback) co_return FlowNext::GoOn;
    params->Callback();
    co_return FlowNext::Stop;
}
FLOW_ACTION(InvokeParamsCallback, ScreenType::Map, FlowOrder::ParamsCallback);

base::Async<FlowNext> ShowAutoPopups(Flow& flow) {
    const auto screens = flow.Context.Resolve<IScreensManager>();
    while (screens->IsTransitionInProgress()) co_await base::NextFrame();
    if (flow.SkipAutoPopups) co_return FlowNext::GoOn;
    // The pop-ups may still wait for a server when the flow is over.
    const base::Ref run(&ScreenFlow::Of(flow));
    const auto isCalledAway = [run] { return !run || run->Tapped || !run->IsInProgress(); };
    const auto popups = flow.Context.Resolve<AutoPopupManager>()->ShowForCurrentScreen(isCalledAway);
    co_return co_await popups;
}
FLOW_ACTION(ShowAutoPopups, ScreenType::Map, FlowOrder::AutoPopups);

// Who has left a level is not offered another.
base::Async<FlowNext> HandleLevelExit(Flow& flow) {
    const LevelOutcome outcome = flow.LastLevel.LevelOutcome;
    const bool hasLeft = outcome == LevelOutcome::Exit || outcome == LevelOutcome::ExitWithoutPlaying;
    if (!flow.IsBackFromLevel || !hasLeft) co_return FlowNext::GoOn;
    co_await ShowAutoPopups(flow);
    co_return FlowNext::Stop;
}
FLOW_ACTION(HandleLevelExit, ScreenType::Map, FlowOrder::LevelExit);

base::Async<FlowNext> HandleLevelLose(Flow& flow) {
    if (!flow.IsBackFromLevel || flow.LastLevel.Win() || flow.LastLevel.LevelUid.empty()) co_return FlowNext::GoOn;
    // It may have been a level of an event's map.
    const auto location = flow.Context.Resolve<IPlayerManager>()->CurrentLocation();
    if (!location->GetLevelState(flow.LastLevel.LevelUid)) co_return FlowNext::GoOn;
    ScreenFlow::Of(flow).Controller.TryToOpenStartLevelModal(flow.LastLevel.LevelUid);
    co_return FlowNext::Stop;
}
FLOW_ACTION(HandleLevelLose, ScreenType::Map, FlowOrder::LevelLose);

// Leaves the player a moment to tap something himself, from when the curtain is open.
base::Async<FlowNext> WaitForTap(Flow& flow) {
    const auto screens = flow.Context.Resolve<IScreensManager>();
    while (screens->IsTransitionInProgress()) co_await base::NextFrame();
    const double end = base::Clock::Time() + ScreenFlow::Of(flow).Controller.CTADelay();
    while (!flow.Tapped && base::Clock::Time() < end) co_await base::NextFrame();
    co_return FlowNext::GoOn;
}
FLOW_ACTION(WaitForTap, ScreenType::Map, FlowOrder::MomentOfRest);

// Only in the first levels is the next one offered unasked, and not to a player who can spend his stars.
bool CanBuild(const IContext& context) {
    const auto scenes = context.Find<IEpisodicScenesManager>();
    return scenes &&
           !context.Resolve<IEpisodeTaskManager>()->GetAvailableTasksToFinishOf(scenes->CurrentScene()).empty();
}

base::Async<FlowNext> ContinueLevelFlow(Flow& flow) {
    if (!flow.SkipLevelFlow && !CanBuild(flow.Context) &&
        flow.Context.Resolve<ILockManager>()->IsLocked("level_flow", LockItemType::Other)) {
        ScreenFlow& run = ScreenFlow::Of(flow);
        if (run.Params) flow.Context.Resolve<FlowController>()->CurrentFlow = run.Params->FlowType;
        run.Controller.ApplyFlowBasedOnFlowController();
    }
    co_return FlowNext::GoOn;
}
FLOW_ACTION(ContinueLevelFlow, ScreenType::Map, FlowOrder::ContinueLevelFlow);

base::Async<> ContinueLevelFlowAction(IContext& context, ActionParams) {
    context.Resolve<MessageDispatcher>()->TriggerEvent(LevelFlowRequestedEvent{});
    co_return;
}
NAMED_ACTION("continue_level_flow", ContinueLevelFlowAction);

}  // namespace

}  // namespace Zelk
