#pragma once

#include "base/Enum.h"
#include "base/Hold.h"
#include "core/context/IContext.h"

#include <functional>

namespace Zelk {

// What a screen offers when its flow ends: the next level, nothing, or the next level that counts for an event.
ENUM(FlowType, Level, Manual, Event);

class FlowController : public base::Service {
public:
    FlowType CurrentFlow = FlowType::Manual;

    void StartLevelFlow() { CurrentFlow = FlowType::Level; }
    void StartManualFlow() { CurrentFlow = FlowType::Manual; }
    void StartEventFlow() { CurrentFlow = FlowType::Event; }

    // How many windows have come by themselves since the player last played a level, on whatever screens. What can wait
    // opens only if this is 0, and comes after a later level: nobody shall have to close several before he can do
    // anything.
    int WindowsInARow = 0;

    // While somebody speaks on the map, no lesson begins and no window opens by itself.
    base::Hold Speak() { return _speakers.Take("speech"); }
    bool IsSomebodySpeaking() const { return _speakers.Any(); }

    // For a tutorial that has the screen to itself: meanwhile a flow ends after its effects, and no link is followed.
    base::Hold BlockByTutorial() { return _tutorials.Take("tutorial"); }
    bool IsBlockedByTutorial() const { return _tutorials.Any(); }

    // While a level that the player has asked for waits until he has heard what he has won. Nothing new begins then.
    base::Hold AwaitLevel() { return _awaitedLevels.Take("level"); }
    bool IsLevelAwaited() const { return _awaitedLevels.Any(); }

private:
    base::Holds _tutorials, _speakers, _awaitedLevels;
};

struct FlowActionsScreenControllerFlowParam {
    Zelk::FlowType FlowType = Zelk::FlowType::Manual;
    std::function<void()> Callback = nullptr;  // runs in place of the rest of the flow
};

// A screen to which the player comes back from levels.
class IFlowActionsScreenController {
public:
    virtual ~IFlowActionsScreenController() = default;

    // The one on display; null if that is another kind of screen.
    static IFlowActionsScreenController* Current(const IContext& context);

    base::Event<> FlowEndedEvent;

    virtual void Setup(FlowActionsScreenControllerFlowParam params) = 0;
    virtual bool IsFlowInProgress() const = 0;
    // At once if no flow runs. Otherwise the reward's show is cut short, and the action takes the place of the rest.
    virtual void InterruptLevelRewarding(std::function<void()> action) = 0;
    // Opens the level's start window, or what stands in its way.
    virtual void TryToOpenStartLevelModal(const std::string& levelUid, bool isDailyEvent = false,
                                          const std::string& tag = {}) = 0;
    // For a link that has arrived. Nothing happens while the screen is busy: then the next flow takes it.
    virtual void TryToExecuteDeeplink() = 0;
};

// What each button of the HUD does with its action, so that it never acts in the middle of a flow.
void ThroughTheFlow(const IContext& context, std::function<void()> action);

}  // namespace Zelk
