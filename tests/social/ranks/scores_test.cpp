/*
 * Checks the ranking rules on hand-made rows, without starting a game. Leaderboard rows go through
 * FilteredScoresData, which merges the own score in and later moves it up, while payout rules and
 * the strips around a level are tried on their own. Boards are compared as the short strings of
 * RowsOf, so a failure shows ranks, scores and the own row together.
 */
#include "social/ranks/boards/Scores.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include "protocol/backend/Leaderboards.h"
#include "social/ranks/boards/WeeklyPayouts.h"
#include "social/ranks/strips/LeaderboardResultFilter.h"

namespace Zelk {
namespace {

// Rows as "rank:score", the own one with a star.
std::string RowsOf(const FilteredScoresData& data) {
    std::string rows;
    for (const Score& score : data.GetScores())
        rows += fmt::format("{}:{}{} ", score.Position, score.Trophies, score.IsOwnPlayer ? "*" : "");
    return rows;
}

FilteredScoresData BoardWith(const std::vector<std::pair<int, int>>& rows, const std::string& ownUid, int ownTrophies) {
    BCPlayerLeaderboardData board;
    // The id of a row is its rank as text, so the own uid "2" claims the row of rank 2, while "me"
    // matches none.
    for (const auto& [rank, score] : rows) board.Leaderboard.push_back({std::to_string(rank), rank, "", score});
    FilteredScoresData data;
    data.Take(board, {.Uid = ownUid, .Trophies = ownTrophies, .IsOwnPlayer = true});
    return data;
}

TEST(Scores, TheOwnRowIsNeverBehindThisDeviceAndNeverMissing) {
    // The device's 95 replaces the board's 90. An unlisted 40 is added behind rank 2 as rank 3,
    // but an unlisted 0 gets no row.
    EXPECT_EQ(RowsOf(BoardWith({{1, 100}, {2, 90}}, "2", 95)), "1:100 2:95* ");
    EXPECT_EQ(RowsOf(BoardWith({{1, 100}, {2, 90}}, "me", 40)), "1:100 2:90 3:40* ");
    EXPECT_EQ(RowsOf(BoardWith({{1, 100}, {2, 90}}, "me", 0)), "1:100 2:90 ");
}

TEST(Scores, AClimbKeepsTheTrueRanksAcrossAGapAndCanBePlayedBack) {
    FilteredScoresData data = BoardWith({{1, 100}, {500, 40}, {501, 30}, {502, 10}, {503, 5}}, "502", 10);
    data.RaiseOwnScore(30, "", "");
    EXPECT_EQ(data.UserPosition, 502) << "drawing level passes nobody";
    // 50 passes 30 and 40, so the own row takes rank 500 and the two others slide to 501 and 502.
    // BeforeClimbing(2) undoes two steps but keeps the new score; 99 stops at the last index, 4,
    // and -3 at the present one, 1.
    data.RaiseOwnScore(50, "", "");
    EXPECT_EQ(RowsOf(data), "1:100 500:50* 501:40 502:30 503:5 ");
    EXPECT_EQ(RowsOf(data.BeforeClimbing(2)), "1:100 500:40 501:30 502:50* 503:5 ");
    EXPECT_EQ(data.BeforeClimbing(99).OwnIndex(), 4);
    EXPECT_EQ(data.BeforeClimbing(-3).OwnIndex(), 1);
}

TEST(WeeklyPayouts, OneRankBeatsARangeAndTheFirstRangeALaterOne) {
    const auto rule = [](int coins, BCRank rank) { return BCPayoutRule{BCRewards{{{"regular", coins}}}, rank}; };
    WeeklyPayouts payouts;
    // Amounts are multiplied by 10. Rank 2 fits three rules and the exact one pays 30; rank 3 fits
    // both ranges and the first pays 10; ranks 4 and 5 reach only the second, 20.
    payouts.UpdateRewards(
        {rule(1, {.RankUpTo = 3}), rule(2, {.RankUpTo = 5}), rule(3, {.RankAbs = 2}), rule(4, {.RankAbs = INT_MAX})},
        10);
    std::vector<int> coins;
    for (int rank = 0; rank <= 6; rank++) coins.push_back(payouts.GetRewardFor(rank)["regular"]);
    EXPECT_THAT(coins, testing::ElementsAre(0, 10, 30, 10, 20, 20, 0));
}

TEST(LeaderboardStrips, TheyHoldThePlayerAndTenOthers) {
    LeaderboardResultFilter::Items rows;
    for (int i = 0; i < 16; i++) rows.push_back({"", 1000 - i, "", std::to_string(i), i + 1});
    LeaderboardResultFilter filter{"12", "You", {"0"}, true};
    const auto before = filter.BeforeLevel(rows);
    ASSERT_EQ(before.size(), 11u);
    EXPECT_EQ(before[0].Name, "You");

    base::Random random(1);
    // With 500 points the player lands right behind friend "0", and the next row is rescored to
    // between 50 and 105 points below the player.
    const auto after = filter.AfterLevel(rows, 500, random);
    ASSERT_EQ(after.size(), 11u);
    EXPECT_EQ(std::pair(after[0].Score, after[1].Name), std::pair(1000, std::string("You"))) << "a friend keeps theirs";
    EXPECT_THAT(after[2].Score, testing::AllOf(testing::Ge(395), testing::Le(450)));
    EXPECT_EQ(after[10].Rank, 11);

    for (LeaderboardItem& row : rows) row.Score = 0;
    EXPECT_EQ(filter.AfterLevel(rows, 500, random).back().Score, 0);
}

}  // namespace
}  // namespace Zelk
