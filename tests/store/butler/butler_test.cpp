/*
 * Checks what a winning streak brings at the start of a level and when it is lost. The tests set
 * the streak, enter the board and compare the manager's value and the saved one through Streaks.
 * The first move already takes the streak to 0, and a win or a failed shuffle brings it back.
 */
#include "level/LevelFixture.h"
#include "player/Player.h"
#include "store/butler/ButlerGiftManager.h"

namespace Zelk {

class Butler : public LevelFixture {
protected:
    auto& Stats() { return *Service<IPlayerManager>()->Player()->PlayerDO().Stats; }
    // The manager's value comes first, the saved one second. They can differ: after a fourth win
    // the first stays at 3 while the record says 4.
    std::pair<int, int> Streaks() { return {Service<ButlerGiftManager>()->CurrentStreak(), Stats().ButlerWinStreak}; }
    void Enter(int streak) {
        StartFrom(13);
        Play(fmt::format("streak {}; level 13; board", streak));
        ASSERT_TRUE(WaitUntil([&] { return IsOpen(); }) && Rest());
    }
};

TEST_F(Butler, TheTopTierBringsItsGiftsForNothingAndAWinCountsOn) {
    Enter(3);
    EXPECT_EQ(CountSpecials(), 3);
    EXPECT_EQ(Game()->ExtraMovesAdded(), 2);
    EXPECT_TRUE(WaitUntil([&] { return !IsShown("Globe/Tray"); }, 2));
    EXPECT_EQ(Difference(), "");
    Play("moves 2; done; play 1; until Go/Next");
    EXPECT_EQ(Streaks(), std::pair(3, 4));
    EXPECT_EQ(Stats().ButlerLongestWinStreak, 4);
}

TEST_F(Butler, GiftsWithoutRoomComeOnceAMoveHasMadeSome) {
    StartFrom(13);
    Play("streak 3");
    // Only two tiles are free of ice, and there are three boosters.
    GoToBoard("let I (IceLayerCount=1)\n\n"
              "gI^ bI^ yI^ gI^ bI^ yI^\n"
              "bI  yI  gI  bI  yI  gI\n"
              "yI  gI  bI  yI  gI  bI\n"
              "gI  bI  yI  gI  bI  bI\n"
              "bI  yI  r   bI  yI  gI\n"
              "rI  rI  b   yI  gI  bI\n",
              [](ProgressionLevelConfig& row) { row.Uid = "level13"; });
    EXPECT_EQ(CountSpecials(), 0);
    ASSERT_TRUE(WaitUntil([&] { return !IsShown("Globe/Tray"); }, 5));
    // Until now the three boosters have waited, with the tray gone; this swipe makes the room for
    // them.
    hand.Swipe({2, 1}, {2, 0});
    EXPECT_TRUE(WaitUntil([&] { return IsShown("Globe/Tray"); }, 3)) << "it brings them";
    ASSERT_TRUE(Rest());
    EXPECT_EQ(CountSpecials(), 3);
    EXPECT_TRUE(WaitUntil([&] { return !IsShown("Globe/Tray"); }, 5));
    EXPECT_EQ(Difference(), "");
}

TEST_F(Butler, TheWinThatOpensItDoesNotCountYet) {
    StartFrom(12);
    Play("level 12; board; moves 2; done; play 1; until Go/Next");
    EXPECT_EQ(Streaks(), std::pair(0, 0));
}

TEST_F(Butler, ClosingTheGameAfterAMoveBreaksTheStreak) {
    Enter(2);
    // The wasted move puts the streak at risk, and the restart must not give it back.
    Play("waste 1; wait 1; restart; until Level/Play");
    EXPECT_EQ(Streaks(), std::pair(0, 0));
}

TEST_F(Butler, ABoardThatCannotBeShuffledCostsNothing) {
    Enter(2);
    Play("waste 1");
    // Gone from the first move on, so the (2, 2) below must have been given back.
    EXPECT_EQ(Streaks(), std::pair(0, 0));
    Game()->DebugEnd(LevelOutcome::ShuffleFailed);
    Play("wait 4; back");
    EXPECT_TRUE(WaitUntil([&] { return Streaks() == std::pair(2, 2); }, 10));
}

TEST_F(Butler, LeavingBeforeTheFirstMoveWarnsAndThenBreaksIt) {
    Enter(1);
    const int lives = Lives();
    Play("push Bottom/Menu; push Content/Leave; until Content/Quit");
    // The warning alone changes nothing; only Quit takes the streak, and it costs no life.
    EXPECT_EQ(Streaks(), std::pair(1, 1));
    Play("push Content/Quit");
    ASSERT_TRUE(WaitUntil([&] { return IsOnMap(); }));
    EXPECT_EQ(Streaks(), std::pair(0, 0));
    EXPECT_EQ(Lives(), lives);
}

TEST_F(Butler, TheStartWindowShowsTheStreakAndExplainsIt) {
    StartFrom(13);
    Play("streak 2; push Level/Play; until Streak/Bar; expect Streak/Bar/Text 2 / 3; push OtherRewards/Streak; "
         "until Tier2/Ribbon");
    // A streak of 2 marks the second tier alone.
    EXPECT_FALSE(IsShown("Tier1/Ribbon") || IsShown("Tier3/Ribbon"));
    Play("push Content/Go; gone ButlerGiftInfoModal");
    EXPECT_TRUE(IsModalOpen(ModalsType::LevelStart));
}

}  // namespace Zelk
