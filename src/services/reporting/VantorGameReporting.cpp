/*
 * Writes the calls of the publisher's reporting interface as records to a file in the game's
 * writable folder. Simple calls go through Report, which builds the record at once, while custom
 * events hand the file a function that builds it later. InitializeByContext creates the file and
 * must run before the first report, since both ways dereference it.
 */
#include "services/reporting/VantorGameReporting.h"

#include "core/context/Services.h"
#include "core/device/GameFacts.h"

namespace Zelk {

SERVICE(VantorGameReporting);

void VantorGameReporting::InitializeByContext(IContext& context) {
    _file.emplace(context.Resolve<GameFacts>()->writableFolder, "publisher");
}

void VantorGameReporting::Report(const char* call, const AnalyticsParameters& arguments) {
    AnalyticsParameters report{{"call", call}};
    report.AddMissing(arguments);
    _file->Append("report", std::move(report));
}

bool VantorGameReporting::logCustomEventSerialized(CustomEvent event,
                                                   std::function<AnalyticsParameters()> additionalDetails) {
    if (event.name.empty()) return false;
    // The event and the function are moved into the lambda, because it may run after this call has
    // returned and must not refer to the caller's objects.
    _file->Append("report", [event = std::move(event), additionalDetails = std::move(additionalDetails)] {
        const AnalyticsParameters report{{"call", "logCustomEvent"},   {"name", event.name},
                                         {"value", event.value},       {"level", event.level},
                                         {"details1", event.details1}, {"details2", event.details2},
                                         {"details3", event.details3}, {"additionalDetails", additionalDetails()}};
        return report.ToJson();
    });
    return true;
}

bool VantorGameReporting::logCustomEvent(const std::string& name, AnalyticsParameters additionalDetails) {
    // The value and level stay 0 and the three details keep their defaults. An empty name gives
    // false.
    return logCustomEventSerialized({.name = name}, [details = std::move(additionalDetails)] { return details; });
}

void VantorGameReporting::setCustomData(const base::OrderedMap<int64_t, std::string>& customData) {
    AnalyticsParameters slots;
    // JSON keys are strings, so slot 3 with the value "x" becomes {"3": "x"}.
    for (const auto& [slot, value] : customData) slots.Set(std::to_string(slot), value);
    Report("setCustomData", {{"customData", slots}});
}

void VantorGameReporting::logRewardedVideoSeenWithProvider(const std::string& provider,
                                                           const std::string& videoLocation) {
    Report("logRewardedVideoSeenWithProvider", {{"provider", provider}, {"videoLocation", videoLocation}});
}

}  // namespace Zelk
