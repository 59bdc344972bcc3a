/*
 * Reports a live event as one analytics entry, with its details packed into a JSON text because
 * the parameters are strings.
 */
#include "services/LiveOpsEvent.h"

#include <nlohmann/json.hpp>

namespace Zelk {

void LiveOpsEvent::LogTo(IAnalytics& analytics) const {
    // ordered_json keeps the keys as listed here; plain json would sort them.
    const nlohmann::ordered_json event{
        {"name", gameEventUid}, {"event_id", eventId}, {"start_time", startTime},
        {"end_time", endTime},  {"humans", humans},    {"bots", bots},
        {"score", score},       {"rank", rank},        {"vantor_bucket_id", vantorBucketId}};
    analytics.LogEvent(
        "liveops", {{"category", category}, {"family", "game_event"}, {"item", gameEventUid}, {"event", event.dump()}});
}

}  // namespace Zelk
