#pragma once

#include <chrono>
#include <cstdint>

namespace base {

// A moment of the world's time, in UTC, to the millisecond.
using Moment = std::chrono::sys_time<std::chrono::milliseconds>;

// Every time that the game knows. Tests and the screenshot tool call Simulate: from then on only the frames that they
// step move any of it.
class Clock {
public:
    // Game time stands still at scale 0; real time does not. Both move once a frame.
    static double Time() { return _time; }
    static float Delta() { return _delta; }
    static double RealTime() { return _realTime; }
    static float RealDelta() { return _realDelta; }
    static uint64_t Frame() { return _frame; }
    static float Scale() { return _scale; }
    static void SetScale(float scale) { _scale = scale; }

    // No clock that shows an earlier date is right: this program is younger.
    static constexpr Moment FirstRelease = std::chrono::sys_days(std::chrono::year(2026) / 1 / 1);

    // As the device believes. An empty battery starts it years before the first release, until the network tells the
    // time. Then the last moment that was known goes on instead.
    static Moment Now();
    static bool HasDate();               // the device shows one that may be right
    static void GoOnFrom(Moment known);  // what a save or a file knows, for a device without a date
    static double Stopwatch();           // seconds that nobody can set back; moves within a frame
    static Moment ServerNow();           // the device's time until the server has told its own
    static void SetServerTime(Moment now);
    static bool KnowsServerTime() { return _knowsServer; }

    // What a clock on the wall shows at that moment, as if it were UTC.
    static Moment Local(Moment moment);

    static void Simulate(Moment now);
    static bool IsSimulated();
    static void SetZone(std::chrono::minutes offset);  // instead of the device's time zone
    static void Reset();                               // real time again, all from the start

private:
    friend class Frame;
    static void Advance(double seconds);

    static inline double _time = 0, _realTime = 0;
    static inline float _delta = 0, _realDelta = 0, _scale = 1;
    static inline uint64_t _frame = 0;
    static inline bool _knowsServer = false;
};

}  // namespace base
