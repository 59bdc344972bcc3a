/*
 * Plays wins, lost connections and changes of the clock against the leaderboards, and checks
 * ranks, weekly trophies and prizes. LeaderboardManager holds the boards that Reload fetches, and
 * WeeklyLeaderboardManager holds the score, the streak and the state of the week. A week with
 * trophies runs until the clock passes its end, then waits until its result is seen and the prize
 * collected, and after that the next one becomes active. Much of what follows is about trophies or
 * clock changes that fall into the time between.
 */
#include "core/device/ResetPlayer.h"
#include "level/LevelFixture.h"
#include "player/profile/Profile.h"
#include "social/ranks/boards/LeaderboardManager.h"
#include "social/ranks/boards/WeeklyLeaderboardManager.h"
#include "social/ranks/strips/SocialCardsPanel.h"
#include "social/settings/TrophiesValidator.h"
#include "support/game/PaidOnce.h"

namespace Zelk {
namespace {

class RanksTest : public LevelFixture {
protected:
    LeaderboardManager& Boards() { return *Service<LeaderboardManager>(); }
    WeeklyLeaderboardManager& Week() { return *Service<WeeklyLeaderboardManager>(); }
    // False means that the data has not come within the time allowed, so callers assert it before
    // they read a board.
    bool Reload() {
        const auto fetch = Boards().ReloadAllData(true);
        return WaitUntil([&] { return fetch.IsDone(); }, 5);
    }
    void SetOnline(bool isOnline) {
        Network::IsOnline = isOnline;
        // The game notices the change of network some frames later, and steps taken before that
        // would still meet the old state. A failure here ends this function but not the test that
        // called it.
        ASSERT_TRUE(WaitUntil([&] { return Connectivity::Reachable == isOnline; }));
    }
    void Win(int level) { Play(fmt::format("level {}; board; moves 2; done; play 1; until Go/Next", level)); }
};

TEST_F(RanksTest, AWinClimbsTheBoardsAndTheyOutliveTheConnection) {
    StartFrom(19);
    ASSERT_TRUE(Reload());
    // Marks the present ranks as seen, so that the notifications and the delta below come from the
    // win alone.
    for (const LeaderboardFilter category : LeaderboardFilterTypes::All) Boards().MarkAsSeen(category);
    const int before = Boards().GetOwnPlayerRankPosition(LeaderboardFilter::PlayersWorld);
    Win(19);
    ASSERT_TRUE(Reload());
    const int after = Boards().GetOwnPlayerRankPosition(LeaderboardFilter::PlayersWorld);
    // A smaller number is a better place. Going from 40 to 35, for example, has to give a delta of
    // 5.
    EXPECT_LT(after, before);
    EXPECT_GT(Boards().GetCategoryBasedOnNotifications().second, 0);
    EXPECT_EQ(Boards().TakeDelta(LeaderboardFilter::PlayersWorld), before - after);
    ValidateTrophies(launcher->Game().WidestContext(), true);
    EXPECT_EQ(Service<Profile>()->Trophies(), 19);

    // Offline before the restart, so the boards found afterwards must come from what the device
    // has kept.
    Network::IsOnline = false;
    Play("restart; wait 2");
    for (const LeaderboardFilter category : LeaderboardFilterTypes::All) EXPECT_TRUE(Boards().HasData(category));
    EXPECT_EQ(Boards().GetOwnPlayerRankPosition(LeaderboardFilter::PlayersWorld), after);

    // Resetting the local player has to remove the kept boards too.
    Service<ResetPlayer>()->ResetLocalPlayer();
    Play("restart; wait 2");
    for (const LeaderboardFilter category : LeaderboardFilterTypes::All) EXPECT_FALSE(Boards().HasData(category));
}

TEST_F(RanksTest, TrophiesThatTheServerDoesNotKnowYetCountForThePlace) {
    StartFrom(12);
    // Set in the profile alone, without a win that would be reported. The board must take this
    // number for the player and still be in falling order.
    Service<Profile>()->SetTrophies(19, 80);
    ASSERT_TRUE(Reload());
    for (const LeaderboardFilter category : {LeaderboardFilter::PlayersWorld, LeaderboardFilter::PlayersCountry}) {
        const FilteredScoresData& board = Boards().GetFilteredScoresData(category);
        EXPECT_EQ(board.UserTrophies, 19);
        EXPECT_TRUE(std::ranges::is_sorted(board.GetScores(), std::greater(), &Score::Trophies));
    }
}

TEST_F(RanksTest, AfterAWinThePlayerStandsAmongTenOthersWithTheirPoints) {
    StartFrom(19);
    ASSERT_TRUE(Reload());
    Win(19);
    ASSERT_TRUE(WaitUntil([&] { return IsShown("Strip/Left") && IsShown("Strip/Own"); }, 5));
    const auto& strip = *scene.FindComponent<SocialCardsPanel>()->Owner().Find("Content/Strip");
    // The ten others may be spread unevenly over the two sides, depending on the player's place,
    // so the sides are added up.
    EXPECT_EQ(strip.Find("Left")->Children().size() + strip.Find("Right")->Children().size(), 10u);
    EXPECT_EQ(TextOf("Strip/Own/Score"), TextOf("Triumph/Score"));
}

TEST_F(RanksTest, WinsInARowBringMoreAReplayChangesNothingAndALossEndsThat) {
    StartFrom(12);
    ASSERT_TRUE(Reload());
    // A reference to the live state: the streak is set through it here and read from it again
    // after the win.
    auto& state = *Service<IPlayerManager>()->Player()->PlayerDO().WeeklyLeaderboardState;
    state.MultiplierStreak = 2;
    const int before = Week().WeeklyTrophiesScore();
    Win(12);
    // With a streak of 2 the win brings two trophies, and the streak grows to 3.
    EXPECT_EQ(std::pair(Week().WeeklyTrophiesScore() - before, state.MultiplierStreak), std::pair(2, 3));

    // Level 3 was passed long before the start at 12, so this is a replay.
    Win(3);
    EXPECT_EQ(Week().Streak().Multiplier(false), 2);
    // Leaving a level after a move counts as a loss and brings the multiplier back to 1.
    Play("level 13; board; play 1; back; push Content/Leave; push Content/Quit; wait 4");
    EXPECT_EQ(Week().Streak().Multiplier(false), 1);
}

TEST_F(RanksTest, TrophiesWonOfflineArriveAndAWeekNeverEndsWithoutItsFinalBoard) {
    StartFrom(12);
    ASSERT_TRUE(Reload());
    SetOnline(false);
    Week().AddTrophies(400);
    // The connection is gone, so this place is worked out on the device from the trophies just
    // added.
    EXPECT_EQ(Boards().GetOwnPlayerRankPosition(LeaderboardFilter::PlayersWeekly), 1);
    SetOnline(true);
    // Time for the trophies to reach the server before the connection is cut again.
    Wait(5);

    SetOnline(false);
    Play("days 7");
    const int64_t coins = Coins();
    SetOnline(true);
    ASSERT_TRUE(WaitUntil([&] { return Week().Status() == WeeklyLeaderboardStatus::Ended; }));
    // Asked to end the week before its result has been shown, the manager must change neither the
    // state nor the coins.
    Week().EndCurrentWeeklyLeaderboard();
    EXPECT_EQ(std::pair(Week().Status(), Coins()), std::pair(WeeklyLeaderboardStatus::Ended, coins));

    // The prize is paid on the way through the result of the week, after a restart, and the next
    // week then starts at zero.
    Play("restart; wait 3; push Bar/Ranks; wait 1; push Tabs/Week; wait 1; push Body/Gift; until Prizes/Bubble/Plate");
    Play("push Panel/Close; wait 1; expect Content/Place 1st place");
    EXPECT_EQ(Coins(), coins + 1000);
    EXPECT_TRUE(WaitUntil([&] { return Week().Status() == WeeklyLeaderboardStatus::Active; }, 5));
    EXPECT_EQ(Week().WeeklyTrophiesScore(), 0);
}

TEST_F(RanksTest, TrophiesThatArriveAfterTheEndOfTheirWeekCount) {
    StartFrom(12);
    ASSERT_TRUE(Reload());
    SetOnline(false);
    Week().AddTrophies(400);
    // Unlike in the test above, the week runs out before the connection returns, so the server
    // hears of the 400 trophies too late and still has to rank them.
    Play("days 7");
    SetOnline(true);
    const int64_t coins = Coins();
    ASSERT_TRUE(Reload());
    Play("push Bar/Ranks; push Tabs/Week; wait 1; push Panel/Close; wait 1; expect Content/Place 1st place");
    EXPECT_EQ(Coins(), coins + 1000);
}

TEST_F(RanksTest, AnOpenWindowFollowsTheClockOverTheEndOfTheWeekAndBack) {
    // Ten minutes before the week ends. A step of 0.01 days is 14.4 minutes, enough to cross
    // midnight and to come back again.
    Play("date 2026-05-10T23:50");
    StartFrom(12);
    ASSERT_TRUE(Reload());
    // The window is opened first and then stays open, so its hint has to change by itself, even
    // while offline.
    Play("cups 60; wait 1; push Bar/Ranks; push Tabs/Week; wait 1; offline; wait 1; days 0.01; wait 2");
    Play("expect Week/Hint The week is over; online; wait 4; days -0.01; wait 2; expect Week/Hint Each new level");
    Play("days 0.01; wait 2; expect Week/Hint The week is over");
}

TEST_F(RanksTest, TheNextWeekGoesOnAfterAClockThatWasSetBackToThePaidOne) {
    Play("date 2026-05-10T23:50");
    StartFrom(12);
    ASSERT_TRUE(Reload());
    Play("cups 60; wait 1; days 0.01; wait 3; push Bar/Ranks; push Tabs/Week; wait 1; push Panel/Close; push "
         "Content/Go");
    // The prize is taken and the new week has 5 trophies. Going back by 0.02 days, almost 29
    // minutes, leads into the week that was already paid.
    Play("push Reward/Collect; wait 5; cups 5; wait 2; days -0.02; wait 3");
    EXPECT_NE(Week().Status(), WeeklyLeaderboardStatus::Active);
    Play("days 0.02; wait 3");
    // The trophies of the new week must have survived the trip back.
    EXPECT_EQ(std::pair(Week().Status(), Week().WeeklyTrophiesScore()), std::pair(WeeklyLeaderboardStatus::Active, 5));
}

TEST_F(RanksTest, WhatIsWonBeforeTheLastWeekIsClosedCountsForTheNext) {
    Play("date 2026-05-10T23:50");
    StartFrom(12);
    ASSERT_TRUE(Reload());
    // The old week is over but not yet closed. Two trophies come online and three offline, and
    // together they make the 5 of the next week.
    Play("cups 60; wait 1; days 0.01; wait 3; cups 2; offline; wait 1; cups 3; online; wait 3");
    Play("push Bar/Ranks; push Tabs/Week; wait 1; expect Week/Hint The week is over");
    Play("push Panel/Close; push Content/Go; push Reward/Collect; wait 5");
    EXPECT_EQ(std::pair(Week().Status(), Week().WeeklyTrophiesScore()), std::pair(WeeklyLeaderboardStatus::Active, 5));
}

TEST_F(RanksTest, WinsBeforeAndAfterTheLastWeekIsClosedMakeOneRow) {
    Play("date 2026-05-07T12:00");
    StartFrom(12);
    // Four days lead from Thursday into the following week, with the old one still waiting to be
    // closed.
    Play("cups 60; wait 2; days 4; wait 3");
    for (int level : {12, 13, 14}) Win(level);
    Play("restart; wait 3; push Bar/Ranks; push Tabs/Week; wait 1; push Panel/Close; push Content/Go; "
         "push Reward/Collect; wait 5");
    for (int level : {15, 16}) Win(level);
    // The multiplier grows at every second win, giving 9 in all. If closing the old week broke the
    // streak, the last two wins would bring less.
    EXPECT_EQ(Week().WeeklyTrophiesScore(), 1 + 1 + 2 + 2 + 3);
}

TEST_F(RanksTest, ANewcomersPrizeIsShownAtHisFirstReturn) {
    Play("date 2026-05-07T12:00");
    StartFrom(12);
    // After the restart nothing is pushed before the wait for the hint, so the window with the
    // result must open by itself.
    Play("cups 60; wait 2; days 4; popups on; restart; until Week/Hint; expect Week/Hint The week is over; "
         "push Panel/Close; push Content/Go; push Reward/Collect");
}

TEST_F(RanksTest, AWeekThatIsOverBeforeTheRanksOpenEndsByItself) {
    Play("date 2026-05-07T12:00");
    StartFrom(8);
    // At level 8 the script has no way to collect, and it pushes nothing. The week must make room
    // for the next one without help.
    Play("cups 15; wait 2; days 4; restart; wait 5");
    EXPECT_EQ(std::pair(Week().Status(), Week().WeeklyTrophiesScore()), std::pair(WeeklyLeaderboardStatus::Active, 0));
}

TEST_F(RanksTest, EachOfTwoWeeksThatNobodyHasLookedAtPays) {
    Play("date 2026-05-07T12:00");
    StartFrom(35);
    // The second 400 trophies are won while the first week is still unclosed, and seven more days
    // end their week as well. Two results are then waiting.
    Play("cups 400; wait 2; days 4; wait 2; cups 400; wait 2; days 7; wait 3");
    // The same taps have to work twice: collecting the first prize brings up the second result,
    // again with a first place.
    for (int week = 0; week < 2; ++week) {
        Play("push Bar/Ranks; push Tabs/Week; wait 1; push Panel/Close; wait 1; expect Content/Place 1st place");
        Play("push Content/Go; push Reward/Collect; wait 5");
    }
}

TEST_F(RanksTest, AWeekWithoutATrophyMakesRoomForTheNext) {
    StartFrom(12);
    ASSERT_TRUE(Reload());
    // First a week passes while the game runs, then two more pass before a restart. With no
    // trophies there is nothing to collect, so the next week must become active without a tap.
    for (const char* pause : {"days 7; wait 3", "days 14; restart; wait 3"}) {
        Play(pause);
        ASSERT_TRUE(WaitUntil([&] { return Week().Status() == WeeklyLeaderboardStatus::Active; }, 5)) << pause;
    }
    Win(12);
    EXPECT_EQ(Week().WeeklyTrophiesScore(), 1);
}

TEST_F(RanksTest, AProfileCardWearsACrownOnlyOnThePodium) {
    Start();
    auto& view = engine::Asset<engine::Template>("ranks/ProfileCard")->Instantiate(&Screens().Owner());
    auto& card = *view.GetComponent<ProfileCardWidget>();
    // The own card shows the total passed in, 12480, and not the 900 of its entry. The second card
    // below is not the player's and shows the 900.
    card.Setup({"", 900, "<b>Ann", "ann", 2}, true, 12480);
    EXPECT_TRUE(view.Find("Crown")->Active());
    EXPECT_EQ(view.Find("Score")->GetComponent<engine::Label>()->text, "12 480");
    // The same view is filled again, so the crown of the second place must not remain for the
    // fourth.
    card.Clear();
    card.Setup({"", 900, "Bob", "bob", 4}, false, 12480);
    EXPECT_FALSE(view.Find("Crown")->Active());
    EXPECT_EQ(view.Find("Score")->GetComponent<engine::Label>()->text, "900");
}

// The setup below wins 400 trophies, so a score of zero means that the prize was collected and the
// next week has begun.
bool HasLeftTheWeek(IContext& context) {
    return context.Resolve<WeeklyLeaderboardManager>()->WeeklyTrophiesScore() == 0;
}

}  // namespace

INSTANTIATE_TEST_SUITE_P(Ranks, PaidOnce,
                         testing::Values(RewardFlow{
                             .name = "WeeklyPrize",
                             .setUp = "from 12; wait 2; cups 400; wait 2; days 7; wait 2",
                             .steps = "wait 2; push Bar/Ranks; wait 1; push Panel/Close; wait 1; push Content/Go; "
                                      "wait 1; push Reward/Collect; wait 3",
                             .isCollected = HasLeftTheWeek}),
                         PaidOnce::NameOf);

}  // namespace Zelk
