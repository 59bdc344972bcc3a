/*
 * Collects measured events and passes them to VantorGameReporting in batches. LogEvent only
 * queues; SendCachedEvents, run at each LateUpdate and also on pause and Restart, empties the
 * queue once _player is set. Each event takes along the player's snapshot joined with the hardware
 * figures, and its own parameters with the nulls replaced.
 */
#include "services/analytics/LumenportAnalyticsWrapper.h"

#include "base/Frame.h"
#include "services/reporting/VantorGameReporting.h"

namespace Zelk {

namespace {

// The publisher's service takes no null among an event's properties.
AnalyticsParameters WithoutNulls(AnalyticsParameters parameters) {
    // Recurses into maps: {a: null, b: {c: null}} becomes {a: "", b: {c: ""}}.
    for (const auto& [key, value] : parameters) {
        if (value.IsNull()) parameters.Set(key, "");
        if (const auto* map = value.As<AnalyticsParameters>()) parameters.Set(key, WithoutNulls(*map));
    }
    return parameters;
}

// Every value is a text or null.
AnalyticsParameters UserProperties(AnalyticsParameters player, const AnalyticsParameters& hardware) {
    // Where both have a key, the player's value stands.
    player.AddMissing(hardware);
    for (const auto& [key, value] : player) {
        if (!value.IsNull()) player.Set(key, value.ToText());
    }
    return player;
}

}  // namespace

LumenportAnalyticsWrapper::LumenportAnalyticsWrapper(IContext& game)
    : _reporting(game.Resolve<VantorGameReporting>()), _performance(game.Resolve<PerformanceMetricsManager>()) {}

void LumenportAnalyticsWrapper::InitializeWithContext(IContext& context) {
    _player = context.Resolve<IPlayerSnapshot>();
    base::Frame::LateUpdate.Add(this, &LumenportAnalyticsWrapper::SendCachedEvents);
}

// Measured here, as the event may wait many frames for a player.
void LumenportAnalyticsWrapper::LogEvent(const BaseEvent& event) { _cachedEvents.Add(_performance->Measure(event)); }

void LumenportAnalyticsWrapper::SendCachedEvents() {
    if (!_player || _cachedEvents.IsEmpty()) return;
    const SharedFigures player = std::make_shared<AnalyticsParameters>(_player->TakeSnapshot());
    const SharedFigures hardware = _performance->DeviceHardwareInformation();
    _cachedEvents.Replay([&](const MeasuredEvent& measured) {
        const std::string& name = measured.event.EventName;
        // The captures are copies of two shared pointers and of the event, so the lambda stays
        // valid after the replay, and 20 events still share one snapshot.
        _reporting->logCustomEventSerialized({.name = name, .details1 = name}, [player, hardware, measured] {
            return AnalyticsParameters{{"user_properties", UserProperties(*player, *hardware)},
                                       {"event_properties", WithoutNulls(measured.Parameters())}};
        });
    });
}

}  // namespace Zelk
