#pragma once

#include "core/log/BDebug.h"

namespace Zelk {

// Tells the log how long something took, if that category is switched on: "Tables in 12ms & 2frames".
class LogStopwatch {
public:
    explicit LogStopwatch(LogCat category, int indentLevel = 0) : _category(category), _indentLevel(indentLevel) {
        Start();
    }

    void Start();
    // `writeToLocal`: also into the file of the FileLogger.
    void StopLog(std::string_view what, bool writeToLocal = false);

private:
    LogCat _category;
    int _indentLevel;
    double _start = 0;
    uint64_t _startFrame = 0;
};

}  // namespace Zelk
