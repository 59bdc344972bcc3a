#include "core/messages/MessageDispatcher.h"
#include "hud/flow/FlowMessages.h"
#include "hud/popups/AutoPopupManager.h"
#include "logic/actions/SimpleAction.h"
#include "logic/locks/ILockManager.h"
#include "meta/flow/FlowActionsScreenController.h"
#include "meta/flow/ScreenFlow.h"
#include "player/IPlayerManager.h"
#include "player/Location.h"
#include "ui/screens/IScreensManager.h"

// The steps that every map screen has. Tutorials and links register theirs before these.
namespace Zelk {

namespace {

FlowNext RunInstead(const std::function<void()>& action) {
    if (!action) return FlowNext::GoOn;
    action();
    return FlowNext::Stop;
}

base::Async<FlowNext> InvokeParamsCallback(Flow& flow) {
    const auto params = ScreenFlow::Of(flow).Params;
    co_return RunInstead(params ? params->Callback : nullptr);
}
FLOW_ACTION(InvokeParamsCallback, ScreenType::Map, FlowOrder::ParamsCallback);

base::Async<FlowNext> InvokeInterruptionCallback(Flow& flow) {
    co_return RunInstead(ScreenFlow::Of(flow).TakeInterruption());
}
FLOW_ACTION(InvokeInterruptionCallback, ScreenType::Map, FlowOrder::Interruption);

base::Async<FlowNext> ShowAutoPopups(Flow& flow) {
    const auto screens = flow.Context.Resolve<IScreensManager>();
    while (screens->IsTransitionInProgress()) co_await base::NextFrame();
    if (flow.SkipAutoPopups) co_return FlowNext::GoOn;
    co_return co_await flow.Context.Resolve<AutoPopupManager>()->ShowForCurrentScreen(flow.WindowsShown);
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

base::Async<FlowNext> PostFxInterruptionAwaiter(Flow& flow) {
    ScreenFlow& run = ScreenFlow::Of(flow);
    co_await run.AwaitInterruption(run.Controller.CTADelay());
    co_return RunInstead(run.TakeInterruption());
}
FLOW_ACTION(PostFxInterruptionAwaiter, ScreenType::Map, FlowOrder::InterruptionAwaiter);

// Only in the first levels is the next one offered unasked.
base::Async<FlowNext> ContinueLevelFlow(Flow& flow) {
    if (!flow.SkipLevelFlow && flow.Context.Resolve<ILockManager>()->IsLocked("level_flow", LockItemType::Other)) {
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
