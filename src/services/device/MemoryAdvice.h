#pragma once

#include "base/Async.h"
#include "base/Enum.h"
#include "base/Event.h"

#include <limits>

namespace Zelk {

ENUM(MemoryState, Unknown = 0, OK = 1, ApproachingLimit = 2, Critical = 3);

// How near the device is to the end of its memory, for as long as this object lives. The system's warning makes the
// state critical, and it eases off again while none follows.
class MemoryAdvice : public base::Object {
public:
    MemoryAdvice();

    MemoryState GetMemoryState() const;
    // Tells the listener the state every so many seconds, until the result is stopped.
    base::Async<> RegisterWatcher(double interval, base::Delegate<MemoryState> listener);

private:
    double _lastWarning = std::numeric_limits<double>::lowest();
};

}  // namespace Zelk
