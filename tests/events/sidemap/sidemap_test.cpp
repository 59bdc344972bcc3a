/*
 * Plays the events that have a map screen of their own: a trail, the mayor's election, two cities
 * and the lounge. Two plain tests first check how rounds are dealt and pieces are split; the
 * others drive the whole game by script. Begin picks the event by its uid, and Event looks it up
 * again at each use, so the steps before a check decide what it sees. Much of the work lies in
 * moving the clock, restarting or going offline, and then checking scores, coins and the screen
 * shown. The last part hands one reward to the PaidOnce suite.
 */
#include "config/SceneRules.h"
#include "config/tables/Map.h"
#include "core/messages/MessageDispatcher.h"
#include "events/core/GameEventManager.h"
#include "events/core/family/GameEventResourceManager.h"
#include "events/core/flows/GameEventFlows.h"
#include "events/sidemap/MayorGameEvent.h"
#include "events/sidemap/PopupCityGameEvent.h"
#include "events/sidemap/windows/GameEventLoseLevelWarning.h"
#include "hud/flow/FlowMessages.h"
#include "hud/popups/AutoPopupManager.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "level/LevelFixture.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "level/panels/StartLevelModalTierView.h"
#include "meta/city/PopupCity.h"
#include "meta/city/wonders/WondersManager.h"
#include "meta/episodes/EpisodicScenesManager.h"
#include "meta/hands/HelpingHandsContentController.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "social/ranks/boards/WeeklyLeaderboardManager.h"
#include "support/game/PaidOnce.h"

namespace Zelk {

// The first pass gives the index of the round itself. Later passes must stay in range and never
// repeat the level just played, also where one pass meets the next: with two levels, round 1 is
// level 1, so round 2 has to be level 0.
TEST(SideMapRounds, TheListComesInOrderAndThenShuffledWithoutALevelTwiceInARow) {
    for (const int count : {1, 2, 5, 10}) {
        const auto levelOf = [&](int round) { return SideMapGameEvent::LevelIndexOf(round, count, 2024); };
        for (int round = 0; round < count; round++) EXPECT_EQ(levelOf(round), round);
        for (int round = count; round < 6 * count; round++) {
            ASSERT_TRUE(levelOf(round) >= 0 && levelOf(round) < count);
            // A single level has nothing to change with, so only a count of one may repeat.
            EXPECT_TRUE(count == 1 || levelOf(round) != levelOf(round - 1)) << count << " levels, round " << round;
            // The shuffled order has a period of five passes: with 5 levels, round 5 and round 30
            // give the same level.
            EXPECT_EQ(levelOf(round), levelOf(round + 5 * count));
        }
    }
}

// A step takes 27 / 4 = 6 pieces, rounded down. The pieces left go 27, 21, 15, 9, and the fourth
// step takes all 9 so that nothing stays covered.
TEST(HelpingHandsPieces, TheLastStepTakesTheRemainder) {
    std::vector<int> batches;
    // The loop ends only because each batch is above zero and the last one brings the rest to
    // exactly zero.
    for (int covering = 27; covering > 0; covering -= batches.back())
        batches.push_back(HelpingHandsContentController::BatchSize(27, covering, 4));
    EXPECT_EQ(batches, (std::vector{6, 6, 6, 9}));
    // No steps, or more steps than pieces as below, where 27 / 28 rounds down to nothing, must
    // give an empty batch and neither a division by zero nor a forced piece.
    EXPECT_EQ(HelpingHandsContentController::BatchSize(27, 27, 0), 0);
    EXPECT_EQ(HelpingHandsContentController::BatchSize(27, 27, 28), 0);
}

// The game starts on a Friday night, eight hours before the election ends and the city comes.
class SideMaps : public LevelFixture {
protected:
    // Wins a level that is about to open with three moves to spare: four are set, and one is
    // played once the goals are done.
    static constexpr const char* winning = "board; wait 1; moves 4; done; play 1";

    // Sets the uid before anything else, because Event depends on it. The days are added to the
    // start on Friday night, so "3.5" lands on a Tuesday. A failed ASSERT in here leaves only this
    // helper, and the test goes on.
    void Begin(const std::string& which, int level, const std::string& days) {
        uid = which;
        StartFrom(level);
        Play("days " + days + "; wait 3");
        ASSERT_TRUE(Event().IsActive());
    }
    IContext& Game() { return launcher->Game().WidestContext(); }
    // The result is followed without a null check, so uid must name a side map the game knows.
    // Asking anew each time also keeps the tests from holding a reference over a restart.
    SideMapGameEvent& Event() { return *FindSideMap(Game(), uid); }
    // A screen counts only when no transition is running, so steps that follow do not push buttons
    // on a screen that is still on its way in or out.
    bool IsAt(ScreenType screen) {
        return WaitUntil([&] { return !Screens().IsTransitionInProgress() && Screens().ShownScreen() == screen; }, 15);
    }
    // Needs the event's map to be open, since it starts from the round button there. It ends on
    // the event's home screen again, so the next check can read the score or start another round.
    void WinRound() {
        Play(std::string("push Flow/Round; push Content/Play; ") + winning + "; until Go/Next; wait 1; back");
        ASSERT_TRUE(IsAt(Event().HomeScreen()));
    }

    std::string uid;
};

// The star count and the list of finished levels are taken before the first round. Both must be
// unchanged after the win, which shows that a trail round does not pass for a level of the road.
TEST_F(SideMaps, ATrailPlaysItsLevelsInOrderLeavesTheRoadAloneAndSendsHomeAtItsEnd) {
    Begin("lanterntrail", 47, "3.5");
    const int stars = Service<IPlayerManager>()->StarCount();
    const auto& finished = Hear<LevelFinishedEvent>();
    Play("push side_map/Body; wait 2; push Go");
    const auto flows = Service<GameEventFlows>();
    // Asked straight after the push, before waiting for the map. The same question then gives an
    // event here and none once the trail's screen is shown.
    EXPECT_TRUE(flows->GetGameEventToAutoShow());
    ASSERT_TRUE(IsAt(ScreenType::SideMapScreen));
    EXPECT_FALSE(flows->GetGameEventToAutoShow()) << "another event speaks on the trail";
    WinRound();
    EXPECT_EQ(Event().CurrentRound(), 1);
    EXPECT_EQ(Event().CurrentLevel(), Event().GetLevels()[1]);
    EXPECT_EQ(Service<IPlayerManager>()->StarCount(), stars);
    EXPECT_TRUE(finished.empty());

    // A lost round is offered again, and who declines stays on the map in peace.
    Play("wait 3; push Flow/Round; wait 2");
    EXPECT_TRUE(IsShown("Content/Play"));
    EXPECT_FALSE(IsShown("Panel/EventPanel"));  // the ranks are a tap away on the map
    // The goal pictures have to be gathered while the start window is open; the next step closes
    // it and goes to the board.
    std::set<std::string> pictures;
    scene.Visit([&](engine::SceneObject& object) {
        const auto* image = object.GetComponent<engine::Image>();
        if (image && image->sprite && object.Path().find("/Goals/") != std::string::npos)
            pictures.insert(image->sprite.Name());
    });
    Play("push Content/Play; board; wait 1");
    EXPECT_EQ(LevelService<GridController>()->Floor().tiling.front().Name(), "lanterntrail_cell_dark");
    const std::string lantern = Service<GameEventManager>()->Resources().GetSprite(uid, "score_icon").Name();
    int lanterns = 0, goals = 0;
    // The trail puts its own sprites on some colours of tile. Exactly one of them must be the
    // score icon, and each reskinned colour that is a goal must look as the window promised.
    for (const auto& [colour, sprite] : LevelService<GridController>()->Tiles().Resources.Reskins) {
        lanterns += sprite == lantern;
        // The window shows goals only, so a reskinned colour that nobody has to collect has no
        // picture to compare.
        if (LevelHand::Game()->Goals().GetLeftGoalCount(ToGoalType(colour)) < 1) continue;
        goals++;
        EXPECT_TRUE(pictures.contains(sprite)) << "its window has shown another picture than " << sprite;
    }
    EXPECT_EQ(lanterns, 1);
    // Guards the loop above: if no reskinned colour were a goal, it would have compared nothing
    // and still passed.
    EXPECT_GT(goals, 0);
    // The cast is unchecked and relies on the level screen being the one shown, which the steps
    // before have brought about.
    static_cast<LevelController*>(Screens().ShownController())->ForceLose();
    ASSERT_TRUE(DeclineUntil(ModalsType::RoundStart));
    Play("wait 1; back");
    ASSERT_TRUE(IsAt(ScreenType::SideMapScreen));
    // Gives a window that opens with a delay the time to appear; checking at once could miss it.
    Wait(2);
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
    EXPECT_EQ(Event().CurrentRound(), 1);

    // Now 5.5 days after the start, the trail is over, and its screen must give way to the road
    // without a push.
    Play("days 2");
    EXPECT_TRUE(IsAt(ScreenType::EpisodeScreen));
    Play("wait 1; push Episode/Level; push Content/Play; board");  // the start window serves the road again
    EXPECT_EQ(Screens().ShownScreen(), ScreenType::LevelScreen);
}

TEST_F(SideMaps, WhoGivesUpARoundIsToldWhatTheTrailLoses) {
    Begin("lanterntrail", 47, "3.5");
    Play("push side_map/Body; wait 2; push Go; wait 4; push Flow/Round; wait 2");
    // The huge score makes this event a rival for the first place among the losses. The trail must
    // still be listed, and exactly once.
    Service<GameEventManager>()->FindGameEventByUid("dailycollect")->AddScore(100000, false);  // it would come first
    Play("push Content/Play; board; wait 1; play 4");
    const auto losses = LevelService<GameEventMatch3ManagersCollection>()->Losses();
    EXPECT_EQ(std::ranges::count(losses, "lanterntrail", &LevelLoss::EventUid), 1);
}

// The same link is followed twice. The first time the trail has never been entered, so the player
// stays on the road; after one visit through its windows the link opens the map.
TEST_F(SideMaps, ALinkLeadsOnlyToAMapThatThePlayerKnows) {
    Begin("lanterntrail", 47, "3.5");
    const std::string link = "link vantormossgate://promo?action=ShowScreen&screen=sidemap; wait 4";
    Play(link);
    EXPECT_TRUE(IsAt(ScreenType::EpisodeScreen));
    Play("push side_map/Body; wait 2; push Go; wait 4; push Flow/Leave; wait 1");
    ASSERT_TRUE(IsAt(ScreenType::EpisodeScreen));
    Play(link);
    EXPECT_TRUE(IsAt(ScreenType::SideMapScreen));
}

// The votes grow with wins in a row: the first brings the score to 1, the start window then
// promises 2, and the second win makes it 1 + 2 = 3.
TEST_F(SideMaps, TheMayorIsShownAndAWinIsOneVoteAndTheNextOneTwo) {
    Begin("mayor_paris", 61, "0");
    Play("push mayor/Body; wait 2; push Go; until Card/Name");
    EXPECT_EQ(TextOf("Card/Name"), static_cast<MayorGameEvent&>(Event()).CachedMayor()->Name);
    WinRound();
    EXPECT_EQ(Event().CurrentScore(), 1);
    Play("wait 4; push Flow/Rank; wait 4; expect Last/Body/Score/Number 1; push Content/Go; wait 1.5");
    EXPECT_TRUE(IsModalOpen(ModalsType::RoundStart));
    // The first child of the row is the reward that the next win brings; its label is compared as
    // text.
    const auto& promised = *scene.FindComponent<StartLevelModalTierView>()->Owner().Find("Row")->Children().front();
    EXPECT_EQ(promised.Find("Amount")->GetComponent<engine::Label>()->text, "2");
    Play(std::string("push Content/Play; ") + winning + "; until Go/Next; wait 1; back");
    EXPECT_EQ(Event().CurrentScore(), 3);
}

TEST_F(SideMaps, TheMayorIsBroughtToMindOnlyAfterTwoDays) {
    Begin("mayor_paris", 61, "0");
    // Looked up at each use, because the test restarts the game and must then ask the handler of
    // the running one.
    const auto handler = [this] {
        return Service<AutoPopupManager>()->GetModalPriorityHandlerBaseByName("MayorEventModalPriorityHandler");
    };
    EXPECT_TRUE(handler()->ShouldShow(ScreenType::EpisodeScreen));
    Play("push mayor/Body; wait 2; push Go; until Card/Name; wait 2; push Flow/Leave; wait 3; restart; wait 3");
    EXPECT_FALSE(handler()->ShouldShow(ScreenType::EpisodeScreen));
    // A full week lands on the same hour before an election's end as the start, so the mayor is up
    // for election again and the reminder may return.
    Play("days 7; wait 3");
    ASSERT_TRUE(handler()->ShouldShow(ScreenType::EpisodeScreen));
    handler()->Show();
    Play("wait 2; push Go; until Card/Name");
}

// Each event ends with 3 points and an unclaimed result. After three days the result may wait
// quietly; after seven the next running is due, so the result has to open unasked. Once it is
// claimed, the event must be active again with a score of 0.
TEST_F(SideMaps, AResultOpensByItselfOnceItHoldsUpTheNextRunning) {
    const struct {
        const char *event, *date, *claim = "Content/Claim";
    } cases[] = {{"mayor_paris", "2026-05-07"},
                 {"lanterntrail", "2026-05-05"},
                 {"popup_amsterdam", "2026-05-02"},
                 {"popup_tulips", "2026-05-06", "Content/Go"}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.event);
        Play(fmt::format("date {}", one.date));
        Begin(one.event, 71, "0");
        // With introduction and info marked as done, neither of these windows can take the place
        // of the result.
        Event().MarkIntroDone();
        Event().MarkInfoShown();
        Play(fmt::format("event {} 3; wait 2; days 3; wait 3", one.event));
        ASSERT_TRUE(Event().IsEnded());
        EXPECT_FALSE(Event().ShouldEndAnnouncementBeAutoShown());
        // Popups are switched on only for this stretch, since the window must come without a push
        // on the event's icon. The claim button differs for one city, hence the field in the
        // table.
        Play(fmt::format("popups on; days 4; restart; push {}; push Reward/Collect; wait 2", one.claim));
        Play("popups off; restart; wait 5");
        EXPECT_TRUE(Event().IsActive());
        EXPECT_EQ(Event().CurrentScore(), 0);
    }
}

// Four levels are given and one is played, so five must be passed after the restart. The visit
// then ends, and a week after its start the next one begins from nothing once the old result has
// been claimed.
TEST_F(SideMaps, ACityKeepsItsLevelsOverARestartAndForgetsThemForItsNextVisit) {
    Begin("popup_amsterdam", 56, "0.5");
    Event().MarkIntroDone();
    Play("city 4; wait 8; push Flow/Round; push Content/Play; board; wait 1");
    EXPECT_EQ(Screens().ShownScreen(), ScreenType::PopupCityHelpingHands);
    Play("moves 4; done; play 1; push Buttons/Next");
    // Four moves were set and one was played, so the level is worth 3 points.
    EXPECT_EQ(Event().CurrentScore(), 3);  // the moves that were left
    ASSERT_TRUE(IsAt(ScreenType::PopupCityScreen));
    ASSERT_TRUE(WaitUntil([&] { return Service<WondersManager>()->IsWonderRestored("amsterdam_windmill"); }, 20));

    // Follows the open location without a check, so it may be called only while the city is there.
    // For the days between two visits the test asks IsOpen instead.
    const auto passed = [&] { return Service<PopupCity>()->OpenLocation()->BronzeLevelsPassedNumber(); };
    Play("restart; wait 3");
    EXPECT_EQ(passed(), 5);
    Play("days 3; wait 3");
    EXPECT_FALSE(Service<PopupCity>()->IsOpen());
    Play("days 4; wait 3; push new_popup_city/Body; push Content/Claim; wait 1; push Reward/Collect; wait 4");
    ASSERT_TRUE(Event().IsActive());
    EXPECT_EQ(passed(), 0);
    EXPECT_FALSE(Service<WondersManager>()->IsWonderRestored("amsterdam_windmill"));
}

// Going a week ahead and back must neither take the finished wonders away nor pay for them a
// second time. This is tried with the game running through and with a restart at each end, because
// the state then comes from the save.
TEST_F(SideMaps, ACityThatAClockBringsBackPaysNoWonderAgain) {
    Begin("popup_amsterdam", 56, "0.5");
    Event().MarkIntroDone();
    Play("city 10; wait 8; push Reward/Collect; wait 8; screen EpisodeScreen; wait 6");
    const auto isWhole = [this] {
        const auto wonders = Service<WondersManager>();
        return wonders->IsWonderRestored("amsterdam_windmill") && wonders->IsWonderRestored("amsterdam_tower");
    };
    ASSERT_TRUE(isWhole());
    // Counted after the reward has been collected, so that the first and rightful payment is not
    // taken for a second one.
    const int64_t coins = Coins();
    for (const char* glance :
         {"days 7; wait 8; days -7; wait 8", "days 7; restart; wait 8; days -7; restart; wait 8"}) {
        Play(glance);
        ASSERT_TRUE(Event().IsActive());
        EXPECT_TRUE(isWhole()) << glance;
        EXPECT_LE(Coins(), coins) << glance;  // in a week some are stolen
    }
}

TEST_F(SideMaps, TheOlderCityIntroducesItselfNotOfflineAndPaysWhenItsLastWindowCloses) {
    Begin("popup_tulips", 71, "4.5");
    // The push while offline must leave the introduction open; after "online" the same button
    // leads on to the city.
    Play("push popup_city/Body; wait 1; offline; wait 1; push Content/Go; wait 1");
    EXPECT_TRUE(IsModalOpen(ModalsType::EventIntroModal));
    Play("online; wait 3; push Content/Go; wait 2.5; push Go");
    ASSERT_TRUE(IsAt(ScreenType::PopupCityScreen));
    Event().AddScore(5, false);
    // 4.5 + 2 = 6.5 days after the start the visit is over, which also sends the player home from
    // the city's screen.
    Play("wait 1; days 2");
    ASSERT_TRUE(IsAt(ScreenType::EpisodeScreen));
    Play("wait 3; push popup_city/Body; wait 2");
    // Taken with the last window already open, so the 30 coins can only come from the push that
    // closes it.
    const int64_t coins = Coins();
    Play("push Content/Go; wait 1");
    EXPECT_EQ(Coins(), coins + 30);
}

// The rank window is opened and closed at 20 points, which fixes the place to compare with. Until
// something changes no arrow is shown; the 4000 points then lift the player, so only the upward
// one may appear.
TEST_F(SideMaps, ACityTellsWhetherThePlaceHasChangedSinceItWasLookedUp) {
    Begin("popup_tulips", 71, "4.5");
    Event().MarkIntroDone();
    Play("city 0 istanbul; push Skip; event popup_tulips 20; wait 5; push popup_city_rank/Body; wait 4; back; wait 1");
    EXPECT_FALSE(IsShown("popup_city_rank/Body/Up"));
    Play("event popup_tulips 4000; wait 5");
    EXPECT_TRUE(IsShown("popup_city_rank/Body/Up"));
    EXPECT_FALSE(IsShown("popup_city_rank/Body/Down"));
}

// A round here counts as a level won, unlike one on the trail: both the win streak and the weekly
// trophies go up.
TEST_F(SideMaps, AfterTheLastLevelTheLoungeServesMoreAndCountsAFirstPlace) {
    Begin("sunsetlounge", 81, "0");
    Play("push Episode/Lounge; wait 1; push Content/Go");
    ASSERT_TRUE(IsAt(ScreenType::SideMapScreen));
    EXPECT_TRUE(Service<GameEventManager>()->AreOthersWelcome()) << "it is home";
    // Held by reference, so the later checks read the current numbers, while the streak and
    // trophies below are copies from before the round.
    const PBGame::PBStats& stats = *Service<IPlayerManager>()->Player()->PlayerDO().Stats;
    const int streak = stats.CurrentWinStreak, trophies = Service<WeeklyLeaderboardManager>()->WeeklyTrophiesScore();
    WinRound();
    EXPECT_EQ(stats.CurrentWinStreak, streak + 1);
    EXPECT_GT(Service<WeeklyLeaderboardManager>()->WeeklyTrophiesScore(), trophies);
    // Enough points to end in first place, which the claim then adds to the leagues won.
    Event().AddScore(5000, false);
    Play("wait 3; days 4");
    ASSERT_TRUE(IsAt(ScreenType::EpisodeScreen));
    Play("wait 2; push Episode/Lounge; push Content/Claim; wait 1");
    EXPECT_EQ(stats.LeaguesWon, 1);
}

TEST_F(SideMaps, TheLoungeKeepsItsGuestUntilItHasPaid) {
    Begin("sunsetlounge", 81, "0");
    // Raises the message that asks for the next level, so the test does not depend on a button of
    // the road.
    const auto askForLevel = [&] { Service<MessageDispatcher>()->TriggerEvent(LevelFlowRequestedEvent{}); };
    askForLevel();
    Play("wait 1; push Content/Go");
    ASSERT_TRUE(IsAt(ScreenType::SideMapScreen));
    Play("wait 4; back");
    ASSERT_TRUE(IsAt(ScreenType::EpisodeScreen));

    // A new table brings another scene and another level.
    PBGame::PBPlayer& record = Service<IPlayerManager>()->Player()->PlayerDO();
    // Takes the record back by one scene, so that the last scene looks newly added. The progress
    // is erased first, because its key is read from the end of the list that the next line
    // shortens.
    record.EpisodeScenesProgress.erase(record.OpenedEpisodeScenes.back());
    record.OpenedEpisodeScenes.pop_back();
    record.CurrentEpisodeScene = record.OpenedEpisodeScenes.back();
    // A copy, since the check for new content may change the list it was read from.
    const std::string finished = record.OpenedEpisodeScenes.back();
    record.LevelStates.back()->Stage = 0;
    Service<EpisodicScenesManager>()->CheckForNewContent();
    EXPECT_EQ(Service<EpisodicScenesManager>()->CurrentScene(), finished);
    Wait(3);
    // There is a new level on the road by now, yet the request must lead to the lounge as long as
    // its round of play has not been paid out.
    askForLevel();
    EXPECT_TRUE(IsAt(ScreenType::SideMapScreen));
}

// They share a screen.
TEST_F(SideMaps, TheLoungeIsEnteredWhileATrailRunsAndCountsAlone) {
    Begin("sunsetlounge", 81, "3.5");
    // Without a running trail there would be no second event on the same screen, and the checks
    // below would prove nothing.
    ASSERT_TRUE(FindSideMap(Game(), "lanterntrail")->IsActive());
    Play("push Episode/Lounge; wait 1; push Content/Go");
    ASSERT_TRUE(IsAt(ScreenType::SideMapScreen));
    EXPECT_EQ(CurrentSideMap(Game()), &Event());
    const SideMapGameEvent& trail = *FindSideMap(Game(), "lanterntrail");
    EXPECT_TRUE(Event().CanShowInScreen(ScreenType::SideMapScreen));
    EXPECT_FALSE(trail.CanShowInScreen(ScreenType::SideMapScreen)) << "its icon would stand beside the lounge's round";
    WinRound();
    // The win must go to the lounge alone: its round moves from 0 to 1 while the trail stays at 0.
    EXPECT_EQ(std::pair(Event().CurrentRound(), trail.CurrentRound()), std::pair(1, 0));
}

// Only the lounge is left to them, though the trail, which shares its screen, comes first among the events.
TEST_F(SideMaps, WhoHasSeenEverythingStartsInTheLounge) {
    Begin("lanterntrail", 81, "3.5");
    Play("push side_map/Body; wait 2; push Go");
    ASSERT_TRUE(IsAt(ScreenType::SideMapScreen));
    // From here on Event and WinRound speak of the lounge; the trail was only needed to be entered
    // first.
    uid = "sunsetlounge";
    Play("wait 1; push Flow/Leave; wait 2; push Episode/Lounge; wait 1; push Content/Go");
    ASSERT_TRUE(IsAt(ScreenType::SideMapScreen));

    PBGame::PBPlayer& record = Service<IPlayerManager>()->Player()->PlayerDO();
    const std::string scene = record.CurrentEpisodeScene.Or("");
    auto& completed = record.EpisodeScenesProgress[scene].CompletedTasks;
    // Every task of the current scene is entered as completed, so the restart finds nothing left
    // to do on the road. Clearing the list first keeps tasks already done from being listed twice.
    completed.clear();
    for (const auto& task : SceneRules::TasksOf(scene, Service<IConfig>()->Get<SceneTaskConfig>()))
        completed.push_back(task->Uid);
    Play("restart; wait 4");
    ASSERT_TRUE(IsAt(ScreenType::SideMapScreen));
    EXPECT_EQ(CurrentSideMap(Game()), &Event());
    // The screen is checked again after a while, in case something that starts late leads the
    // player away from the lounge.
    Play("wait 4");
    EXPECT_EQ(Screens().ShownScreen(), ScreenType::SideMapScreen);
    WinRound();
    EXPECT_EQ(Event().CurrentRound(), 1);
    Play("wait 6; back");
    EXPECT_TRUE(IsAt(ScreenType::EpisodeScreen));
}

// The answer is a future: it stays open for as long as the count runs after the push, and only
// then says that the player leaves.
TEST_F(SideMaps, TheWarningCountsTheScoreDownBeforeItLetsThePlayerLeave) {
    StartFrom(17);
    const auto leaves = WarnOfLostEventScore(Game(), {.scoreWillBeLost = 250});
    Play("wait 1; expect Content/Count 250; push Content/Leave; wait 0.5");
    EXPECT_FALSE(leaves.IsDone());
    Wait(1.5);
    // The order matters, as Get is asked only once the answer is there.
    EXPECT_TRUE(leaves.IsDone() && leaves.Get());
}

// The election has eight hours left at the start, and "days 0.5" moves on by twelve, so the place
// is ready to be claimed. Collected means here that the event no longer stands as ended.
INSTANTIATE_TEST_SUITE_P(
    SideMap, PaidOnce,
    testing::Values(RewardFlow{
        .name = "Place",
        .setUp =
            "from 61; wait 2; push mayor/Body; wait 2; push Go; wait 3; event mayor_paris 3; wait 1; days 0.5; wait 5",
        .steps = "wait 2; push mayor/Body; push Content/Claim; wait 1; push Reward/Collect; wait 2",
        .isCollected = [](IContext& game) { return !FindSideMap(game, "mayor_paris")->IsEnded(); }}),
    PaidOnce::NameOf);

}  // namespace Zelk
