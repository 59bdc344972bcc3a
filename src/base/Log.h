#pragma once

#include <fmt/core.h>

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace base {

enum class LogLevel { Info, Warning, Error };

struct LogLine {
    LogLevel level;
    std::string_view text;
    std::string_view kind;   // the class of the exception behind it, if there was one
    std::string_view stack;  // where that was thrown, if it has noted it
};

void Log(const LogLine& line);
inline void Log(LogLevel level, std::string_view text) { Log({level, text, {}, {}}); }

template <class... Args>
void LogInfo(fmt::format_string<Args...> text, Args&&... args) {
    Log(LogLevel::Info, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void LogWarning(fmt::format_string<Args...> text, Args&&... args) {
    Log(LogLevel::Warning, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void LogError(fmt::format_string<Args...> text, Args&&... args) {
    Log(LogLevel::Error, fmt::format(text, std::forward<Args>(args)...));
}
// Being cancelled is no error, so that is passed over.
void LogException(std::exception_ptr exception, std::string_view doing = {});

// Runs it; what it throws goes to the log, and the game goes on.
template <class F>
void Guard(F&& function) {
    try {
        function();
    } catch (...) {
        LogException(std::current_exception());
    }
}

// Whoever listens is called on the thread that logs, one line at a time. Lines also go to the standard error stream
// unless that is switched off. Returns a number to stop listening with.
int ListenToLog(std::function<void(const LogLine&)> listener);
void StopListening(int listener);
void SetLogToConsole(bool on);

// The plain name of a C++ type: "Zelk::Hud".
std::string TypeName(const std::type_info& type);

}  // namespace base
