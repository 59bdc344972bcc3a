/*
 * Passes moments in the game's life on to the managers of events. Static functions hooked to
 * start, pause, return and a clock set back find the EventFamilies service, which loops over its
 * families in the order they were added.
 */
#include "events/core/family/EventFamilies.h"

#include "core/context/GameHooks.h"
#include "core/context/Services.h"

namespace Zelk {

SERVICE(EventFamilies).After("FurryPalsManager");

static void SetUpEvents(IContext& context) { context.Resolve<EventFamilies>()->Setup(); }
GAME_HOOK(PlayerServicesMade, Events, SetUpEvents);  // after the profile has learned of the player's level

static void PauseEvents(IContext& context) {
    // Find and the test let this moment pass quietly when there is no EventFamilies service; the
    // setup hook uses Resolve instead.
    if (const auto families = context.Find<EventFamilies>()) families->OnApplicationPause(true);
}
GAME_HOOK(GoingToBackground, Events, PauseEvents);

static void ResumeEvents(IContext& context) {
    if (const auto families = context.Find<EventFamilies>()) families->OnApplicationPause(false);
}
GAME_HOOK(CameBack, Events, ResumeEvents);

static void FollowClock(IContext& context) {
    if (const auto families = context.Find<EventFamilies>()) families->FollowClock();
}
GAME_HOOK(ClockSetBack, Events, FollowClock);

void EventFamilies::Setup() {
    // Each family has a Guard of its own, rather than one around the whole loop.
    for (const auto& family : _families) base::Guard([&] { family->Setup(); });
}

void EventFamilies::FollowClock() {
    for (const auto& family : _families) {
        family->_processedPhases.clear();  // they may be those of an earlier time like this one
        base::Guard([&] { family->CatchUp(); });
    }
}

void EventFamilies::OnApplicationPause(bool paused) {
    for (const auto& family : _families) family->OnApplicationPause(paused);
}

}  // namespace Zelk
