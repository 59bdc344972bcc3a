/*
 * Checks local days and times against UTC, the simulated clock with its stopwatch and server time,
 * the call stacks that log listeners see, and number formatting. The clock tests set a date with
 * `Clock::Simulate`, advance it through `Frame::Step` and compare exact moments. Zone and clock
 * are shared by the whole process, so the tests put them back at their end.
 */
#include "base/Days.h"
#include "base/Format.h"
#include "base/Frame.h"
#include "base/Stack.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

using namespace base;
using namespace std::chrono;

TEST(Days, FollowTheWallOfTheDevice) {
    const Day first = 2026y / 5 / 1;
    Clock::SetZone(-5h);
    EXPECT_EQ(UtcDay(first + 2h), first);
    EXPECT_EQ(LocalDay(first + 2h), first - days(1));
    EXPECT_EQ(LocalTimeOfDay(first + 2h), 21h);
    // Two hours into the UTC day it is 21:00 at UTC-5, so the latest 22:00 was the evening before,
    // at 03:00 UTC. An hour later it is exactly 22:00, and that moment itself counts.
    EXPECT_EQ(LatestLocal(22h, first + 2h), first - days(1) + 3h);
    EXPECT_EQ(LatestLocal(22h, first + 3h), first + 3h);
    Clock::Reset();
}

TEST(Days, KnowSummerTime) {
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);  // as for somebody who has travelled there with the game open
    const Day change = 2026y / 3 / 29;
    // 22:00 is 21:00 UTC on the evening before the change and 20:00 UTC on the evening after it,
    // so the offset must be that of the evening found.
    EXPECT_EQ(LatestLocal(22h, change + 12h), change - days(1) + 21h);
    EXPECT_EQ(LatestLocal(22h, change + 23h), change + 20h);
    setenv("TZ", "UTC", 1);
}

TEST(Clock, AnotherDateSetsNeitherStopwatchNorServerBack) {
    const Moment day = Day(2026y / 5 / 1);
    Clock::Reset();
    Clock::Simulate(day + 100h);
    Clock::SetServerTime(day + 7h);
    Frame::Step(2);
    Clock::Simulate(day + 1h);
    Frame::Step(1);
    EXPECT_EQ(Clock::Stopwatch(), 3);
    EXPECT_EQ(Clock::Now(), day + 1h + 1s);
    EXPECT_EQ(Clock::ServerNow(), day + 7h + 3s);
    Clock::Reset();
}

TEST(Clock, GoesOnFromWhatItKnowsWhileTheBatteryIsEmpty) {
    const Moment saved = Day(2026y / 5 / 1), emptyBattery{5min};
    Clock::Reset();
    Clock::Simulate(emptyBattery);
    EXPECT_EQ(Clock::Now(), Clock::FirstRelease);
    Frame::Step(2);
    Clock::GoOnFrom(saved);
    // An older date does not set the clock back, and the two seconds stepped before the first call
    // are not added: what remains is `saved` plus three seconds.
    Clock::GoOnFrom(saved - 24h);
    Frame::Step(3);
    EXPECT_EQ(Clock::Now(), saved + 3s);

    Clock::SetServerTime(saved + 48h);
    Clock::SetServerTime(emptyBattery);  // its machine has no date either
    EXPECT_EQ(Clock::ServerNow(), saved + 48h);
    EXPECT_EQ(Clock::Now(), saved + 48h);

    Clock::Simulate(saved + 1h);
    Clock::GoOnFrom(saved + 72h);
    EXPECT_EQ(Clock::Now(), saved + 1h) << "a date that may be right counts, also an earlier one";
    Clock::Simulate(emptyBattery);
    Frame::Step(4);
    EXPECT_EQ(Clock::Now(), saved + 48h + 4s) << "the server knows best";
    Clock::Reset();
}

TEST(Log, AListenerCanTellWhoLogged) {
    std::string stack;
    const int listener = ListenToLog([&](const LogLine&) { stack = StackText(); });
    LogInfo("here");
    StopListening(listener);
    EXPECT_THAT(stack, testing::HasSubstr("base::Log("));
    EXPECT_THAT(stack, testing::HasSubstr("AListenerCanTellWhoLogged"));
}

TEST(Log, ABrokenPromiseTellsWhere) {
    support::ExpectError("the object is gone");
    std::string stack;
    const int listener = ListenToLog([&](const LogLine& line) { stack = line.stack; });
    Guard([] { throw BadCall("the object is gone"); });
    StopListening(listener);
    EXPECT_THAT(stack, testing::HasSubstr("ABrokenPromiseTellsWhere"));
}

TEST(Format, KeepsEveryDigitOfLargeNumbers) {
    // This is 2^53 + 1, which a `double` cannot hold; a detour through floating point would change
    // the last digit.
    EXPECT_EQ(Format("{0:N0} {0:D} {0:#,##0 coins in the whole world}", 9007199254740993),
              "9,007,199,254,740,993 9007199254740993 9,007,199,254,740,993 coins in the whole world");
}
