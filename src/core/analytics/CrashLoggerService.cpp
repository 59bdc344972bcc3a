/*
 * Passes messages, exceptions and user data to the registered crash reporters, and turns error
 * lines of the log into reports. All calls go through CallReporters, which moves them to the main
 * thread and catches what a reporter throws. Initialize starts the reporters and then listens to
 * the log; Restart undoes both and empties the shared HubState. Messages have the user's id
 * shortened just before a reporter gets them.
 */
#include "core/analytics/CrashLoggerService.h"

#include "base/Stack.h"
#include "core/analytics/Analytics.h"
#include "core/analytics/events/SessionEvents.h"
#include "core/log/BDebug.h"
#include "core/log/ShortId.h"

#include <algorithm>
#include <functional>
#include <sstream>

namespace Zelk {

namespace {

struct HubState {
    std::vector<std::shared_ptr<IExceptionNotifier>> services;
    std::string userId;
    int logListener = 0;
};

HubState& Hub() {
    static auto& state = *new HubState;  // outlives whatever still reports while the program ends
    return state;
}

// The counterpart of ReportSinkFailure: a first failure becomes an analytics event, while one that
// arises during another report is only logged, so the two services can't call each other without
// end.
void ReportReporterFailure(const std::exception& error) {
    const FailureBeingReported failure;
    if (!failure.IsFirst()) return BDebug::LogError(LogCat::CrashService, "{}", error.what());
    Analytics::LogEvent(ErrorMessage("CrashLoggerService", "CrashLoggerService", error.what(), base::StackText()));
}

void CallReporters(std::function<void(IExceptionNotifier&)> call) {
    if (!base::IsMainThread()) return base::Post([call = std::move(call)] { CallReporters(call); });
    // A copy, so a reporter that adds a service or restarts the hub doesn't disturb the loop, and
    // each reporter stays alive until its turn is over.
    const auto services = Hub().services;
    for (const auto& service : services) {
        try {
            call(*service);
        } catch (const std::exception& error) {
            ReportReporterFailure(error);
        }
    }
}

std::string WithShortUserId(std::string text) {
    const std::string& id = Hub().userId;
    // An empty id would be found at every position of the text.
    if (id.empty()) return text;
    const std::string shortened = ShortId(id);
    // The search goes on behind the inserted text, so it ends even if the shortened id still
    // contains the whole one.
    for (size_t at = text.find(id); at != std::string::npos; at = text.find(id, at + shortened.size())) {
        text.replace(at, id.size(), shortened);
    }
    return text;
}

// The stack begins where the error was found, not within the log.
std::string WithoutLoggingFrames(const std::string& stack) {
    constexpr const char* ofTheLog[] = {"base::Log", "BDebug::", "CrashLoggerService::", "base::StackText"};
    std::istringstream lines(stack);
    std::string cleaned;
    for (std::string line; std::getline(lines, line);) {
        const auto isNamed = [&](const char* name) { return line.find(name) != std::string::npos; };
        if (std::ranges::none_of(ofTheLog, isNamed)) cleaned += line + '\n';
    }
    return cleaned;
}

// Runs within the call that logs, on its thread, so the reporters are called later.
void ReportErrorLine(const base::LogLine& line) {
    // Errors logged while a failure is being reported are skipped, or each report could cause the
    // next.
    if (line.level != base::LogLevel::Error || FailureBeingReported::Exists()) return;
    // The stack is taken here because the posted call runs on another one. Text and stack are
    // copied into strings for the same delay.
    const std::string where = line.stack.empty() ? base::StackText() : std::string(line.stack);
    base::Post([message = std::string(line.text), stack = where] {
        CrashLoggerService::LogException(CustomException{message, WithoutLoggingFrames(stack)});
    });
}

}  // namespace

void CrashLoggerService::Log(std::string message) {
    CallReporters([message = std::move(message)](auto& reporter) { reporter.Log(WithShortUserId(message)); });
}

void CrashLoggerService::LogException(const std::exception& error) {
    // This is the stack of the caller that reports the error, not of the place that threw it.
    LogException(CustomException{error.what(), WithoutLoggingFrames(base::StackText())});
}

void CrashLoggerService::LogException(CustomException exception) {
    CallReporters([exception = std::move(exception)](auto& reporter) {
        reporter.Notify({WithShortUserId(exception.Message), exception.StackTrace});
    });
}

void CrashLoggerService::SetCustomProperty(std::string key, std::string value) {
    CallReporters([=](auto& reporter) { reporter.SetCustomProperty(key, value); });
}

void CrashLoggerService::InitializeUser(ErrorReportingUserMainProperties properties) {
    CallReporters([properties = std::move(properties)](auto& reporter) {
        // Set inside the call, so it happens on the main thread, where WithShortUserId reads it,
        // and before the reporter learns of the user.
        Hub().userId = properties.UserId;
        reporter.InitializeUser(properties);
    });
}

void CrashLoggerService::AddService(std::shared_ptr<IExceptionNotifier> service) {
    auto& services = Hub().services;
    if (std::ranges::find(services, service) == services.end()) services.push_back(std::move(service));
}

void CrashLoggerService::Initialize() {
    CallReporters([](auto& reporter) { reporter.Initialize(); });
    // Listens only once, however often Initialize is called; a second listener would report each
    // error twice.
    if (!IsInitialized()) Hub().logListener = base::ListenToLog(ReportErrorLine);
}

bool CrashLoggerService::IsInitialized() { return Hub().logListener != 0; }

void CrashLoggerService::Restart() {
    CallReporters([](auto& reporter) { reporter.Restart(); });
    // Has to come before the hub is emptied, which forgets the listener's number.
    base::StopListening(Hub().logListener);
    Hub() = {};
}

}  // namespace Zelk
