#pragma once

#include <exception>
#include <memory>
#include <string>

namespace Zelk {

// What a crash service is told of a failure.
struct CustomException {
    std::string Message, StackTrace;
};

struct ErrorReportingUserMainProperties {
    std::string UserId, Level, ProfileId;
};

// A reporter: one of the crash services. It is called on the main thread only.
class IExceptionNotifier {
public:
    virtual ~IExceptionNotifier() = default;
    virtual void Initialize() = 0;
    virtual void Log(const std::string& message) = 0;
    virtual void Notify(const CustomException& exception) = 0;
    virtual void InitializeUser(const ErrorReportingUserMainProperties& properties) = 0;
    virtual void SetCustomProperty(const std::string& key, const std::string& value) = 0;
    virtual void Restart() = 0;
};

// The hub of crash reporting. It can be called from any thread, and no failure of a reporter reaches the caller.
// Every error line of the log becomes a report by itself, so LogException is for what is caught and not logged.
class CrashLoggerService {
public:
    // Leaves a breadcrumb: a few words on where the game is, which later reports show.
    static void Log(std::string message);
    static void LogException(const std::exception& error);
    static void LogException(CustomException exception);
    static void SetCustomProperty(std::string key, std::string value);
    // From here on the user's id is shortened wherever a breadcrumb or a report names it.
    static void InitializeUser(ErrorReportingUserMainProperties properties);

    static void AddService(std::shared_ptr<IExceptionNotifier> service);
    // Starts the reporters, and listens to the log.
    static void Initialize();
    static bool IsInitialized();
    // Lets go of the reporters and of the log; the next game brings its own.
    static void Restart();
};

// Lives while the failure of a sink or a reporter is being reported. Each kind reports to the other, so on a full disk
// they would never end: only the first failure is reported, and error lines make no reports meanwhile.
class FailureBeingReported {
public:
    FailureBeingReported() : _isFirst(_depth++ == 0) {}
    FailureBeingReported(const FailureBeingReported&) = delete;
    ~FailureBeingReported() { _depth--; }

    bool IsFirst() const { return _isFirst; }
    static bool Exists() { return _depth > 0; }

private:
    static inline thread_local int _depth = 0;
    bool _isFirst;
};

}  // namespace Zelk
