/*
 * Checks that moments are written in UTC and that weighted picks keep to their range and
 * proportions.
 */
#include "core/collections/WeightedNumber.h"
#include "core/time/CalendarText.h"

#include <gtest/gtest.h>

#include <map>

namespace Zelk {

TEST(CalendarText, AMomentIsWrittenInUtcWhateverTheZone) {
    using namespace std::chrono_literals;
    // Minus 210 minutes is -12600 seconds. The offset is reported but must not shift the text, and
    // the 999 ms are cut off, not rounded up to second 10.
    base::Clock::SetZone(-210min);
    const base::Moment moment = std::chrono::sys_days(2024y / 3 / 5) + 14h + 7min + 9s + 999ms;
    EXPECT_EQ(ToUniversalIso8601(moment), "2024-03-05T14:07:09Z");
    EXPECT_EQ(GetTimeZoneOffset(), -12600);
    base::Clock::Reset();
}

TEST(WeightedNumber, OnlyNumbersInRangeComeAndAsOftenAsTheyWeigh) {
    // 5 lies outside the range and the weight of 3 is too small to count. That leaves 0.5 against
    // 0.25, so 1 should come in two thirds of 3000 draws, about 2000.
    const std::map<int, float> weights{{1, 0.5f}, {2, 0.25f}, {3, 0.009f}, {5, 1}};
    base::Random random(1);
    std::map<int, int> counts;
    for (int i = 0; i < 3000; i++) counts[GetRandomWeightedNumber(1, 3, weights, {}, random)]++;
    EXPECT_EQ(counts.size(), 2u);
    EXPECT_NEAR(counts[1], 2000, 100);

    std::string complaint;
    // With no weight in the range, the lower bound is returned and the callback is told why.
    EXPECT_EQ(GetRandomWeightedNumber(6, 7, weights, [&](const std::string& text) { complaint = text; }), 6);
    EXPECT_EQ(complaint, "Weights numbers are out of range [6, 7]");
}

}  // namespace Zelk
