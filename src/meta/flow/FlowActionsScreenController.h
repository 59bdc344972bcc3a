#pragma once

#include "hud/flow/FlowController.h"
#include "meta/flow/LevelEffects.h"
#include "ui/screens/ScreensController.h"

namespace Zelk {

class Location;
class MessageDispatcher;
class ScreenFlow;
struct BuildEpisodicSceneEvent;
struct NextVisitEvent;
struct ViewEpisodicSceneEvent;

// The base of the screens between the levels. Each showing runs one flow, and they open the start window of levels:
//
//     class SideMapController : public ControllerOf<SideMapView, FlowActionsScreenController> { … };
class FlowActionsScreenController : public ScreensController, public IFlowActionsScreenController {
public:
    FlowActionsScreenController();
    ~FlowActionsScreenController() override;

    void Setup(FlowActionsScreenControllerFlowParam params) override { _flowParams = std::move(params); }
    bool IsFlowInProgress() const override;
    void InterruptLevelRewarding(std::function<void()> action) override;
    void TryToOpenStartLevelModal(const std::string& levelUid, bool isDailyEvent = false,
                                  const std::string& tag = {}) override;
    void TryToExecuteDeeplink() override;
    void DisposeContext() override;

    // --- For its flow ---
    virtual void ApplyFlowBasedOnFlowController();  // offers the next level, if the kind of flow has one
    // Done in their own way by some screens. The effects must belong to the flow, as ShowLevelReward does.
    virtual base::Async<> PlayLevelEffects(Flow& flow) { return ShowLevelReward(flow); }
    virtual void OnFxFlowEnded() {}
    virtual bool IsPostFxFlowAvailable() const { return true; }
    virtual void ResetAutoPopups(Flow&) {}
    virtual float CTADelay() const = 0;  // how long the player is left alone before anything is offered
    bool IsLocationLocked() const;

protected:
    // Until the player has heard what he has won, a level would not count for what comes next.
    void OpenAfterPrizes(std::function<void()> openLevel);
    void OnShow() override;
    void OnTransitionStarted() override { EndFlow(); }
    void OnHide() override;
    virtual void OnBuildRequested(const BuildEpisodicSceneEvent& request);  // leads home
    Flow* CurrentFlow() const;                                              // null while the screen is left

    base::Ref<MessageDispatcher> _messages;

private:
    void ListenForRequests();
    void OnNextVisit(const NextVisitEvent&);
    void OnReplayRequested(const ViewEpisodicSceneEvent& request);
    void EndFlow();
    bool CanOpenLevelsHere() const;
    bool TakesDetour(const std::string& levelUid) const;
    base::Async<> TellPrizes(std::function<void()> openLevel);
    void OpenStartLevelModal(const std::string& levelUid, bool isDailyEvent, const std::string& tag);
    bool PassesStageGate(const std::string& levelUid, Location& location, bool isDailyEvent) const;

    std::optional<FlowActionsScreenControllerFlowParam> _flowParams;
    std::shared_ptr<ScreenFlow> _flow;
    base::Async<> _prizes;
};

}  // namespace Zelk
