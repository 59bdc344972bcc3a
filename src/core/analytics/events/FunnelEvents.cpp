/*
 * Builds the steps of the new player's funnel and the report of a flow that was cut short.
 */
#include "core/analytics/events/FunnelEvents.h"

#include <algorithm>

namespace Zelk {

FunnelEvent::FunnelEvent(std::string_view category, std::string_view family, std::string_view item)
    : BaseEvent{"funnel", {{"category", category}, {"family", family}, {"item", item}}}, NuxName(item) {}

FunnelEvent FunnelEvent::FunnelEventWithLevel(std::string_view levelName, std::string_view levelUid) {
    constexpr std::string_view funnelLevels[] = {"1", "2", "3", "4",  "5",  "5.1", "5.2", "6",
                                                 "7", "8", "9", "10", "11", "15",  "20"};
    // Level "5.1" is told as step "5.2", which is in the list and so counted, and leaves as "5_2".
    // The count must come before the dots are replaced, since the list is written with dots. Level
    // "12" still gives an event, but with ShouldBeRecord false.
    std::string step(levelName == "5.1" || levelUid == "paris_tc101" ? "5.2" : levelName);
    const bool isCounted = std::ranges::count(funnelLevels, step) > 0;
    std::ranges::replace(step, '.', '_');
    FunnelEvent event("nux", "nux1", step);
    event.ShouldBeRecord = isCounted;
    return event;
}

BaseEvent FunnelStuckEvent(std::string_view funnel, std::string_view data) {
    return {"funnel_stuck", {{"funnel_id", funnel}, {"stuck_details", data}}};
}

}  // namespace Zelk
