/*
 * Passes logs, exceptions and custom keys to VantorCrashlytics, and writes each report which that
 * service announces to a SinkFile. Until Start has seen the service initialized, they wait in two
 * queues and a map; then Start replays them through the same public methods, which now find
 * _initialized set.
 */
#include "services/analytics/FirebaseCrashlyticsWrapper.h"

#include "core/device/GameFacts.h"
#include "core/log/BDebug.h"
#include "core/log/ShortId.h"
#include "services/reporting/VantorCrashlytics.h"

#include <nlohmann/json.hpp>

namespace Zelk {

FirebaseCrashlyticsWrapper::FirebaseCrashlyticsWrapper(IContext& game)
    : _service(game.Resolve<VantorCrashlytics>()), _file(game.Resolve<GameFacts>()->writableFolder, "crashes") {
    _service->Reported.Add(this, [this](const base::Json& report) {
        // With an indent of -1 the report stays on one line, as the file's format needs, and the
        // error handler replaces invalid UTF-8, on which dump would otherwise throw.
        _file.Append("report", [report] { return report.dump(-1, ' ', false, base::Json::error_handler_t::replace); });
    });
}

base::Async<> FirebaseCrashlyticsWrapper::Start() {
    _initialized = co_await _service->InitializeAsync();
    // What has waited stays queued after a failure, and a later Initialize tries again.
    if (!_initialized) {
        BDebug::LogError(LogCat::CrashService,
                         "Failed to initialize crashlytics: [Succeeded: False; Dependency Status:Unavailable]");
        co_return;
    }
    // The reports that have waited carry the keys and breadcrumbs that have.
    for (const auto& [key, value] : std::exchange(_queuedCustomKeys, {})) SetCustomProperty(key, value);
    _queuedLogs.Replay([this](const std::string& message) { Log(message); });
    _queuedExceptions.Replay([this](const CustomException& exception) { Notify(exception); });
}

void FirebaseCrashlyticsWrapper::Log(const std::string& message) {
    if (!_initialized) return _queuedLogs.Add(message);
    _service->Log(message);
}

void FirebaseCrashlyticsWrapper::Notify(const CustomException& exception) {
    if (!_initialized) return _queuedExceptions.Add(exception);
    _service->LogException("CustomException", exception.Message, exception.StackTrace);
}

void FirebaseCrashlyticsWrapper::InitializeUser(const ErrorReportingUserMainProperties& properties) {
    SetCustomProperty("UserId", ShortId(properties.UserId));
}

void FirebaseCrashlyticsWrapper::SetCustomProperty(const std::string& key, const std::string& value) {
    if (_initialized) {
        _service->SetCustomKey(key, value);
    } else {
        // A key set twice while waiting keeps the last value alone, whereas logs and exceptions
        // are queued one by one.
        _queuedCustomKeys[key] = value;
    }
}

}  // namespace Zelk
