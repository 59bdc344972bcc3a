/*
 * Checks the royale's arithmetic directly and then plays rounds through scripts and real boards. A
 * round is joined, each won level raises the current step, and seven wins complete it, while a
 * lost level, a game closed during a level or the end of its time closes it early. A finished
 * round is settled when the player has looked at it, or by ProcessAfterViewing, and the tests do
 * this before they join again. The fixture starts on a date when the event runs, and the clock is
 * moved in fractions of days to pass cooldowns and daily caps.
 */
#include "core/messages/MessageDispatcher.h"
#include "events/royale/RoyaleDraw.h"
#include "events/royale/RoyaleFlows.h"
#include "events/royale/balloon/RoyaleEventBalloonPanel.h"
#include "level/LevelFixture.h"
#include "level/LevelMessages.h"
#include "support/game/PaidOnce.h"

namespace Zelk {

TEST(RoyaleNumbers, HalvesGoToTheEvenNeighbour) {
    // 10000 / 32 is 312.5, and the half goes to the even 312. 10000 / 7 is about 1428.57 and
    // simply goes to the nearest number, 1429.
    EXPECT_EQ(RoyaleDraw::PrizePerWinner(10000, 32), 312);
    EXPECT_EQ(RoyaleDraw::PrizePerWinner(10000, 7), 1429);
    // Without winners the share is zero, and nothing is divided.
    EXPECT_EQ(RoyaleDraw::PrizePerWinner(10000, 0), 0);
    EXPECT_EQ(RoyaleEventBalloonPanel::CharactersGone(2, 8, 6), 4);
}

TEST(RoyaleNumbers, WhoeverSpendsMoreSharesWithFewer) {
    RoyaleGameEventConfig row;
    row.PrizePoolSize = 10000;
    row.ReturnToPlayerPercentage = 0.5f;
    row.StepPlayersRanges = {{60, 80}, {5, 50}};
    const struct {
        // Both ends are inclusive. At step 0 with 100 players the draws run from 60 to 79, and
        // with 65 players they stop at 64. At step 1 with 70 players, spending nothing leaves 48
        // to 50, spending 600 leaves 31 to 35, and spending 90000 leaves 5. Three players are
        // already below the range and stay three.
        int step, before, spent, fewest, most;
    } cases[] = {{0, 100, 0, 60, 79}, {0, 65, 0, 60, 64},   {1, 70, 600, 31, 35},
                 {1, 70, 0, 48, 50},  {1, 70, 90000, 5, 5}, {1, 3, 0, 3, 3}};
    // A fixed seed repeats the same draws in each run, so the exact lowest and highest values can
    // be expected.
    base::Random random(1);
    for (const auto& draw : cases) {
        std::set<int> seen;
        for (int i = 0; i < 400; i++)
            seen.insert(RoyaleDraw::PlayersLeft(row, draw.step, draw.before, draw.spent, random));
        // The set is sorted, so its first and last elements are the lowest and highest draw.
        EXPECT_EQ(*seen.begin(), draw.fewest);
        EXPECT_EQ(*seen.rbegin(), draw.most);
    }
}

class Royale : public LevelFixture {
protected:
    // Looks the event up at each call, because tests restart the game in between. The event must
    // exist, as the result is dereferenced unchecked.
    RoyaleEvent& Event() { return *Service<RoyaleEventManager>()->FindGameEventByUid("balloonroyale"); }
    // A failed assertion in here leaves only this helper, and the calling test goes on.
    void Begin() {
        Play("date 2026-05-05T20:00");
        StartFrom(43);
        Wait(1);
        ASSERT_TRUE(Event().IsLaunched());
    }
    void OpenIcon() { Play("wait 1; push balloonroyale_hud/Body; wait 1"); }
};

TEST_F(Royale, BeginsWhileThePlayerStandsAtHome) {
    Play("date 2026-05-04T20:00");
    StartFrom(45);
    // 0.6 days are 14.4 hours, so the clock goes from 20:00 to 10:24 on the next day. The event is
    // not launched at once but during the wait that follows.
    Play("wait 1; days 0.6");
    EXPECT_FALSE(Event().IsLaunched());
    Play("wait 62");
    EXPECT_TRUE(Event().IsLaunched());
}

TEST_F(Royale, ARoundIsJoinedExplainedAndClimbed) {
    Begin();
    OpenIcon();
    Play("push Content/Go; wait 3");
    EXPECT_EQ(TextOf("Content/Count"), "100/100");
    Play("push Content/Go; wait 2");
    for (int step = 0; step < 3; step++) Play("push Panel/Tutorial; wait 1");
    Play("push Safe/Info; wait 1; push Content/Go; wait 1; push Safe/Close; wait 1");
    EXPECT_FALSE(Event().ShouldShowTutorial());

    // Three red tiles are the whole goal and there is one turn, so a single match wins the level.
    GoToBoard(Plain, [](ProgressionLevelConfig& row) { row.GoodTileKindGoalsFb = {{"Red", 3}}, row.GoodTurns = 1; });
    MatchTheRedOnes();
    EXPECT_EQ(Event().CurrentStep(), 1);
    // The number who remain is drawn at random, so only a drop below 100 is certain.
    EXPECT_LT(Event().CurrentPlayersLeftInRound(), 100);
    EXPECT_TRUE(Service<RoyaleFlows>()->FindDueForAutoShow(RoyaleAutoshowCondition::Normal));
}

TEST_F(Royale, ALostLevelIsShownBeforeTheRetry) {
    Begin();
    Play("royale join; royale win 2");
    // One turn without the easy goal: the same match now uses up the turn and loses the level.
    GoToBoard(Plain, [](ProgressionLevelConfig& row) { row.GoodTurns = 1; });
    MatchTheRedOnes();
    // Goes back through whatever windows lie in between, at most six times, and stops as soon as
    // the royale's window is open.
    for (int i = 0; i < 6 && !IsModalOpen(ModalsType::RoyaleEventMainModal); i++) Play("back; wait 2.5");
    ASSERT_TRUE(IsModalOpen(ModalsType::RoyaleEventMainModal));
    Play("push Panel/Continue; wait 1");
    EXPECT_TRUE(IsModalOpen(ModalsType::LevelStart));
    EXPECT_TRUE(Event().IsInCooldown());
}

TEST_F(Royale, ABoardThatCannotBeShuffledCostsNothing) {
    Begin();
    Play("royale join; royale win 2");
    GoToBoard(Plain);
    MatchTheRedOnes();
    // Ends the level by force after a move was made. The step must stay at 2 and the round open,
    // unlike after a loss.
    Game()->DebugEnd(LevelOutcome::ShuffleFailed);
    Play("wait 4; back");
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelStart); }, 10));
    EXPECT_EQ(Event().CurrentStep(), 2);
    EXPECT_TRUE(Event().IsRoundOpen());
}

TEST_F(Royale, ARoundSurvivesNewTablesButNotAClosedGame) {
    Begin();
    Play("royale join; royale win 2");
    GoToBoard(Plain);
    MatchTheRedOnes();
    // New tables arrive while the board is open, and the step must survive them.
    Service<IConfig>()->OnConfigUpdated(ConfigUpdate{{typeid(RoyaleGameEventConfig)}});
    EXPECT_EQ(Event().CurrentStep(), 2);

    // The board is still open here, so closing the game counts as losing the round.
    Play("restart; wait 1");
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(Event().GetLastRoundResult(), LastRoundResult::Lost);
    OpenIcon();
    EXPECT_THAT(TextOf("Content/Text"), testing::HasSubstr("soft landing"));
    // 0.011 days are almost 16 minutes, enough for the cooldown to pass.
    Play("days 0.011; wait 3; push Content/Go; wait 1");
    EXPECT_TRUE(Event().Joined());
}

TEST_F(Royale, ThePauseBeginsWithTheLossAndNotWithTheLookAtIt) {
    Begin();
    Play("royale join; royale lose; days 0.02");
    // The loss is looked at only after 0.02 days, almost 29 minutes. If the pause began here,
    // joining would still be refused.
    Event().ProcessAfterViewing();
    EXPECT_TRUE(Event().CanJoin());
}

TEST_F(Royale, ARoundWhoseTimeIsOutCostsNoCooldownAndSparesTheNext) {
    Begin();
    Play("royale join; royale win 2; days 1");
    EXPECT_TRUE(Event().ShouldBeAutoShown(RoyaleAutoshowCondition::RoundOver));
    OpenIcon();
    EXPECT_THAT(TextOf("Final/Text"), testing::HasSubstr("Time is up"));
    Play("push Panel/Continue; wait 1");
    ASSERT_TRUE(Event().CanJoin());
    Play("royale join; royale win");
    // A single win must count as an ordinary step, with nothing left over from the round that ran
    // out.
    EXPECT_EQ(Event().ChangeType(), RoyaleEventChangeType::WinStep);
}

TEST_F(Royale, AWonRoundOutlivesAClosedLevelAndAMonthAndPaysWhatItShows) {
    Begin();
    Play("royale join");
    Service<MessageDispatcher>()->TriggerEvent(GachaSpinPurchasedEvent{true, {{"regular", 9000}}});
    Play("royale win 7");
    // The seventh level is already won, so closing the game on this further board must not cost
    // the round.
    GoToBoard(Plain);
    MatchTheRedOnes();
    Play("pause; resume; wait 1; days 32; restart; wait 1");
    ASSERT_TRUE(Arrive());
    Play("wait 3; offline");
    OpenIcon();
    // Taken before the prize is collected, so the difference below is exactly the share of 625
    // that the window shows.
    const int64_t coins = Coins();
    Play("push Panel/Continue; wait 1");
    EXPECT_THAT(TextOf("Content/Share"), testing::StartsWith("625"));
    Play("push Content/Go; wait 1; push Reward/Collect; wait 2");
    EXPECT_EQ(Coins(), coins + 625);
    EXPECT_FALSE(Event().IsLaunched());
}

TEST_F(Royale, TheCapHidesItUntilTheNextInstance) {
    Begin();
    for (int round = 0; round < 2; round++) {
        Play("royale join; royale win 7");
        EXPECT_TRUE(Event().ProcessAfterViewing());
        // The second call finds nothing left to settle, so a round cannot pay twice.
        EXPECT_FALSE(Event().ProcessAfterViewing());
    }
    EXPECT_FALSE(Event().ShouldShowIcon());
    Play("days 1; wait 1");
    Event().ProcessState();
    EXPECT_TRUE(Event().CanJoin());
}

TEST_F(Royale, EachDayHasItsOwnCapWhereverTheClockGoes) {
    Begin();
    const auto winRounds = [&](int rounds) {
        for (int round = 0; round < rounds; round++) {
            Play("royale join; royale win 7");
            // Settles each round so that the next one can be joined.
            Event().ProcessAfterViewing();
        }
    };
    Play("days 1; wait 2");
    winRounds(2);
    Play("days -1; wait 2");
    // The two wins belong to the following day, so this day's cap is still untouched.
    EXPECT_TRUE(Event().CanJoin());
    winRounds(1);
    Play("days 1; wait 2");
    EXPECT_TRUE(Event().MaxCapReached()) << "what was paid in a glance ahead is not paid again";
    Play("days -1; restart; wait 1");
    ASSERT_TRUE(Arrive());
    EXPECT_TRUE(Event().IsInCooldown());
    Play("days 0.05; wait 1");
    // This is the second win of this day, after the one before the clock went forward, so the cap
    // hides the icon.
    winRounds(1);
    Play("wait 3");
    EXPECT_FALSE(IsShown("balloonroyale_hud/Body"));

    // A game that is left open at home brings the next day's balloon.
    Play("days 1.9; wait 70");
    EXPECT_TRUE(IsShown("balloonroyale_hud/Body"));
}

TEST_F(Royale, BoostersThatComeBackWereNotSpent) {
    Begin();
    // Adds up the prices of all items in the saved record, over all steps. The record must exist,
    // so a round has to be joined first.
    const auto spent = [&] {
        const auto& record = Service<IPlayerManager>()->Player()->PlayerDO();
        int64_t coins = 0;
        for (const auto& [step, items] : (*record.RoyaleEventStates.Find("balloonroyale"))->SpentByStep) {
            for (const auto& [item, price] : items) coins += price;
        }
        return coins;
    };
    Play("royale join; give bomb=5");
    const int bombs = Things().GetBoosterAmount("bomb");
    const auto oneMove = [](ProgressionLevelConfig& row) { row.GoodTileKindGoalsFb = {{"Red", 3}}, row.GoodTurns = 1; };
    Things().EquipAutoBooster("bomb");
    GoToBoard(Plain, oneMove);
    EXPECT_EQ(Things().GetBoosterAmount("bomb"), bombs - 1);
    // Left before any move, so the bomb that was taken when the board opened comes back.
    ASSERT_TRUE(Tap("Bottom/Menu") && Tap("Content/Leave") && IsOnMap());
    EXPECT_EQ(Things().GetBoosterAmount("bomb"), bombs);
    GoToBoard(Plain, oneMove);  // it is still packed
    MatchTheRedOnes();
    EXPECT_EQ(Things().GetBoosterAmount("bomb"), bombs - 1);
    // One bomb was really used, for 120. Had the first board's bomb stayed in the record, the sum
    // would be 240.
    EXPECT_EQ(spent(), 120);
}

// Whoever has spent that much shares with the fewest, so the prize is the same in each run.
INSTANTIATE_TEST_SUITE_P(Royale, PaidOnce,
                         testing::Values(RewardFlow{
                             .name = "Share",
                             .setUp = "date 2026-05-05T20:00; from 43; wait 2; royale join; royale spend 9000; "
                                      "royale win 7; pause; resume; wait 1",
                             .steps = "wait 1; push balloonroyale_hud/Body; wait 1; push Panel/Continue; wait 1; "
                                      "push Content/Go; wait 1; push Reward/Collect; wait 3",
                             .isCollected =
                                 [](IContext& game) { return !FindRoyale(game, "balloonroyale")->Joined(); }}),
                         PaidOnce::NameOf);

}  // namespace Zelk
