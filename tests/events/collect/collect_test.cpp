/*
 * Tests the collection and completion events, from parsing milestones through scoring to the
 * windows and the bar that hand out rewards. Most tests start at a level with StartFrom, raise the
 * score directly or through a Play script, and then compare coins, status or what is on screen.
 * Coins are booked before the bar has shown them, so several tests check the balance and the
 * wallet's unshown amount separately. The flows at the end are handed to the PaidOnce suite as
 * data.
 */
#include "core/device/Connectivity.h"
#include "events/collect/bar/UnifiedGameEventWidget.h"
#include "events/core/EventsFixture.h"
#include "events/core/flows/GameEventFlows.h"
#include "hud/bottom/LevelFlowButton.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/wallet/IUIWalletManager.h"
#include "support/ExpectedErrors.h"
#include "support/game/PaidOnce.h"

namespace Zelk {

// Each milestone is parsed with its predecessor, which supplies what the text leaves out. The goal
// "5" names no target and so keeps Red, and the third milestone starts at 10 + 5 = 15.
TEST(CollectionMilestones, FollowEachOtherAndKeepTheirTarget) {
    const auto first = ParseCollectionMilestone("Red=10", "premium=50", {});
    const auto second = ParseCollectionMilestone("5", "bomb=1, shovel=2", first);
    const auto third = ParseCollectionMilestone("colorbomb=3", "bomb=1", second);
    EXPECT_EQ(second.GetMilestoneTarget(), MilestoneTarget::Red);
    EXPECT_EQ(third.StartScore, 15);
    EXPECT_EQ(first.RewardSpriteName(), "heap_premium");
    // Two rewards together go by the name of a gift box, while a single one keeps its own name.
    EXPECT_EQ(second.RewardUid(), "giftbox");
    EXPECT_EQ(third.RewardTextId(), "GE_DAILYCOLLECT_REWARD_SINGLE_BOMB");
    EXPECT_EQ(ToFamilyName(third.GetMilestoneTarget()), "collection_colorBomb");
    for (const char* goal : {"red=0", "red=many", "red", ""}) {
        EXPECT_THROW(ParseCollectionMilestone(goal, "", {}), base::BadData) << goal;
    }
}

class MilestoneEvents : public EventsFixture {
protected:
    // Reckons from the milestones themselves what a score is worth in coins, without looking at
    // the balance. A milestone counts once its end is reached, so the difference between two
    // scores is what the step between them must pay: with ends at 10 and 15, going from 8 to 12
    // pays the first only. The loop includes the last index, and milestones without "regular" add
    // nothing.
    static int CoinsUpTo(const GameEventWithMilestones& event, int score) {
        int coins = 0;
        for (int index = 0; index <= event.GetLastMilestoneIndex(); index++) {
            const GameEventMilestone& milestone = event.GetMilestoneByIndex(index);
            const int* reward = milestone.Reward.Find("regular");
            if (reward && milestone.EndScore() <= score) coins += *reward;
        }
        return coins;
    }
};

TEST_F(MilestoneEvents, FourWeeksOfScorePayEachMilestoneOnceAnOccurrence) {
    StartFrom(52);
    int64_t expected = Coins();
    for (int day = 0; day < 28; day++, Pass(std::chrono::days(1))) {
        for (GameEventWithMilestones* event : {static_cast<GameEventWithMilestones*>(&Collection()), {&Completion()}}) {
            ASSERT_TRUE(event->IsLaunched()) << day;
            for (int win = 0; win < 4 && event->IsActive(); win++) {
                // Has to be read before the score changes. The score afterwards is read back from
                // the event rather than calculated, because a score above the total is cut to the
                // total.
                const int before = CoinsUpTo(*event, event->CurrentScore());
                event->AddScore(event->TotalScore() / 17, win == 3);
                expected += CoinsUpTo(*event, event->CurrentScore()) - before;
            }
        }
        if (Completion().Status() == GameEventStatus::Accomplished) {
            // The order matters: ClaimReward gives nothing until the invitation has been viewed.
            // The claim adds nothing to expected, so the comparison below holds only if it pays no
            // coins beyond those already counted for the milestones.
            Completion().MarkZereruvorevViewed();
            Completion().ClaimReward();
        }
        ASSERT_EQ(Coins(), expected) << day;
    }
    EXPECT_GT(expected, 6000);
}

TEST_F(MilestoneEvents, AWrongDatePaysNoMilestoneTwice) {
    StartFrom(52);
    Collection().AddScore(Collection().TotalScore(), false);
    Completion().AddScore(45, false);
    // Goes to a wrong date while offline, first back and then ahead, and returns. The second Pass
    // undoes the first, so both rounds start on the same day with the same finished collection and
    // the same 45 points.
    for (const int days : {-30, 30}) {
        Connectivity::Reachable = false;
        Pass(std::chrono::days(days));
        ASSERT_FALSE(Collection().IsLaunched());
        Connectivity::Reachable = true;
        Pass(std::chrono::days(-days));
        EXPECT_EQ(Collection().Status(), GameEventStatus::AccomplishedAndAllMiletonesCollected);
        EXPECT_EQ(Completion().CurrentScore(), 45);
    }
}

TEST_F(MilestoneEvents, ACompletionEventAnnouncesItselfOnceAndLeadsToItsLevel) {
    unasked->popups = true;
    StartFrom(51);
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::DialogModal); }, 10));
    // Two windows come one after the other, and the dialog has to be hidden before the event's own
    // window is awaited.
    Service<IModalsManager>()->CurrentActiveModal()->Hide();
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::GameEvent); }, 10));
    unasked->popups = false;
    Play("wait 1; expect Content/Top Pieces to find: 10; push Content/Go");
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelStart); }, 10));
    EXPECT_FALSE(Completion().ShouldStartAnnouncementBeAutoShown());
}

TEST_F(MilestoneEvents, TheWholePictureLeadsThroughRewardAndVictoryToTheClaimsEnd) {
    StartFrom(52);
    // Listening starts before the claim, so that its end is not missed.
    const auto& claims = Hear<OnClaimDone>();
    Completion().DebugSetScore(Completion().ScoreGoal());
    // Read after the score is set, so the 500 below come from the claim alone. The same sum is
    // checked again after the last window, which shows that the later steps pay nothing more.
    const int64_t coins = Coins();
    Play("wait 1; event " + Completion().Uid() + "; push Content/Keep; push Content/Collect; wait 0.2");
    EXPECT_EQ(Coins(), coins + 500);
    // The reward's window and the dialog are closed unread.
    EXPECT_TRUE(WaitUntil([&] {
        // This condition also acts: each time it is asked it hides the window in front, unless
        // that is the victory window. Between two windows there may be none, hence the null check.
        auto* modal = Service<IModalsManager>()->CurrentActiveModal();
        if (modal && modal->Type() != ModalsType::GameEventVictory) modal->Hide();
        return IsModalOpen(ModalsType::GameEventVictory);
    }));
    Play("wait 1; push Content/Continue");
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::Passport); }, 20));
    Service<IModalsManager>()->HideAllModals();
    EXPECT_TRUE(WaitUntil([&] { return claims.size() == 1; }, 5));
    EXPECT_EQ(Coins(), coins + 500);
}

TEST_F(MilestoneEvents, RewardsCanPuffOutInsteadOfBeingShowcased) {
    StartFrom(19);
    Service<UnifiedGameEventWidget>()->_cumulativeRewarding = true;
    Play("wait 1; event dailycollect 430; wait 1");
    ASSERT_TRUE(WaitUntil([&] { return !Service<GenericHudManager>()->IsBlockedByOther(); }, 20));
    // 430 points with 8 counted put the start of this milestone at 422.
    EXPECT_EQ(TextOf("Bar/Progress/Text"), "8 / 20");
    EXPECT_EQ(Service<IUIWalletManager>()->NotYetShown("regular"), 0);
}

TEST_F(MilestoneEvents, ScoreNeverReopensAFinishedCollection) {
    StartFrom(19);
    // Far more than the total: the score stops at the total, and coins are read only afterwards,
    // so that the second attempt can be judged alone.
    Collection().AddScore(100000, false);
    EXPECT_EQ(Collection().CurrentScore(), Collection().TotalScore());
    const int64_t coins = Coins();
    support::ExpectError("Trying to add score to not active event");
    Collection().AddScore(10, true);
    EXPECT_EQ(Collection().Status(), GameEventStatus::AccomplishedAndAllMiletonesCollected);
    EXPECT_EQ(Coins(), coins);
}

TEST_F(MilestoneEvents, AWinBringsWhatWasCollectedTimesTheStreakAndALossNothing) {
    StartFrom(52);
    const auto state =
        GameEventStateProxy(Service<IPlayerManager>()->Player()->PlayerDO()).GetEventState("dailycollect");
    // Both fields are set to the same streak before the level starts, so the win is counted twice
    // over and then raises the streak to 3.
    state->MultiplierStreak = state->MultiplierStreakCached = 2;
    Play("seed 3; level 52; board");
    EXPECT_GT(Board().CountAllTiles([](const Tile& tile) { return tile.IsAnyOf(TileState::GameEventLabel); }), 0);
    int reds = 0, labels = 0;
    // Counts what each simulated turn destroys, independently of the events. Red tiles are
    // multiplied by the streak and labels are not: 12 reds would give 24 points, 12 labels 12.
    Game()->Player().SimulationStarted.Add(Game(), [&](const ComputedTurn& turn) {
        reds += turn.record.Destroyed.PlainOf(TileKinds::Red);
        labels += turn.record.Destroyed.EventLabels;
    });
    Play("play 4; moves 2; done; play 1; until Go/Next");
    ASSERT_GT(reds, 0);
    ASSERT_GT(labels, 0);
    EXPECT_EQ(Collection().CurrentScore(), 2 * reds);
    EXPECT_EQ(Completion().CurrentScore(), labels);
    EXPECT_EQ(state->MultiplierStreak, 3);

    const int score = Collection().CurrentScore();
    // The restart after one move leaves level 53 unfinished, which counts as a loss: the score
    // stays and the multiplier is back at 1.
    Play("restart; wait 3; level 53; board; play 1; restart; wait 3; level 53; board");
    EXPECT_EQ(Collection().CurrentScore(), score);
    EXPECT_EQ(Collection().Streak().Multiplier(false), 1);
}

TEST_F(MilestoneEvents, TheBarShowsEachRewardAndThenLetsGo) {
    StartFrom(19);
    const int64_t coins = Coins();
    Play("wait 1; event dailycollect 115; until Showcase/Hint");
    // The coins are already booked while the showcase waits for its tap. The wallet holds the same
    // 50 back as not yet shown, and the tap only releases them, so the balance must not change
    // again.
    EXPECT_EQ(Coins(), coins + 50);
    EXPECT_EQ(Service<IUIWalletManager>()->NotYetShown("regular"), 50);
    ASSERT_TRUE(Tap("Stage/Scrim"));
    ASSERT_TRUE(WaitUntil([&] { return !Service<GenericHudManager>()->IsBlockedByOther(); }, 20));
    // 115 points fill the milestones up to 110 and leave 5 for the next.
    EXPECT_EQ(TextOf("Bar/Progress/Text"), "5 / 12");
    EXPECT_EQ(Service<IUIWalletManager>()->NotYetShown("regular"), 0);
    EXPECT_EQ(Coins(), coins + 50);
}

// Until the bar asks for a tap he means the button behind the shade; then he collects.
TEST_F(MilestoneEvents, ATapOnLevelIsAnsweredWithinASecondWhateverTheBarShows) {
    StartFrom(19);
    Wait(3);
    // The place is taken once, and the touch goes to that point rather than to a named button, so
    // whatever lies on top there receives it.
    const engine::Vec2 level = scene.FindComponent<LevelFlowButton>()->Owner().Rect()->WorldCentre().Xy();
    // Nine moments, from 0.1 to 3.3 seconds after the score, cover the time before and after the
    // hint appears.
    for (double moment = 0.1; moment < 3.5; moment += 0.4) {
        SCOPED_TRACE(moment);
        // Starting again from zero makes each round complete the same first milestone.
        Collection().DebugSetScore(0);
        Play("event dailycollect " + std::to_string(Collection().CurrentMilestone().Goal));
        Wait(moment);
        // Must be read before the touch, which can itself remove the hint. It decides which answer
        // is right: the hint goes away, or the level's window opens.
        const bool hasShade = IsShown("Showcase/Hint");
        Touch(level);
        ASSERT_TRUE(
            WaitUntil([&] { return hasShade ? !IsShown("Showcase/Hint") : IsModalOpen(ModalsType::LevelStart); }, 1));
        // The window opened by the touch has to be closed before the next round, and the bar must
        // have finished too, or one round would disturb the next.
        if (!hasShade) Play("push StartLevelModal/Panel/Close");
        ASSERT_TRUE(WaitUntil([&] { return !Service<GenericHudManager>()->IsBlockedByOther(); }, 10));
        Wait(1);
    }
}

TEST_F(MilestoneEvents, AGiftBoxOpensWhileTheWinIsStillBeingShown) {
    StartFrom(19);
    Collection().DebugSetScore(421);  // one yellow tile is missing
    Play("seed 3; level 19; board; play 3; moves 2; done; play 1; until Go/Next; wait 0.5; back; until Reward/Collect "
         "12; "
         "wait 1; push Reward/Collect");
    // After the gift is collected the HUD must become free again. A flow that still held it would
    // run into this limit.
    EXPECT_TRUE(WaitUntil([&] { return !Service<GenericHudManager>()->IsBlockedByOther(); }, 20));
}

TEST_F(MilestoneEvents, OneTapTurnsTheBarToTheOtherEvent) {
    StartFrom(52);
    // Level 52 has both events running, so the bar has another one to turn to.
    Play("wait 1; push Bar/Other; wait 0.5; push Safe/Bar; wait 1");
    EXPECT_TRUE(IsModalOpen(ModalsType::GameEvent));
}

TEST_F(MilestoneEvents, AChangeOfScreensEndsTheShowcase) {
    StartFrom(19);
    // Leaves for the board without the tap that the showcase waits for. If the flow went on
    // waiting, the HUD would stay blocked.
    Play("wait 1; event dailycollect 115; until Showcase/Hint; level 19; board");
    EXPECT_FALSE(Service<GenericHudManager>()->IsBlockedByOther());
    EXPECT_FALSE(IsShown("Showcase/Hint"));
}

TEST_F(MilestoneEvents, TheJigsawRevealsWhatTheLastScoreHasBrought) {
    StartFrom(52);
    // Gives the number of pieces shown before and the number newly won, as ints to match the pairs
    // below.
    const auto pieces = [&] {
        const auto state = Completion().GetJigsawCoordState();
        return std::pair(int(state.PrevJigsawCoords.size()), int(state.CurJigsawCoords.size()));
    };
    EXPECT_EQ(pieces(), std::pair(2, 0));
    Completion().AddScore(19, false);
    EXPECT_FALSE(Completion().WaitingToShowResult());
    Completion().AddScore(50, false);
    EXPECT_TRUE(Completion().WaitingToShowResult());
    // The 69 points so far add three pieces to the first two. The next score moves those into the
    // earlier ones, 2 + 3 = 5, and brings seven new.
    EXPECT_EQ(pieces(), std::pair(2, 3));
    Completion().AddScore(500, false);
    EXPECT_EQ(pieces(), std::pair(5, 7));
    // The error has to be announced before the call that raises it.
    support::ExpectError("Can not claim game event");
    EXPECT_TRUE(Completion().ClaimReward().empty()) << "the invitation comes first";
    Pass(std::chrono::days(30));
    EXPECT_EQ(Completion().Status(), GameEventStatus::Accomplished) << "a prize waits for its winner";
}

// Each flow names a set-up, the steps that collect a reward, and a check that reads from the event
// whether it was collected.
INSTANTIATE_TEST_SUITE_P(
    Collect, PaidOnce,
    testing::Values(
        RewardFlow{
            .name = "Milestone",
            .setUp = "from 19; wait 2",
            .steps = "event dailycollect 45; until Showcase/Hint; push Stage/Scrim; wait 3",
            .isCollected =
                [](IContext& context) {
                    // The milestone pays as soon as its points are added, so any score above zero
                    // means that the reward has been given.
                    return context.Resolve<GameEventManager>()->FindGameEventByUid("dailycollect")->CurrentScore() > 0;
                }},
        RewardFlow{
            .name = "Jigsaw",
            .setUp = "from 52; wait 2; event koalas 200; restart; wait 3; event koalas; push Content/Keep; wait 1",
            .steps = "push Content/Collect; wait 3",
            .isCollected =
                [](IContext& context) {
                    // The set-up has already accepted the invitation with Content/Keep, so the
                    // steps and their repetition go straight to Content/Collect.
                    return context.Resolve<GameEventManager>()->FindGameEventByUid("koalas")->Status() ==
                           GameEventStatus::AccomplishmentRewardCollected;
                },
            .again = "wait 3; event koalas; push Content/Collect; wait 3"},
        RewardFlow{.name = "UnfinishedJigsaw",
                   .setUp = "from 52; wait 2; event koalas 60; days 5; restart; wait 3",
                   .steps = "event koalas; push Content/Go; push Reward/Collect; wait 3",
                   .isCollected =
                       [](IContext& context) {
                           const auto* koalas = context.Resolve<GameEventManager>()->FindGameEventByUid("koalas");
                           // After five days the unfinished event counts as Failed while its
                           // reward is still waiting, and any other status means that it was
                           // collected.
                           return koalas->Status() != GameEventStatus::Failed;
                       }}),
    PaidOnce::NameOf);

}  // namespace Zelk
