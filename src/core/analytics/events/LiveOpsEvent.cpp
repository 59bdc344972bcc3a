/*
 * Sends a timed event's milestone to the publisher's sink alone. The details are packed as JSON
 * into the single parameter "event", while the category and the uid also stand outside it.
 */
#include "core/analytics/events/LiveOpsEvent.h"

#include "core/analytics/Analytics.h"

namespace Zelk {

void LiveOpsEvent::Log() const {
    const AnalyticsParameters event{
        {"name", gameEventUid}, {"event_id", eventId}, {"start_time", startTime},
        {"end_time", endTime},  {"humans", humans},    {"bots", bots},
        {"score", score},       {"rank", rank},        {"vantor_bucket_id", vantorBucketId}};
    Analytics::LogEventIntoSpecificService(
        AnalyticsSink::Publisher,
        {"liveops",
         {{"category", category}, {"family", "game_event"}, {"item", gameEventUid}, {"event", event.ToJson()}}});
}

}  // namespace Zelk
