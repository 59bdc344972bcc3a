/*
 * Asks for leaderboards as a signed-in player and looks up rows in the reply. The world and
 * country boards go by trophies that a stored save can account for, so a test calls Win before it
 * expects a higher score. The weekly board goes by posted trophies instead. Its weeks are told
 * apart by their end in milliseconds, which Board and Post pass on, and 0 means the current week.
 */
#include "protocol/backend/Leaderboards.h"

#include "config/tables/System.h"
#include "server/tables/GameTables.h"
#include "support/server/Serving.h"

namespace Zelk::server {
namespace {

class LeaderboardsTest : public Serving {
protected:
    BCPlayerLeaderboardData Board(const BCAuthData& player, const std::string& category, int64_t joinedEnd = 0) {
        GetLeaderboardsInput input{{category}};
        input.joinedPeriodsParams["weeklyleaderboard"].endTimeOfLastJoinedPeriod = joinedEnd;
        return Ask(player, Backend::GetLeaderboards, input).PlayerLeaderboards[category].value();
    }
    static BCPlayerLeaderboardEntry RowOf(const BCPlayerLeaderboardData& board, const BCAuthData& player) {
        const auto row = std::ranges::find(board.Leaderboard, player.profileId, &BCPlayerLeaderboardEntry::PlayerId);
        // A player without a row yields a default entry, so a score of 0 in these tests can also
        // mean that they are not on the board.
        return row == board.Leaderboard.end() ? BCPlayerLeaderboardEntry() : *row;
    }
    // `trophies` is what this post adds and `total` the week's sum including it, which lets a
    // repeated post be told from a new one. Without a weekEnd the field is left out altogether.
    void Post(const BCAuthData& player, int trophies, int total, int64_t weekEnd = 0) {
        const std::string week = weekEnd == 0 ? "" : fmt::format(R"(,"weekEnd":{})", weekEnd);
        Ask(player, Backend::PostScoreToLeaderboard, "weeklyleaderboard", trophies,
            RawJson{fmt::format(R"({{"total":{}{}}})", total, week)});
    }
};

TEST_F(LeaderboardsTest, APlayerFarDownHasTheirTrueRankAndSomebodyToPass) {
    const BCAuthData player = SignInWith("ann", 2);
    const BCPlayerLeaderboardData board = Board(player, "PlayersWorld");
    const int rank = RowOf(board, player).Rank;
    EXPECT_GT(rank, 100);
    EXPECT_GT(board.Leaderboard.back().Rank, rank);
    EXPECT_TRUE(std::ranges::is_sorted(board.Leaderboard, std::greater(), &BCPlayerLeaderboardEntry::Score));

    // The public profile only claims 16 trophies, so the rank must not move until Win has brought
    // the save.
    Ask(player, Backend::UpdatePublicProfile, RawJson{R"({"new_trophies": 16})"});
    EXPECT_EQ(RowOf(Board(player, "PlayersWorld"), player).Rank, rank) << "before the save that has won them";
    Win(player, 16);
    EXPECT_LT(RowOf(Board(player, "PlayersWorld"), player).Rank, rank);
}

TEST_F(LeaderboardsTest, TheCountryIsAPartOfTheWorldInTheSameOrder) {
    const BCAuthData player = SignInWith("ann", 70);
    std::vector<std::string> world, country;
    for (const auto& row : Board(player, "PlayersWorld").Leaderboard) {
        if (row.SummaryFriendData->Country.View() == "DE") world.push_back(row.PlayerId);
    }
    for (const auto& row : Board(player, "PlayersCountry").Leaderboard) country.push_back(row.PlayerId);
    // Two empty lists would be equal too, so the world board must supply enough rows. The country
    // board is then cut to that length, as it may reach further down.
    ASSERT_GT(world.size(), 20u);
    country.resize(world.size());
    EXPECT_EQ(world, country);
}

TEST_F(LeaderboardsTest, AGuestWhoHasSignedInStandsThereOnce) {
    SignIn("old");
    // One account is new and the other already exists. Either way the 70 must pass to the
    // account's profile and the guest's own row must vanish.
    for (const char* account : {"new", "old"}) {
        const BCAuthData guest = SignInWith("guest", 70);
        EXPECT_EQ(RowOf(Board(guest, "PlayersWorld"), guest).Score, 70);
        const BCAuthData player = SignInWith(account, 70, R"("uid": "guest",)");
        const BCPlayerLeaderboardData board = Board(player, "PlayersWorld");
        EXPECT_EQ(RowOf(board, player).Score, 70);
        EXPECT_EQ(RowOf(board, guest).Score, 0);
    }
}

TEST_F(LeaderboardsTest, NobodyStandsHigherThanTheirSaveCanHaveWon) {
    const BCAuthData boaster = SignIn("eve", 99'999, R"({"new_trophies": 99999})");
    const auto score = [&] { return RowOf(Board(boaster, "PlayersWorld"), boaster).Score; };
    EXPECT_EQ(score(), 0);
    // The level is claimed again, this time with a text that is no save, and still earns nothing.
    Ask(boaster, Backend::SaveGame, 99'999, "no save");
    EXPECT_EQ(score(), 0);
    Win(boaster, 9'999);
    int lastLevel = 0;
    // The limit is read from the server's own tables, so the test follows when the number of
    // levels changes.
    Do([&](Call& call) { lastLevel = GameTables::Of(call).GetDefault<SystemConfig>()->MaxProgressionLevel; });
    EXPECT_EQ(score(), lastLevel);
    EXPECT_THROW(Win(boaster, 99'999), BackendError) << "no game has a save of that size";
    EXPECT_EQ(score(), lastLevel);
}

TEST_F(LeaderboardsTest, AWeekAddsEachPostOnceAndIsFrozenAtItsEnd) {
    const BCAuthData player = SignIn("ann");
    const std::vector<std::string> ids{"weeklyleaderboard"};
    const int64_t end = Ask(player, Backend::GetLeaderboardConfig, ids)[ids[0]].CurrentPeriod->EndingAt;
    EXPECT_EQ(RowOf(Board(player, "PlayersWeekly", end), player).Rank, 100) << "nothing won is the last place";
    Post(player, 2, 2);
    Post(player, 3, 5);
    // The same total of 5 arrives twice, as after a lost reply, and must count once.
    Post(player, 3, 5);
    EXPECT_TRUE(RefusalOf(player, Backend::PostScoreToLeaderboard, "weeklyleaderboard", -4, RawJson{}));

    const auto scoresOf = [](const BCPlayerLeaderboardData& board) {
        std::vector<std::pair<std::string, int>> scores;
        for (const auto& row : board.Leaderboard) scores.emplace_back(row.PlayerId, row.Score);
        return scores;
    };
    // What was won in time counts until its player has seen the end.
    now = base::Moment(std::chrono::milliseconds(end));
    // The week's total is now 9, so the board has to show 9 and not 5 + 9 = 14.
    Post(SignIn("ann"), 9, 9, end);
    const BCPlayerLeaderboardData ended = Board(SignIn("ann"), "PlayersWeekly", end);
    EXPECT_EQ(RowOf(ended, player).Score, 9);
    // The board read above has shown the player the end, so this post is too late, and the next
    // one names an end that no week has. The comparison further down proves that neither changed
    // anything.
    Post(SignIn("ann"), 20, 20, end);
    Post(SignIn("ann"), 20, 20, end + 1);
    EXPECT_FALSE(ended.PayoutRules.empty());

    now += std::chrono::days(20);
    const BCAuthData later = SignIn("ann");
    Post(later, 7, 7);
    EXPECT_EQ(scoresOf(Board(later, "PlayersWeekly", end)), scoresOf(ended));
    EXPECT_EQ(RowOf(Board(later, "PlayersWeekly"), player).Score, 7);
    EXPECT_TRUE(Board(later, "PlayersWeekly", end + 1).PeriodNotFound);
}

}  // namespace
}  // namespace Zelk::server
