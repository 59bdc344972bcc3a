#pragma once

#include "base/Clock.h"
#include "base/Log.h"

#include <string>
#include <utility>

namespace base {

// How long one waits for something that may never come. The log tells what was not there in time.
//
//     Patience patience("the tables", 10);
//     while (!_config->Loaded() && patience.Lasts()) co_await NextFrame();
class Patience {
public:
    // In real seconds, or with Clock::Time in those of the game.
    Patience(std::string awaited, double seconds, double (*clock)() = Clock::RealTime)
        : _awaited(std::move(awaited)), _seconds(seconds), _clock(clock), _end(clock() + seconds) {}

    bool Lasts() {
        if (_clock() < _end) return true;
        if (!std::exchange(_hasTold, true)) LogWarning("{} did not come within {} s", _awaited, _seconds);
        return false;
    }

private:
    std::string _awaited;
    double _seconds;
    double (*_clock)();
    double _end;
    bool _hasTold = false;
};

}  // namespace base
