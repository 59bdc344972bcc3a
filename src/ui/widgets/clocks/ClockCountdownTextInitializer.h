#pragma once

#include "ui/views/ContextedUiBehaviour.h"
#include "ui/views/ScreenType.h"

#include <functional>

namespace Zelk {

// A timed event, as far as a countdown has to know it.
struct CountdownEvent {
    // Ended: accomplished in any of its steps, or failed. FailurePaid: its consolation has been collected.
    enum class Phase { Other, Active, Ended, FailurePaid };

    Phase phase = Phase::Other;
    bool canShowOnScreen = false;
    std::function<double()> secondsLeft;
};

// From whoever runs the events. Without this service there are none.
class ICountdownEvents {
public:
    virtual ~ICountdownEvents() = default;
    // Those whose resources are there, the most important one first.
    virtual std::vector<CountdownEvent> ByPriority(ScreenType screen) = 0;
};

// Lets the ClockCountdownText beside it count down for the event that matters most on this screen.
class ClockCountdownTextInitializer : public ContextedUiBehaviour {
public:
    DESCRIBED;
    void Refresh();  // when an event has changed its state

protected:
    void InitWithContextInternal(IContext& context) override;

private:
    base::Ref<IContext> _services;
};

}  // namespace Zelk
