/*
 * Picks one event for the current screen and gives its remaining time to the clock beside it.
 * Events come sorted by priority, so the first match wins, and a running event goes before one
 * that is over. Without a match the clock is left with nobody to ask and shows the time as over.
 */
#include "ui/widgets/clocks/ClockCountdownTextInitializer.h"

#include "ui/screens/IScreensManager.h"
#include "ui/widgets/clocks/ClockCountdownText.h"

namespace Zelk {

DESCRIBE(ClockCountdownTextInitializer, BASE(ContextedUiBehaviour));

void ClockCountdownTextInitializer::InitWithContextInternal(IContext& context) {
    _services = &context;
    Refresh();
}

void ClockCountdownTextInitializer::Refresh() {
    // Before there is a context it asks for initialization, which calls Refresh again once the
    // context arrives.
    if (!_services) return LazyInit();
    std::vector<CountdownEvent> events;
    if (const auto source = _services->Find<ICountdownEvents>()) {
        events = source->ByPriority(_services->Resolve<IScreensManager>()->TargetScreen());
    }

    using Phase = CountdownEvent::Phase;
    auto chosen = std::ranges::find_if(
        events, [](const CountdownEvent& event) { return event.phase == Phase::Active && event.canShowOnScreen; });
    // An active event in third place beats an ended one in first place. An ended event is taken
    // even if it cannot show on this screen; one with its consolation paid is not.
    if (chosen == events.end()) {
        chosen = std::ranges::find_if(events, [](const CountdownEvent& event) {
            return event.phase == Phase::Ended || (event.phase == Phase::FailurePaid && event.canShowOnScreen);
        });
    }
    auto& clock = *GetComponent<ClockCountdownText>();
    chosen == events.end() ? clock.Uninit() : clock.Init(chosen->secondsLeft);
}

}  // namespace Zelk
