#include "base/Clock.h"

#include <atomic>
#include <ctime>
#include <optional>

namespace base {

using namespace std::chrono;

namespace {

std::optional<Moment> simulated;                  // the moment at which the simulated stopwatch showed 0
std::atomic<double> simulatedSeconds = 0;         // workers read it too
std::atomic<Moment> known = Clock::FirstRelease;  // when the stopwatch showed 0, by the last date that may be right
std::optional<minutes> zone;
Moment serverTime;
double serverTimeTaken = 0;

milliseconds Milliseconds(double seconds) { return milliseconds(int64_t(seconds * 1000 + 0.5)); }

Moment DateOfDevice() {
    if (simulated) return *simulated + Milliseconds(simulatedSeconds);
    return floor<milliseconds>(system_clock::now());
}

}  // namespace

bool Clock::HasDate() { return DateOfDevice() >= FirstRelease; }

Moment Clock::Now() {
    const Moment date = DateOfDevice();
    const milliseconds passed = Milliseconds(Stopwatch());
    if (date < FirstRelease) return known.load() + passed;
    known = date - passed;
    return date;
}

void Clock::GoOnFrom(Moment moment) {
    if (!HasDate() && moment > Now()) known = moment - Milliseconds(Stopwatch());
}

double Clock::Stopwatch() {
    if (simulated) return simulatedSeconds;
    timespec time;
    clock_gettime(CLOCK_BOOTTIME, &time);  // the standard library's steady clock stands still while the machine sleeps
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

Moment Clock::ServerNow() { return _knowsServer ? serverTime + Milliseconds(Stopwatch() - serverTimeTaken) : Now(); }

void Clock::SetServerTime(Moment now) {
    if (now < FirstRelease) return;
    _knowsServer = true;
    serverTime = now;
    serverTimeTaken = Stopwatch();
    if (!HasDate()) known = now - Milliseconds(serverTimeTaken);
}

Moment Clock::Local(Moment moment) {
    if (zone) return moment + *zone;
    tzset();  // the player may have travelled since the game began
    std::time_t time = system_clock::to_time_t(moment);
    std::tm local;
    localtime_r(&time, &local);
    return moment + seconds(local.tm_gmtoff);
}

bool Clock::IsSimulated() { return simulated.has_value(); }

void Clock::Simulate(Moment now) {
    // The stopwatch starts anew with a simulation, but another date does not set it back. A server time that is known
    // stays right.
    Moment server = ServerNow();
    Now();  // the last date before this one
    if (!simulated) {
        simulatedSeconds = 0;
        known = FirstRelease;
    }
    simulated = now - Milliseconds(simulatedSeconds);
    if (_knowsServer) SetServerTime(server);
}

void Clock::SetZone(minutes offset) { zone = offset; }

void Clock::Reset() {
    _time = _realTime = 0;
    _delta = _realDelta = 0;
    _scale = 1;
    _frame = 0;
    _knowsServer = false;
    simulated.reset();
    zone.reset();
}

void Clock::Advance(double seconds) {
    _frame++;
    _realDelta = float(seconds);
    _realTime += seconds;
    _delta = float(seconds * _scale);
    _time += seconds * _scale;
    simulatedSeconds += seconds;
}

}  // namespace base
