#pragma once

#include "base/Event.h"

#include <cstdint>

namespace Zelk {

// A call that is still to come. Letting go of this changes nothing.
class DelayedCall {
public:
    bool IsActive() const;
    void Kill(bool complete = false);  // complete: makes the call now; otherwise it is never made

private:
    friend class Rx;
    uint64_t _number = 0;
};

// Calls that come later, in game time:  _hiding = Rx::Invoke(2, {this, &Hud::Hide});
// They are dropped together with the object that they belong to. Longer stories are coroutines.
class Rx {
public:
    static DelayedCall Invoke(double seconds, base::Delegate<> action);
    static DelayedCall InvokeNextFrame(base::Delegate<> action) { return Invoke(0, std::move(action)); }
    static DelayedCall InvokeRepeating(double first, double period, base::Delegate<> action);
    // At the end of each of so many periods; below 0: for ever.
    static DelayedCall InvokeSeries(double period, int loops, base::Delegate<> action);

    // For a restart and for tests: forgets them all.
    static void Reset();
};

}  // namespace Zelk
