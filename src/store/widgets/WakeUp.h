#pragma once

#include "engine/motion/Tween.h"

#include <algorithm>

namespace Zelk {

// For a wait of hours by the server's clock. Calls that method just after it is over, or sooner, since the clock may
// leap while the device sleeps: the method looks at the time, and asks again. It ends with its object.
template <class T>
engine::Tween WakeUpWithin(double seconds, T* object, void (T::*method)()) {
    constexpr double longestSleep = 5;
    return engine::Tween::Wait(float(std::min(seconds + 1, longestSleep)))
        .SetRealTime()
        .SetOwner(object)
        .OnComplete(object, method);
}

}  // namespace Zelk
