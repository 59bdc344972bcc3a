/*
 * Filters game events, flattens their parameters and passes them to the service. Track applies the
 * filter at once; what passes is sent if the client is logged in and otherwise queued. The queue
 * is replayed by DequeueEvents, or by the next Track after the login. Queued events are not
 * filtered again, so later settings do not affect them.
 */
#include "services/liveops/client/EventTracker.h"

#include "base/Numbers.h"
#include "core/analytics/Analytics.h"
#include "core/log/BDebug.h"
#include "services/liveops/client/DashboardText.h"

#include <strings.h>

namespace Zelk {

namespace {

// Upper and lower case count the same, so "TRUE" is true; any other word throws.
bool ParseFlag(const std::string& word) {
    if (strcasecmp(word.c_str(), "true") == 0) return true;
    if (strcasecmp(word.c_str(), "false") == 0) return false;
    throw base::BadData("'" + word + "' is neither true nor false");
}

std::optional<double> ValueOfEvent(const BaseEvent& event) {
    // Reads the flattened parameters, since DoTrack gets the converted event. Without "value" the
    // event is sent with no value.
    const AnalyticsValue* value = event.EventParameters.Find("value");
    if (!value) return std::nullopt;
    return base::ToNumber<double>(value->ToText());
}

}  // namespace

void EventTracker::OnNewSettings(const GroupData& group) {
    // The names are replaced as a whole, never merged with those of the group before.
    _trackingFilters.clear();
    if (group.values.empty()) _isFilterBlacklist = false;  // another user must not inherit "all pass"
    for (const auto& [key, value] : group.values) {
        if (key == "tracking_filter") {
            for (const auto& name : DashboardText::Split(value, ','))
                _trackingFilters.insert(DashboardText::Trimmed(name));
        } else if (key == "tracking_filter_blacklist_mode") {
            _isFilterBlacklist = ParseFlag(value);
        } else {
            BDebug::LogError(LogCat::Analytics, "Malformed Leanplum Interstitials: Key = '{}', Value = '{}'.", key,
                             value);
        }
    }
}

bool EventTracker::Track(const BaseEvent& event, bool forceTrack, int delayFrames) {
    // Listed == blacklist means refused. In the normal mode an unlisted name gives false == false
    // and stops; in blacklist mode a listed one gives true == true and stops.
    if (!forceTrack && _trackingFilters.contains(event.EventName) == _isFilterBlacklist) return false;
    BaseEvent flat{event.EventName, Analytics::ConvertEventParams(event.EventParameters)};
    if (_isLoggedIn()) {
        // What waited goes first, so that the service gets the older events before this one.
        DequeueEvents();
        DoTrack(std::move(flat), delayFrames);
        return true;
    }
    BDebug::Log(LogCat::Analytics, "TrackEvent: Queueing event '{}' because we are not logged into Leanplum.",
                event.EventName);
    _queuedEvents.Add(std::move(flat));
    return true;
}

void EventTracker::DequeueEvents() {
    if (_queuedEvents.IsEmpty() || !_isLoggedIn()) return;
    // The delay asked for in Track is not kept in the queue; these go out without waiting for a
    // frame.
    _queuedEvents.Replay([this](const BaseEvent& event) { DoTrack(event, 0); });
}

// Takes the event by value, because the coroutine may still be waiting for frames when the
// caller's event is gone.
base::Async<> EventTracker::DoTrack(BaseEvent event, int delayFrames) {
    for (int frame = 0; frame < delayFrames; frame++) co_await base::NextFrame();
    _service.Track(event, ValueOfEvent(event));
    BDebug::Log(LogCat::Analytics, "TrackEvent: Event '{}' sent.", event.EventName);
}

}  // namespace Zelk
