#pragma once

#include "base/Log.h"

#include <string>
#include <utility>

namespace Zelk {

// All that is logged while it lives.
class LoggedLines {
public:
    LoggedLines()
        : _listener(base::ListenToLog([this](const base::LogLine& line) { _text += std::string(line.text) + "\n"; })) {}
    LoggedLines(const LoggedLines&) = delete;
    ~LoggedLines() { base::StopListening(_listener); }

    // Since the last time.
    std::string Take() { return std::exchange(_text, {}); }

private:
    std::string _text;
    int _listener;
};

}  // namespace Zelk
