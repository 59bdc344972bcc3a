/*
 * Measures time and frames between Start and StopLog, and writes them as one line.
 */
#include "core/log/LogStopwatch.h"

#include "base/Clock.h"
#include "core/log/FileLogger.h"

namespace Zelk {

using base::Clock;

void LogStopwatch::Start() {
    _start = Clock::Stopwatch();
    _startFrame = Clock::Frame();
}

void LogStopwatch::StopLog(std::string_view what, bool writeToLocal) {
    std::string line(size_t(_indentLevel), '\t');
    line += fmt::format("{} in {:.0f}ms", what, (Clock::Stopwatch() - _start) * 1000);
    if (Clock::Frame() > _startFrame) line += fmt::format(" & {}frames", Clock::Frame() - _startFrame);
    BDebug::Log(_category, "{}", line);
    if (writeToLocal) FileLogger::Log(line);
    // Starts anew, so that successive calls of StopLog time successive steps.
    Start();
}

}  // namespace Zelk
