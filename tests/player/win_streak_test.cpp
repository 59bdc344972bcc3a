/*
 * Checks which score multiplier a win streak earns and how an attempt changes the stored streak.
 */
#include "player/WinStreak.h"

#include "player/schema/GameEventRecords.h"

#include <gtest/gtest.h>

namespace Zelk {

TEST(WinStreak, TakesTheMultiplierOfTheLongestStreakReached) {
    ScoreMultipliers table;
    EXPECT_EQ(GetScoreMultiplier(4, table), 1);
    table[5] = 3;
    table[2] = 2;
    // No wins at all still get the multiplier of the smallest key, 2, while 4 wins fall back to
    // that key.
    for (const auto& [wins, multiplier] : {std::pair{0, 2}, {2, 2}, {4, 2}, {5, 3}, {90, 3}}) {
        EXPECT_EQ(GetScoreMultiplier(wins, table), multiplier) << wins;
    }
}

TEST(WinStreak, IsBrokenFromTheFirstMoveUntilTheWin) {
    ScoreMultipliers table;
    table[0] = 1;
    table[2] = 4;
    PBGame::PBGameEventState state;
    state.MultiplierStreak = 2;
    const WinStreak streak(table, &state);
    // Counted as failed in advance; the win takes that back and lengthens the streak to 3.
    streak.IncrementFailedAttempt();
    EXPECT_EQ(streak.Multiplier(true), 4);
    EXPECT_EQ(streak.Multiplier(false), 1);
    streak.DecrementFailedAttempt();
    EXPECT_EQ(state.MultiplierStreak, 3);
    EXPECT_EQ(state.FailedAttempts, 0);
}

}  // namespace Zelk
