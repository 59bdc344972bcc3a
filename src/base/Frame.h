#pragma once

#include "base/Event.h"

namespace base {

// The heartbeat of the main thread. Step runs one frame in this order; whoever has a part in it adds a handler.
class Frame {
public:
    static inline Event<> Input;       // 1 touches, keys and the window
    static inline Event<> FixedStep;   // 2 every 0.02 s of game time, as often as fits
    static inline Event<> Update;      // 3
    static inline Event<> Tweens;      // 4 tweens and delayed calls
    static inline Event<> Messages;    // 5 messages that are due; then coroutines resume
    static inline Event<> LateUpdate;  // 6
    static inline Event<> Draw;        // 7 layout and drawing; then coroutines that wait for the end of the frame
    static inline Event<> CleanUp;     // 8 destroyed objects go

    static constexpr double FixedSeconds = 0.02;

    static void Step(double seconds);

    // For a restart: drops all coroutines that wait for a frame. What other threads bring still finds those that wait
    // for it.
    static void DropWaits();
    // For tests: drops these and all that was posted.
    static void Reset();
};

}  // namespace base
