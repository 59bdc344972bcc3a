/*
 * Passes events and player data to the registered sinks, all through one shared FacadeState. An
 * event is shown in the log and raised to listeners at once, then delivered if the sinks have
 * started, or else queued with its target until InitializeAsync has started them. Other calls go
 * straight to the sinks registered at that moment. Each sink is called inside its own try block,
 * so one that throws a std::exception doesn't keep the next from being called. Sinks should be
 * added before InitializeAsync ends, as it is what starts them.
 */
#include "core/analytics/Analytics.h"

#include "base/Clock.h"
#include "base/Random.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/analytics/events/PurchaseEvents.h"
#include "core/collections/FixedSizeQueue.h"
#include "core/log/BDebug.h"
#include "core/log/ClassName.h"
#include "core/log/ShortId.h"

#include <algorithm>
#include <optional>

namespace Zelk {

namespace {

// Used both for the first queue and for the one that replaces it in InitializeAsync, so the limit
// stays the same.
constexpr int mostCachedEvents = 1000;

struct CachedEventEntry {
    std::optional<AnalyticsSink> sink;  // none: for all
    BaseEvent event;
};

struct FacadeState {
    std::vector<std::shared_ptr<IAnalyticsService>> services;
    FixedSizeQueue<CachedEventEntry> cachedEvents{mostCachedEvents};
    base::Event<const BaseEvent&> logged;
    bool isInitialized = false;
    // Counts calls of Restart, so that an InitializeAsync suspended between frames can tell that
    // its sinks are gone.
    int restarts = 0;
};

FacadeState& Facade() {
    static auto& state = *new FacadeState;  // outlives whatever still logs while the program ends
    return state;
}

// Reporting can fail in turn and lead back here, as CrashLoggerService logs an event when a
// reporter throws. Only the first failure therefore goes to the crash reporters; a nested one is
// just logged. The guard has to live until the end of the function, because ReportErrorLine skips
// error lines while one exists and would otherwise report this LogError a second time.
void ReportSinkFailure(const IAnalyticsService& service, const std::exception& error) {
    const FailureBeingReported failure;
    if (failure.IsFirst()) CrashLoggerService::LogException(error);
    BDebug::LogError(LogCat::Analytics, "service={} message={}", ClassName(typeid(service)), error.what());
}

template <class Call>
void CallSink(IAnalyticsService& service, const Call& call) {
    try {
        call(service);
    } catch (const std::exception& error) {
        ReportSinkFailure(service, error);
    }
}

template <class Call>
void CallSinks(const Call& call) {
    const auto& services = Facade().services;
    // Walks by index and reads the size each time, because a sink may call AddService during its
    // call, and growing the vector would invalidate iterators.
    for (size_t i = 0; i < services.size(); i++) CallSink(*services[i], call);
}

void Deliver(std::optional<AnalyticsSink> sink, const BaseEvent& event) {
    CallSinks([&](IAnalyticsService& service) {
        if (!sink || service.Sink() == *sink) service.LogEvent(event);
    });
}

void ShowInLog(const BaseEvent& event) {
    if (!BDebug::IsOn(LogCat::Analytics)) return;
    BDebug::Log(LogCat::Analytics, "{} {}", event.EventName, Analytics::GetEventParametersToLog(event));
}

void LogFor(std::optional<AnalyticsSink> sink, const BaseEvent& event) {
    if (!base::IsMainThread()) {
        base::LogWarning("Calling Analytics {} from non-main thread",
                         sink ? "LogEventIntoSpecificService" : "LogEvent");
        // The event is captured by value, since the caller's reference may be gone when the main
        // thread gets to it. The posted call then does all the steps below.
        return base::Post([sink, event] { LogFor(sink, event); });
    }
    ShowInLog(event);
    // Listeners hear of the event now, even if it is queued; the later delivery doesn't raise it
    // again.
    Facade().logged.Guarded(event);
    if (Facade().isInitialized) {
        Deliver(sink, event);
    } else {
        Facade().cachedEvents.Enqueue({sink, event});
    }
}

bool IsTypedByPlayer(const BaseEvent& event, std::string_view key) {
    const auto* category = event.EventParameters.Find("category");
    return key == "item" && category && (category->ToText() == "input" || category->ToText() == "ice_breaker_survey");
}

// Masks only the text for the log: the sinks receive the event unchanged. An "item" is hidden only
// in the categories checked above, so one in another category is shown as it is.
std::string TextForLog(const BaseEvent& event, const AnalyticsParameter& parameter) {
    const std::string& key = parameter.key;
    if (key == "email" || key == "url" || IsTypedByPlayer(event, key)) return "***";
    const bool isUserId = key == "sender_uid" || key == "from_uid" || key == "local_uid" || key == "server_uid";
    return isUserId ? ShortId(parameter.value.ToText()) : parameter.value.ToText();
}

}  // namespace

void Analytics::LogEvent(const BaseEvent& event) { LogFor(std::nullopt, event); }

void Analytics::LogEventIntoSpecificService(AnalyticsSink sink, const BaseEvent& event) { LogFor(sink, event); }

// The sinks get the purchase itself and not the event made from it, which serves only the log and
// the listeners. Nothing is queued here.
void Analytics::LogIapCurrency(const IAPPurchaseEvent& purchase) {
    const BaseEvent event = purchase.ToEvent();
    ShowInLog(event);
    Facade().logged.Guarded(event);
    CallSinks([&](IAnalyticsService& service) { service.LogIapCurrency(purchase); });
}

void Analytics::SetUserProperty(const std::string& name, const AnalyticsValue& value) {
    CallSinks([&](IAnalyticsService& service) { service.SetUserProperty(name, value); });
}

void Analytics::SetUserId(const std::string& userId) {
    CallSinks([&](IAnalyticsService& service) { service.SetUserId(userId); });
}

void Analytics::SetScreen(const std::string& screenName, float loadingTime) {
    CallSinks([&](IAnalyticsService& service) { service.SetScreen(screenName, loadingTime); });
}

void Analytics::SetNotificationToken(const std::string& token) {
    CallSinks([&](IAnalyticsService& service) { service.SetNotificationToken(token); });
}

void Analytics::SetSessionTimeout(double maxSleptTime) {
    CallSinks([&](IAnalyticsService& service) { service.SetSessionTimeout(maxSleptTime); });
}

void Analytics::OnApplicationPause(bool paused) {
    CallSinks([&](IAnalyticsService& service) { service.OnApplicationPause(paused); });
}

void Analytics::PushEvents() {
    CallSinks([](IAnalyticsService& service) { service.PushEvents(); });
}

void Analytics::AddService(std::shared_ptr<IAnalyticsService> service) {
    auto& services = Facade().services;
    if (std::ranges::find(services, service) == services.end()) services.push_back(std::move(service));
}

base::Async<> Analytics::InitializeAsync() {
    auto& facade = Facade();
    if (facade.isInitialized) co_return;
    const int restarts = facade.restarts;
    for (size_t i = 0; i < facade.services.size(); i++) {
        CallSink(*facade.services[i], [](IAnalyticsService& service) { service.Initialize(); });
        co_await base::NextFrame();
        // After a restart the list holds other sinks or none, so going on would mark sinks as
        // started that this run never initialized.
        if (facade.restarts != restarts) co_return;
    }
    // Set before the delivery, so that an event logged by a sink meanwhile goes straight out and
    // doesn't enter the queue. The queue is swapped for an empty one, or a later restart would
    // deliver the same events again.
    facade.isInitialized = true;
    const auto waiting = std::exchange(facade.cachedEvents, FixedSizeQueue<CachedEventEntry>(mostCachedEvents));
    for (const auto& entry : waiting) Deliver(entry.sink, entry.event);
}

void Analytics::InitializeWithContext(IContext& context) {
    CallSinks([&](IAnalyticsService& service) { service.InitializeWithContext(context); });
}

// The flag falls first, so events that sinks log while restarting are queued for the next sinks.
// The list is cleared only after each sink has been told.
void Analytics::Restart() {
    Facade().isInitialized = false;
    Facade().restarts++;
    CallSinks([](IAnalyticsService& service) { service.Restart(); });
    Facade().services.clear();
}

void Analytics::Reset() {
    Restart();
    // Has to follow Restart, during which sinks can still add events to the queue.
    Facade().cachedEvents.Clear();
}

base::Event<const BaseEvent&>& Analytics::OnLogged() { return Facade().logged; }

std::string Analytics::GenerateEventId() {
    // A tick is 100 nanoseconds, so 1,000 ms after the start of 1970 gives 621355968000000000 +
    // 10000000 = 621355968010000000.
    constexpr int64_t ticksBefore1970 = 621'355'968'000'000'000, ticksPerMillisecond = 10'000;
    const int64_t milliseconds = base::Clock::Local(base::Clock::Now()).time_since_epoch().count();
    base::Random random;
    std::string id = "xxxxxxxx-xxxx-4xxx-axxx-xxxxxxxxxxxx";
    for (char& digit : id) {
        if (digit == 'x') digit = "0123456789abcdef"[random.Range(0, 16)];
    }
    return fmt::format("{}_{}", id, ticksBefore1970 + milliseconds * ticksPerMillisecond);
}

std::string Analytics::GetEventParametersToLog(const BaseEvent& event) {
    if (event.EventParameters.IsEmpty()) return "No Params";
    std::string text;
    for (const auto& parameter : event.EventParameters) {
        text += fmt::format("{}{}:{}", text.empty() ? "" : ",", parameter.key, TextForLog(event, parameter));
    }
    return text;
}

AnalyticsParameters Analytics::ConvertEventParams(const AnalyticsParameters& parameters) {
    AnalyticsParameters flat = parameters;
    for (const auto& [key, value] : parameters) {
        // Set replaces a value in place, so the order stays: a list of 1 and 2 becomes the text
        // "[1,2]" under the same key.
        if (value.IsNested()) flat.Set(key, value.ToText());
    }
    return flat;
}

}  // namespace Zelk
