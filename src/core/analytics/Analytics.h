#pragma once

#include "base/Async.h"
#include "base/Event.h"
#include "core/analytics/IAnalyticsService.h"

#include <memory>

namespace Zelk {

// Where the game tells what players do: Analytics::LogEvent(DauInteractionsEvent("tap_on_hud", "lives")).
// It can be called from the first frame on, on the main thread, and no failure of a sink ever reaches the caller.
class Analytics {
public:
    // Events wait until the sinks have started, also over a restart.
    static void LogEvent(const BaseEvent& event);
    static void LogEventIntoSpecificService(AnalyticsSink sink, const BaseEvent& event);

    // All else goes to the sinks of the moment.
    static void LogIapCurrency(const IAPPurchaseEvent& purchase);
    static void SetUserProperty(const std::string& name, const AnalyticsValue& value);  // null clears it
    static void SetUserId(const std::string& userId);
    static void SetScreen(const std::string& screenName, float loadingTime);
    static void SetNotificationToken(const std::string& token);
    static void SetSessionTimeout(double maxSleptTime);
    static void OnApplicationPause(bool paused);
    static void PushEvents();

    static void AddService(std::shared_ptr<IAnalyticsService> service);
    // Starts one sink a frame, then delivers the events that have waited.
    static base::Async<> InitializeAsync();
    static void InitializeWithContext(IContext& context);
    // Lets go of the sinks.
    static void Restart();
    // Drops the waiting events too, for a process that runs one game after another.
    static void Reset();

    // Raised for each event as it is logged, whoever it is for.
    static base::Event<const BaseEvent&>& OnLogged();

    static std::string GenerateEventId();
    // "key:value,key:value", without what identifies a player or was typed by one.
    static std::string GetEventParametersToLog(const BaseEvent& event);
    // Lists and maps as JSON texts, for the services that take only flat values.
    static AnalyticsParameters ConvertEventParams(const AnalyticsParameters& parameters);
};

}  // namespace Zelk
