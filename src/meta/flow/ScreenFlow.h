#pragma once

#include "hud/flow/FlowAction.h"
#include "hud/flow/FlowController.h"

namespace Zelk {

class FlowActionsScreenController;

// One run of a screen's flow: first the effects of the last level, then the registered steps until one says Stop.
class ScreenFlow : public Flow {
public:
    ScreenFlow(IContext& context, FlowActionsScreenController& screen);
    ~ScreenFlow() override;

    void Start();
    bool IsInProgress() const { return _phase != Phase::Ended; }
    void Interrupt(std::function<void()> action);
    // Outside of the run: the steps that follow links, and no others.
    void ExecuteDeeplink();

    // --- For the steps ---
    static ScreenFlow& Of(Flow& flow) { return static_cast<ScreenFlow&>(flow); }
    FlowActionsScreenController& Controller;
    std::optional<FlowActionsScreenControllerFlowParam> Params;

private:
    enum class Phase { Effects, Steps, Ended };
    base::Async<> Run();
    base::Async<> PlayEffects();
    base::Async<FlowNext> RunSteps(std::optional<int> onlyOrder);
    base::Async<FlowNext> Take(const FlowAction& step, bool givesWay);
    bool IsPostFxFlowAvailable() const;

    Phase _phase = Phase::Effects;
    base::Ref<FlowController> _countsMap;  // the map itself counts as a window in a row while it is shown
    base::Async<FlowNext> _deeplink;
};

}  // namespace Zelk
