/*
 * Checks when scheduled rows last started, start next and are running, for each kind of schedule.
 * Relative rows share one repeating cycle, so their times depend on the other rows that were
 * added; the remaining kinds are worked out from the row itself.
 */
#include "core/time/Schedule.h"

#include <gtest/gtest.h>

namespace Zelk {

TEST(Schedule, TellsWhenEachKindRuns) {
    using namespace std::chrono;
    using enum SchedulingType;
    // The default hour equals the 10h given to the schedule, so a bare date in the table stands
    // for the moment of change on that day.
    const auto at = [](year_month_day day, int hour = 10) { return base::Moment(sys_days(day) + hours(hour)); };
    const SchedulableConfig a{Relative, {}, 7, "", 0}, b{Relative, {}, 14, "", 1}, c{Relative, {}, 7, "", 2};
    // The rows of 7, 14 and 7 days make a cycle of 28 from 2 January: a runs until the 9th, b
    // until the 23rd, c until the 30th, and then a starts again. The None row with its 5 days does
    // not lengthen the cycle.
    Schedule schedule(10h, sys_days(2026y / 1 / 2));
    for (const auto& row : {a, b, c, SchedulableConfig{None, {}, 5}}) schedule.Add(row);

    const base::Moment now = at(2026y / 2 / 5, 12);  // a Thursday
    // An absolute row names the same start as last and next, even after it has begun. Weekday
    // names are read in any case, and two neighbouring days form one run that starts on the
    // Saturday. A debug row starts now and comes again after its 7, taken as minutes.
    const struct {
        SchedulableConfig row;
        std::optional<base::Moment> last, next;
        bool runs;
    } cases[] = {
        {a, at(2026y / 1 / 30), at(2026y / 2 / 27), true},
        {b, at(2026y / 1 / 9), at(2026y / 2 / 6), false},
        {c, at(2026y / 1 / 23), at(2026y / 2 / 20), false},
        {{Absolute, sys_days(2026y / 2 / 4), 2}, at(2026y / 2 / 4), at(2026y / 2 / 4), true},
        {{Weekday, {}, 2, "saturday,Sunday"}, at(2026y / 1 / 31), at(2026y / 2 / 7), false},
        {{Weekday, {}, 1, "Thursday"}, at(2026y / 2 / 5), at(2026y / 2 / 12), true},
        {{Debug, {}, 7}, now, now + 7min, true},
        {{Absolute, {}, 2}, {}, {}, false},
        {{None, {}, 2}, {}, {}, false},
    };
    const auto startOf = [](std::optional<Occurrence> one) { return one ? std::optional(one->start) : std::nullopt; };
    for (const auto& one : cases) {
        // The trace is the row's index, so a failure tells which case it belongs to.
        SCOPED_TRACE(&one - cases);
        EXPECT_TRUE(startOf(schedule.Last(one.row, now)) == one.last);
        EXPECT_TRUE(startOf(schedule.Next(one.row, now)) == one.next);
        EXPECT_EQ(schedule.IsRunning(one.row, now), one.runs);
    }

    // A run includes its start and excludes its end, so at the moment of change b has taken over
    // from a.
    const base::Moment change = at(2026y / 2 / 6);
    EXPECT_TRUE(!schedule.IsRunning(a, change) && schedule.IsRunning(b, change)) << "no gap, and no overlap";
    // The -28 brings the cycle length to zero. Nothing runs then, and the length must not be
    // divided by.
    schedule.Add({Relative, {}, -28});
    EXPECT_FALSE(schedule.IsRunning(a, now)) << "a cycle of no days";
}

}  // namespace Zelk
