/*
 * Forwards log lines to a sink, by default syslog, from construction until the destructor stops
 * the listening.
 */
#include "debug/device/CustomLoggerHandler.h"

#include <syslog.h>

namespace Zelk {

CustomLoggerHandler::CustomLoggerHandler(Sink sink)
    : _listener(base::ListenToLog([sink = std::move(sink)](const base::LogLine& line) {
          // Any level besides Error and Warning goes out as LOG_INFO.
          const int priority = line.level == base::LogLevel::Error     ? LOG_ERR
                               : line.level == base::LogLevel::Warning ? LOG_WARNING
                                                                       : LOG_INFO;
          sink(priority, fmt::format("Ashgrove: {}", line.text));
      })) {}

void CustomLoggerHandler::WriteToSystemLog(int priority, const std::string& line) {
    // Passed as an argument, so a percent sign in the line is not read as a format.
    syslog(priority, "%s", line.c_str());
}

}  // namespace Zelk
