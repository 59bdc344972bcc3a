#include "services/analytics/LumenportAnalyticsWrapper.h"

#include "base/Frame.h"
#include "core/device/GameFacts.h"
#include "services/reporting/VantorGameReporting.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

// The publisher's service takes no null among an event's properties.
AnalyticsParameters WithoutNulls(AnalyticsParameters parameters) {
    for (const auto& [key, value] : parameters) {
        if (value.IsNull()) parameters.Set(key, "");
        if (const auto* map = value.As<AnalyticsParameters>()) parameters.Set(key, WithoutNulls(*map));
    }
    return parameters;
}

// Details that came as a text stand in the file as what they are.
std::string ReadableReport(base::Json report) {
    if (const auto details = report.find("additionalDetails"); details != report.end() && details->is_string()) {
        auto parsed = base::Json::parse(details->get_ref<const std::string&>(), nullptr, false);
        if (!parsed.is_discarded()) *details = std::move(parsed);
    }
    return report.dump(-1, ' ', false, base::Json::error_handler_t::replace);
}

}  // namespace

LumenportAnalyticsWrapper::LumenportAnalyticsWrapper(IContext& game)
    : _reporting(game.Resolve<VantorGameReporting>()),
      _performance(game.Resolve<PerformanceMetricsManager>()),
      _file(game.Resolve<GameFacts>()->writableFolder, "publisher") {
    _reporting->Reported.Add(this, [this](const base::Json& report) {
        _file.Append("report", [report] { return ReadableReport(report); });
    });
}

void LumenportAnalyticsWrapper::InitializeWithContext(IContext& context) {
    _player = context.Resolve<IPlayerSnapshot>();
    base::Frame::LateUpdate.Add(this, &LumenportAnalyticsWrapper::SendCachedEvents);
}

void LumenportAnalyticsWrapper::LogEvent(const BaseEvent& event) {
    _cachedEvents.Add(_performance->WithPerformanceInfo({event.EventName, WithoutNulls(event.EventParameters)}));
}

void LumenportAnalyticsWrapper::SendCachedEvents() {
    if (!_player || _cachedEvents.IsEmpty()) return;
    const std::string beginning = R"({"user_properties":)" + UserPropertiesJson() + R"(,"event_properties":)";
    _cachedEvents.Replay([&](const BaseEvent& event) {
        std::string details = beginning;
        event.EventParameters.AppendJson(details);
        details += '}';
        _reporting->logCustomEvent(event.EventName, 0, 0, event.EventName, "", "", std::move(details));
    });
}

// Every value is a text or null.
std::string LumenportAnalyticsWrapper::UserPropertiesJson() const {
    AnalyticsParameters properties = _player->TakeSnapshot();
    properties.AddMissing(_performance->DeviceHardwareInformation());
    for (const auto& [key, value] : properties) {
        if (!value.IsNull()) properties.Set(key, value.ToText());
    }
    return properties.ToJson();
}

}  // namespace Zelk
