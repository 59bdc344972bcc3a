/*
 * Works out when a row runs from the row, the present moment and the table's settings, and stores
 * no progress. LastStart finds the beginning by the row's type, Last adds the length to it, and
 * Next and IsRunning build on Last. Relative rows depend on each other: all of them must be added
 * before the first question, since each one lengthens the cycle.
 */
#include "core/time/Schedule.h"

#include <strings.h>

#include <algorithm>

namespace Zelk {

// What is no day counts as Sunday.
static std::chrono::weekday FirstDayOf(const std::string& weekdays) {
    constexpr const char* names[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
    const std::string first = weekdays.substr(0, weekdays.find(','));
    const auto found = std::ranges::find_if(names, [&](auto* name) { return strcasecmp(name, first.c_str()) == 0; });
    // A name that is not found gives index 7, which the remainder turns into 0, Sunday.
    return std::chrono::weekday(unsigned(found - names) % 7);
}

void Schedule::Add(const SchedulableConfig& row) {
    if (row.type == SchedulingType::Relative) _takingTurns.push_back(row);
}

// With rows of 3 and 4 days at indexes 1 and 2, the second one starts 3 days into the cycle.
// INT64_MAX as the index gives the length of the whole cycle, here 7.
std::chrono::days Schedule::TurnsBefore(int64_t relativeSortIndex) const {
    std::chrono::days total{};
    for (const SchedulableConfig& row : _takingTurns) {
        if (row.relativeSortIndex < relativeSortIndex) total += std::chrono::days(row.durationInDays);
    }
    return total;
}

std::optional<base::Moment> Schedule::LastStart(const SchedulableConfig& row, base::Moment now) const {
    using namespace std::chrono;
    switch (row.type) {
    case SchedulingType::Absolute:
        if (!row.absoluteStart) return {};
        // Returned even when it still lies ahead; IsRunning compares it with the present.
        return *row.absoluteStart + _timeOfDay;
    case SchedulingType::Relative: {
        const days cycle = TurnsBefore(INT64_MAX);
        // An empty cycle would divide by zero below, and before the timeline begins there is no
        // cycle to count.
        if (cycle <= days(0) || !_timelineStart || *_timelineStart + _timeOfDay > now) return {};
        const base::Moment timeline = *_timelineStart + _timeOfDay;
        // In that cycle of 7, on day 16, two cycles have passed and the second row's turn is at 3
        // + 14 = 17. That is still to come, so its last start was day 10.
        const base::Moment start = timeline + TurnsBefore(row.relativeSortIndex) + cycle * ((now - timeline) / cycle);
        return start <= now ? start : start - cycle;
    }
    case SchedulingType::Weekday: {
        const sys_days today = floor<days>(now);
        // The difference of two weekdays is 0 to 6 days, so this goes back to the first day or
        // stays on today: from a Monday to Friday it is 3 days.
        const base::Moment start = today - (weekday(today) - FirstDayOf(row.weekdays)) + _timeOfDay;
        return start + minutes(1) <= now ? start : start - weeks(1);  // it begins when its first minute is over
    }
    case SchedulingType::Debug: {  // counted from each full hour
        const auto minute = floor<minutes>(now);
        // With a length of 7, 10:17 gives 17 % 7 = 3 and a start at 10:14.
        return minute - (minute - floor<hours>(now)) % row.durationInDays;
    }
    default:
        return {};
    }
}

std::optional<Occurrence> Schedule::Last(const SchedulableConfig& row, base::Moment now) const {
    // Lengths below 1 are turned away first, which also keeps the remainder for Debug from
    // dividing by zero.
    const auto start = row.durationInDays < 1 ? std::nullopt : LastStart(row, now);
    if (!start) return {};
    if (row.type == SchedulingType::Debug) return Occurrence{*start, *start + std::chrono::minutes(row.durationInDays)};
    return Occurrence{*start, *start + std::chrono::days(row.durationInDays)};
}

std::optional<Occurrence> Schedule::Next(const SchedulableConfig& row, base::Moment now) const {
    const auto last = Last(row, now);
    if (!last || row.type == SchedulingType::Absolute) return last;
    auto period = last->end - last->start;
    // A relative row comes again after everyone's turn, not after its own length.
    if (row.type == SchedulingType::Relative) period = TurnsBefore(INT64_MAX);
    if (row.type == SchedulingType::Weekday) period = std::chrono::weeks(1);
    return Occurrence{last->start + period, last->end + period};
}

bool Schedule::IsRunning(const SchedulableConfig& row, base::Moment now) const {
    const auto last = Last(row, now);
    return last && last->Contains(now);
}

}  // namespace Zelk
