#pragma once

#include "base/Log.h"

namespace Zelk {

// While it lives, the log also goes to the system's own, for a game that was started without a terminal.
class CustomLoggerHandler {
public:
    using Sink = std::function<void(int priority, const std::string& line)>;  // the priorities of <syslog.h>

    explicit CustomLoggerHandler(Sink sink = WriteToSystemLog);
    CustomLoggerHandler(const CustomLoggerHandler&) = delete;
    ~CustomLoggerHandler() { base::StopListening(_listener); }

private:
    static void WriteToSystemLog(int priority, const std::string& line);

    int _listener;
};

}  // namespace Zelk
