#pragma once

#include "base/Clock.h"

// Days and hours as people count them, in UTC or on the device's wall. See Clock::SetZone for tests.
namespace base {

using Day = std::chrono::sys_days;

inline Day UtcDay(Moment moment) { return std::chrono::floor<std::chrono::days>(moment); }
inline Day LocalDay(Moment moment) { return UtcDay(Clock::Local(moment)); }
// Since midnight on the wall.
inline std::chrono::milliseconds LocalTimeOfDay(Moment moment) { return Clock::Local(moment) - LocalDay(moment); }

// The way back from Clock::Local: when the wall shows that time.
inline Moment FromLocal(Moment wall) {
    // The zone is asked twice, since summer time may begin or end between the first guess and the answer.
    const Moment guess = wall - (Clock::Local(wall) - wall);
    return wall - (Clock::Local(guess) - guess);
}

// The last time that the wall showed this hour, now included: LatestLocal(22h, now) is tonight's or last night's.
inline Moment LatestLocal(std::chrono::minutes timeOfDay, Moment now) {
    const Day today = LocalDay(now);
    const Moment moment = FromLocal(today + timeOfDay);
    return moment <= now ? moment : FromLocal(today - std::chrono::days(1) + timeOfDay);
}

}  // namespace base
