/*
 * Checks how PromotionSchedule turns a list of weekdays into the cycle that holds at a given
 * moment. All times are seconds since the epoch in UTC, built from days of one month that begins
 * on a Monday, so the 5th is a Friday.
 */
#include "base/Days.h"
#include "store/promotions/PromotionSchedule.h"

#include <gtest/gtest.h>

namespace Zelk {
namespace {

// In June 2026, whose first day is a Monday.
double June(int day, int hour) {
    using namespace std::chrono;
    return double(sys_seconds(sys_days(2026y / 6 / day) + hours(hour)).time_since_epoch().count());
}

UnifiedPromotionConfig Weekly(std::string days, bool isLocal = false) {
    UnifiedPromotionConfig row;
    row.WeeklySchedule = std::move(days);
    // The hours matter most here: a cycle opens at 10 on its first day and closes at 18 on its
    // last, within the years 2024 to 2090.
    row.StartTime = {.Day = 1, .Month = 1, .Year = 2024, .Hour = 10, .UseLocalTime = isLocal};
    row.EndTime = {.Day = 1, .Month = 1, .Year = 2090, .Hour = 18, .UseLocalTime = isLocal};
    return row;
}

TEST(PromotionSchedule, TheCurrentCycleIsTheFirstWeekThatHasNotEnded) {
    // On Monday the 8th at 19 the Friday to Monday cycle closed an hour ago, so the next runs from
    // the 12th to the 15th and has not started. A single Saturday lasts until the following
    // Saturday at 18, and an unknown day name counts as Sunday.
    const struct {
        const char* days;
        double now, start, end;
    } cases[] = {
        {"Friday, monday", June(6, 12), June(5, 10), June(8, 18)},
        {"Friday,Monday", June(8, 12), June(5, 10), June(8, 18)},
        {"Friday,Monday", June(8, 19), June(12, 10), June(15, 18)},
        {"Saturday", June(9, 0), June(6, 10), June(13, 18)},
        {"Saturday", June(13, 12), June(6, 10), June(13, 18)},
        {"Monday,Wednesday,Friday", June(9, 0), June(8, 10), June(12, 18)},
        {"Someday,Tuesday", June(8, 0), June(7, 10), June(9, 18)},
    };
    for (const auto& [days, now, start, end] : cases) {
        const PromotionSchedule schedule(Weekly(days));
        EXPECT_EQ(schedule.CurrentCycle(now)->start, start) << days;
        EXPECT_EQ(schedule.CurrentCycle(now)->end, end) << days;
        EXPECT_EQ(schedule.HasStarted(now), now >= start) << days;
    }
}

TEST(PromotionSchedule, LocalTimesFollowThePlayersWall) {
    base::Clock::SetZone(std::chrono::hours(9));
    // Sunday at 18 in a zone nine hours ahead is 9 in UTC. The Reset after it keeps the zone from
    // reaching later tests.
    EXPECT_EQ(PromotionSchedule(Weekly("Friday,Sunday", true)).CurrentCycle(June(6, 0))->end, June(7, 9));
    base::Clock::Reset();
}

}  // namespace
}  // namespace Zelk
