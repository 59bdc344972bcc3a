/*
 * Follows attempts at a level from the first move to their end and checks what they cost and
 * bring: lives, coins, streaks, boosters and progress. Most tests open a board with GoToBoard,
 * bend its config row to end after one turn or one match, and then press the buttons of the
 * windows that follow. Race and Reporter stand in for game services and log their calls as text,
 * so that the order can be compared too. A restart in the middle of a test shows what was saved at
 * that point.
 */
#include "engine/app/Application.h"
#include "engine/ui/Canvas.h"
#include "level/LevelFixture.h"
#include "level/LevelHelper.h"
#include "level/LoadLevelAsyncCommand.h"
#include "level/modals/OutOfMovesController.h"
#include "level/modals/StartLevelController.h"

namespace Zelk {

using testing::ElementsAre;
using testing::IsEmpty;

// What an attempt costs and brings.
class ResultsTest : public LevelFixture {
protected:
    void SetUp() override { Start(); }
    // The override is static, so without this reset the next test would load its levels at the
    // forced stage.
    void TearDown() override { LevelHelper::PlayOnlyStageOverride.reset(); }

    // Three reds are a single match, so MatchTheRedOnes alone wins such a level.
    static void WonAtOnce(ProgressionLevelConfig& row) { row.GoodTileKindGoalsFb = {{"Red", 3}}; }
    static void OneMove(ProgressionLevelConfig& row) { row.GoodTurns = 1; }
    // This is the player's own record and not a copy, so tests can also set a streak through it
    // before they play.
    PBGame::PBStats& Stats() { return *Service<IPlayerManager>()->Player()->PlayerDO().Stats; }
    // A failed ASSERT leaves only this helper, and the calling test goes on.
    void GiveUpAndRetry() {
        ASSERT_TRUE(Tap("Content/GiveUp"));
        ASSERT_TRUE(Tap("Content/Play"));
        ASSERT_TRUE(WaitUntil([&] { return IsOpen(); }));
    }
};

// An event manager that writes each call into heard, so a test can check both which calls came and
// in what order. Its losses are of different types, because the out-of-moves window warns of some
// together and of others on a page of their own.
struct Race : base::Service, IGameEventMatch3Manager {
    void ProcessOnFirstMove() override { heard += "first "; }
    void ProcessOnLevelWin() override { heard += "win "; }
    void ProcessOnLevelLose() override { heard += "lose "; }
    void ProcessOnExit(bool) override { heard += "exit "; }
    void AddLosses(std::vector<LevelLoss>& losses) const override {
        losses.push_back(LevelLoss::Streak(OutOfMovesContentTypes::CompetitionEvent, "icon_trophy", 2, "race"));
        losses.push_back({OutOfMovesContentTypes::RoyaleEvent, "loading_balloon", "0/7"});
        losses.push_back({OutOfMovesContentTypes::RuveduPerks, "icon_gift"});
    }
    std::string heard;
};

// The hook is registered for the whole test program, but it adds a manager only where a test has
// provided a Race. The cast back to Race needs an object owned by a shared_ptr, hence make_shared
// in the tests.
static void JoinRace(IContext& context, ScreenType, GameEventMatch3ManagersCollection& managers) {
    if (const auto race = context.Find<Race>())
        managers.AddManager(std::static_pointer_cast<Race>(race->shared_from_this()));
}
LEVEL_HOOK("race of the tests", JoinRace);

TEST_F(ResultsTest, AWinWithTheLastMoveIsAWinAndIsBookedOnce) {
    // Hear is called before the level opens, and the lists it returns by reference fill up as
    // events arrive.
    const auto& finished = Hear<LevelFinishedEvent>();
    const auto& predicted = Hear<LevelResultPredicted>();
    const auto& ended = Hear<LevelEndedEvent>();
    const int64_t coins = Coins();
    // The comma runs both helpers on the same row, so the only turn is also the winning one.
    GoToBoard(Plain, [](auto& row) { WonAtOnce(row), OneMove(row); });
    MatchTheRedOnes();
    // The wait gives a second booking time to show up before the events are counted.
    Wait(2);
    ASSERT_EQ(finished.size(), 1u);
    EXPECT_TRUE(finished[0].isWin());
    EXPECT_EQ(predicted.size(), 1u);
    ASSERT_EQ(ended.size(), 1u);
    EXPECT_EQ(ended[0].LevelOutcome, LevelOutcome::Win);
    EXPECT_EQ(Coins(), coins + 70);
    EXPECT_EQ(Lives(), 5);
    EXPECT_EQ(Stats().CurrentWinStreak, 1);
}

TEST_F(ResultsTest, ClosingTheGameDoesNotAvertALoss) {
    const auto race = std::make_shared<Race>();
    Provide<Race>(race);
    Stats().CurrentWinStreak = 4;
    GoToBoard(Plain, OneMove);
    MatchTheRedOnes();
    Play("until Content/GiveUp");
    // The first restart finds an attempt that ended without an answer to the offer and books it as
    // a loss. The second must leave the numbers as they are: win streak 0, loss streak 1, one loss
    // on the road.
    for (int start = 0; start < 2; start++) {  // it counts once
        Play("restart; wait 1");
        EXPECT_EQ(Stats().CurrentWinStreak, 0);
        EXPECT_EQ(Stats().GlobalLossStreak, 1);
        EXPECT_EQ(Road()->GetTotalLoses(), 1);
    }
    Play("popups on; screen EarthScreen; wait 3; screen EpisodeScreen; until Content/Message");
    EXPECT_THAT(TextOf("Content/Message"),
                testing::AllOf(testing::HasSubstr("heart you were playing for is lost, and your winning"),
                               testing::HasSubstr("at stake in events")));
    Play("wait 1; push Content/Ok; wait 1; restart; wait 5");
    EXPECT_FALSE(IsShown("Content/Message")) << "it is told once";
}

TEST_F(ResultsTest, WhatAClosedGameHasCostIsNoNewsToWhoHasPlayedOn) {
    GoToBoard(Plain, OneMove);
    MatchTheRedOnes();
    // The restart books the loss while popups are still off, so its message is pending. The win
    // that follows has to drop it before popups are turned on.
    Play("until Content/GiveUp; restart; until Level/Play; wait 1");
    GoToBoard(Plain, WonAtOnce);
    MatchTheRedOnes();
    Play("popups on; push Go/Next; wait 5");
    EXPECT_FALSE(IsShown("Content/Message"));
}

TEST_F(ResultsTest, AWinGivesBackNoLifeThatWasNotSpent) {
    // One life is spent first, because with all hearts full the cap could hide a life that was
    // wrongly given back.
    Service<ILivesManager>()->SpendLife(true);
    Things().AddItem("life_inf", 30);
    ASSERT_TRUE(Service<ILivesManager>()->IsInfiniteLivesActive());
    const int lives = Lives();
    GoToBoard(Plain, WonAtOnce);
    MatchTheRedOnes();
    ASSERT_TRUE(Game()->HasWon());
    EXPECT_EQ(Lives(), lives);
}

TEST_F(ResultsTest, EndlessLivesThatRunOutBeforeTheFirstMoveLeaveNoDebt) {
    // The item lasts one minute and the wait below is 61 seconds. The level is thus entered on
    // endless lives but begun without them, with no heart to take, and the win must not return
    // one.
    Things().AddItem("life_inf", 1);
    Play("lives 0");
    GoToBoard(Plain, WonAtOnce);
    Wait(61);
    ASSERT_FALSE(Service<ILivesManager>()->IsInfiniteLivesActive());
    MatchTheRedOnes();
    ASSERT_TRUE(Game()->HasWon());
    EXPECT_EQ(Lives(), 0);
}

TEST_F(ResultsTest, ABoardThatCannotBeShuffledCostsNothing) {
    Stats().CurrentWinStreak = 4;
    // The red at the top right moves down beside the two others and completes the bottom row.
    // After this one match the few tiles left cannot be shuffled into another.
    GoToBoard("- - r\nr r b\n");
    MatchTheRedOnes();
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelOutOfMoves); }, 5));
    EXPECT_EQ(TextOf("Content/Buy/Text"), "") << "nothing is sold";
    ASSERT_TRUE(Tap("Content/Again"));
    EXPECT_EQ(Lives(), 5);
    // A streak that stays at 4 and a loss streak of 0 show that the attempt was not booked as a
    // loss, just as the full hearts show that it cost no life.
    EXPECT_EQ(Stats().CurrentWinStreak, 4);
    EXPECT_EQ(Stats().GlobalLossStreak, 0);
}

TEST_F(ResultsTest, AnotherTryBeginsAfresh) {
    const auto& firstMoves = Hear<FirstLevelMoveEvent>();
    GoToBoard(Plain, OneMove);
    MatchTheRedOnes();
    ASSERT_TRUE(Tap("Content/Buy"));
    EXPECT_EQ(Game()->ExtraMovesAdded(), 5);
    // Cutting the five bought moves to one lets a single wasted move end the attempt.
    Game()->DebugSetMovesLeft(1);
    ASSERT_TRUE(hand.Move(LevelHand::Aim::Waste));
    Things().AddItem("extra_move", 2);
    GiveUpAndRetry();
    Wait(1);
    EXPECT_EQ(Lives(), 4) << "moves that are brought along are no first move";
    EXPECT_EQ(Stats().GlobalLossStreak, 1);
    // The row's one turn and the two moves from the bag make 3. The five bought in the attempt
    // before are gone, so ExtraMovesAdded is 2 and not 7.
    EXPECT_EQ(Game()->RemainingMoves(), 3);
    EXPECT_EQ(Game()->ExtraMovesAdded(), 2);
    EXPECT_EQ(TextOf("Beat/Number"), "3");
    EXPECT_EQ(Things().GetItemCount("extra_move"), 0);

    // The level's own first move is the third.
    const size_t told = firstMoves.size();
    // The count is compared with told because the attempt before has already raised its own event.
    for (const size_t more : {0, 0, 1}) {
        ASSERT_TRUE(hand.Move(LevelHand::Aim::Waste));
        EXPECT_EQ(firstMoves.size(), told + more);
    }
    // The first purchase costs 250 and the next one more, so with exactly 250 coins the button
    // works only if the price has been reset.
    SetCoins(250);
    ASSERT_TRUE(Tap("Content/Buy"));
    EXPECT_EQ(Coins(), 0) << "the prices begin again";
    EXPECT_THAT(errors, IsEmpty());
}

// It was opened between the swipe and its turn.
TEST_F(ResultsTest, TheMenuNeverPromisesAFreeExitThatCostsALife) {
    GoToBoard(Plain);
    // The swipe is only accepted here; the game has not started, and at this moment leaving would
    // still be free. The waits let the turn run while the menu is open, and the message has to
    // follow that change.
    hand.Swipe({2, 1}, {2, 0});
    ASSERT_FALSE(Game()->IsStarted());
    engine::Application::BackPressed.Guarded();
    Wait(1);
    ASSERT_TRUE(Tap("Content/Leave"));
    Wait(0.6);
    EXPECT_EQ(TextOf("Content/Message"), Service<ILocalizationManager>()->getLocalizedText("LEVEL_LEAVE_LIFE"));
}

// --- More moves ---

TEST_F(ResultsTest, WhatWasPaidForMovesComesBackIfTheGameEndsBeforeOneIsMade) {
    // In the first round the bought moves are left untouched and the restart pays the coins back.
    // In the second one of them is used, and the price stays paid.
    for (const bool isUsed : {false, true}) {
        SCOPED_TRACE(isUsed);
        SetCoins(1000);
        GoToBoard(Plain, OneMove);
        MatchTheRedOnes();
        ASSERT_TRUE(Tap("Content/Buy"));
        Wait(2);
        const int64_t left = Coins();
        EXPECT_LT(left, 1000);
        // The short circuit makes the move only when isUsed is true; otherwise the assertion holds
        // without touching the board.
        ASSERT_TRUE(!isUsed || hand.Move(LevelHand::Aim::Waste));
        Play("wait 2; restart; wait 3");
        EXPECT_EQ(Coins(), isUsed ? left : 1000);
    }
}

TEST_F(ResultsTest, AFingerThatStillTapsTheBoardNeitherBuysNorGivesUp) {
    GoToBoard(Plain, OneMove);
    const int64_t coins = Coins();
    hand.Swipe({2, 1}, {2, 0});
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelOutOfMoves); }));
    // The touches have to land just after the window has opened, while it still ignores them.
    // After a longer wait they would be real presses.
    Wait(0.15);
    const auto& window = engine::Scene::Current().FindComponent<OutOfMovesViewPresenter>()->Owner();
    for (const char* button : {"Panel/Content/Buy", "Panel/Content/GiveUp"}) {
        Touch(window.Find(button)->Rect()->WorldCentre().Xy());
    }
    EXPECT_EQ(Coins(), coins);
    EXPECT_TRUE(IsModalOpen(ModalsType::LevelOutOfMoves));
}

TEST_F(ResultsTest, MovesCostMoreEachTimeAndBringBoostersUnlessTheyComeFromTheBag) {
    SetCoins(5000);
    const int rockets = Things().GetBoosterAmount("linecrush");
    // Resting at the end matters, because the special tiles are counted right after this and a
    // falling board could still change their number.
    const auto runOut = [&] {
        Game()->DebugSetMovesLeft(1);
        ASSERT_TRUE(hand.Move(LevelHand::Aim::Waste));
        ASSERT_TRUE(Rest());
    };
    Things().AddItem("extra_moves_5", 1);
    GoToBoard(Plain);
    // The first offer is paid with the item from the bag, so the coins stay at 5000. The next
    // costs 250 and leaves 4750, the third costs 400 and leaves 4350.
    for (const int64_t left : {5000, 4750, 4350}) {
        runOut();
        const int specials = CountSpecials();
        ASSERT_TRUE(Tap("Content/Buy"));
        ASSERT_TRUE(WaitUntil([&] { return IsOpen(); }) && Rest());
        EXPECT_EQ(Coins(), left);
        EXPECT_EQ(Game()->RemainingMoves(), 5);
        // The comparison adds 0 or 1: only the third offer puts a special tile on the board.
        EXPECT_EQ(CountSpecials(), specials + (left == 4350));
        EXPECT_EQ(Difference(), "");
    }
    EXPECT_EQ(Things().GetItemCount("extra_moves_5"), 0);
    EXPECT_EQ(Things().GetBoosterAmount("linecrush"), rockets) << "it was a gift";
    EXPECT_THAT(errors, IsEmpty());
}

TEST(OutOfMovesOffer, GrowsWithTheTriesAndReadsItsBoosters) {
    // The step with the highest key that is not above the number of tries counts, whatever order
    // the steps are listed in. Four tries lie between 3 and 6 and so give 7 moves, while ten are
    // past the last step and give 10. With no steps at all the answer is 5.
    const base::OrderedMap<int, int> steps{{6, 10}, {1, 5}, {3, 7}};
    for (const auto& [tries, moves] : {std::pair(0, 5), {3, 7}, {4, 7}, {10, 10}}) {
        EXPECT_EQ(OutOfMovesController::MovesFor(tries, steps), moves) << tries;
    }
    EXPECT_EQ(OutOfMovesController::MovesFor(9, {}), 5);
    // Commas and semicolons both separate, spaces around a name are cut off, and pieces that hold
    // no name, such as the empty one or the lone plus, are dropped.
    EXPECT_THAT(OutOfMovesController::SplitBoosters(" bomb,,linecrush;+"), ElementsAre("bomb", "linecrush"));
    EXPECT_THAT(OutOfMovesController::SplitBoosters(",;"), IsEmpty());
}

TEST_F(ResultsTest, PointsCountForMoreAtALaterStage) {
    PassLevelsBefore(13);
    // The row gets turns and goals for the Better stage, with the goals copied from the Good one,
    // so that the later stage can be played on this board.
    GoToBoard(Plain, [](ProgressionLevelConfig& row) {
        row.BetterTurns = 20;
        row.BetterTileKindGoalsFb = row.GoodTileKindGoalsFb;
    });
    EXPECT_EQ(Game()->Player().Params().StageScoreMultiplier, 1.5f);
}

TEST_F(ResultsTest, GivingUpPassesTheWarningsAndALookAtTheBoardChangesNothing) {
    const auto race = std::make_shared<Race>();
    Provide<Race>(race);
    const auto text = [&](const char* id) { return Service<ILocalizationManager>()->getLocalizedText(id); };
    GoToBoard(Plain, OneMove);
    MatchTheRedOnes();
    ASSERT_TRUE(WaitUntil([&] { return IsShown("OutOfMovesPanel/Panel"); }));
    // The key comes 0.05 seconds after the panel appears, too early to count as an answer to it.
    Play("wait 0.05; back; wait 1");
    EXPECT_EQ(TextOf("Warning/Text"), "") << "the key was for the level's menu";

    ASSERT_TRUE(Tap("OutOfMovesPanel/Panel/Close"));
    // Closing does not give up yet. It leads to the first warning, which joins the royale event
    // and the perks in one text; the next press shows the competition's warning, and only the one
    // after that ends the attempt.
    EXPECT_EQ(TextOf("Warning/Text"), text("KVR_OOM_RUVEDUPERKS_ROYALEEVENT_MERGED_TEXT"));
    ASSERT_TRUE(Tap("Panel/ShowBoard"));
    EXPECT_EQ(TextOf("Warning/Text"), "");
    Wait(0.4);
    const float lowestCell = LevelService<GridController>()->ToWorldPosition({0, 0}).y;
    // The edge stays 0 if no viewer is found, so the check for more than 0 keeps the comparison
    // with the lowest cell from passing on nothing.
    float scrimsEdge = 0;
    engine::Scene::Current().Visit([&scrimsEdge](engine::SceneObject& object) {
        if (object.GetComponent<OutOfMovesMatch3BoardViewer>())
            scrimsEdge = engine::Canvas::ScreenRect(*object.Find("Lower")->Rect()).Max().y;
    });
    EXPECT_GT(scrimsEdge, 0);
    EXPECT_LT(scrimsEdge, lowestCell);
    ASSERT_TRUE(Tap("OutOfMovesPanel/Peek"));
    ASSERT_TRUE(Tap("Content/GiveUp"));
    EXPECT_EQ(TextOf("Warning/Text"), text("KVR_COMPETITION_EVENT_OOM_WARNING_TEXT"));
    // Looking at the board and paging through the warnings must not report a loss, so the log
    // still holds only the first move.
    EXPECT_EQ(race->heard, "first ");
    ASSERT_TRUE(Tap("Content/GiveUp"));
    EXPECT_EQ(race->heard, "first lose ");
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(ResultsTest, AGivenHeartComesOnTopOfTheOneThatAWinReturns) {
    const int lives = Lives();
    GoToBoard(Plain);
    MatchTheRedOnes();
    EXPECT_EQ(Lives(), lives - 1);
    // Ignoring the cap keeps the gift from being swallowed when the hearts are full. From 5 lives
    // the first move leaves 4, the gift makes 5, and the heart returned by the win makes 6.
    Service<ILivesManager>()->AddLife({.IsIgnoreCap = true});
    Play("done; play 1; wait 1");
    EXPECT_EQ(Lives(), lives + 1);
}

// --- Between two tries ---

TEST_F(ResultsTest, WithoutAHeartTheRetryWaitsAndLeadsBackToTheRoad) {
    while (Lives() > 1) Service<ILivesManager>()->SpendLife(true);
    // Only one heart is left at this point and the lost attempt takes it, so the first press of
    // Play opens the window for lives instead of the level.
    GoToBoard(Plain, OneMove);
    MatchTheRedOnes();
    ASSERT_TRUE(Tap("Content/GiveUp"));
    ASSERT_TRUE(Tap("Content/Play"));
    ASSERT_TRUE(Tap("OutOfLivesModal/Panel/Close"));
    ASSERT_TRUE(Tap("Content/Play"));
    ASSERT_TRUE(Tap("Content/Refill"));
    EXPECT_EQ(Lives(), 5);
    // The lost level is still loaded behind this window, so closing it has to lead to the map and
    // not back to a finished board.
    ASSERT_TRUE(Tap("StartLevelModal/Panel/Close"));
    EXPECT_TRUE(WaitUntil([&] { return IsOnMap(); }));
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(ResultsTest, EverySecondLossBringsAdvice) {
    GoToBoard(Plain, OneMove);
    for (const bool isAdvised : {false, true, false}) {
        MatchTheRedOnes();
        ASSERT_TRUE(Tap("Content/GiveUp"));
        ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelStart); }));
        const auto buttons =
            engine::Scene::Current().FindComponent<StartLevelViewPresenter>()->GetComponentsInChildren<BoostButton>();
        // The count is compared with a bool, so an advised retry must have exactly one hinting
        // button and the others none.
        EXPECT_EQ(std::ranges::count_if(buttons, &BoostButton::IsHinting), isAdvised);
        ASSERT_TRUE(Tap("Content/Play"));
        ASSERT_TRUE(WaitUntil([&] { return IsOpen(); }));
    }
}

// --- Loading ---

TEST_F(ResultsTest, AnotherStageIsPlayedWithoutTouchingTheSavedOne) {
    PassLevelsBefore(2);
    LevelHelper::PlayOnlyStageOverride = Stage::Good;
    Service<LevelStarter>()->StartLevel("level1");
    // The condition is evaluated again and again until the board is open, so the saved stage is
    // checked all through the loading and not just at its end.
    ASSERT_TRUE(WaitUntil([&] {
        EXPECT_EQ(Road()->GetLevelStage("level1"), 1);
        return IsOpen();
    }));
    const auto level = LevelService<LevelHolder>()->level;
    EXPECT_FALSE(level->IsReplay);
    EXPECT_EQ(level->Stage(), Stage::Better);
}

TEST_F(ResultsTest, ALoadThatFailsOrComesLateLeavesTheCurrentLevel) {
    auto row = std::make_shared<ProgressionLevelConfig>();
    row->Uid = "isle1";
    row->LocationUid = "isle";
    LoadSideMapLevelAsyncCommand missing(row);
    missing.Execute(LevelHand::Services());
    Step(2);
    EXPECT_EQ(missing.CurrentStatus(), CommandStatus::Failure);

    // The using declarations take over the constructors and make SetStatus callable from here, so
    // the test can fail the command itself.
    struct Late : LoadLevelAsyncCommand {
        using LoadLevelAsyncCommand::LoadLevelAsyncCommand, LoadLevelAsyncCommand::SetStatus;
    } late(Service<ILevelLoader>()->StartDataOf("level9"));
    late.Execute(LevelHand::Services());
    // The command is failed while its loading is still under way. The half second lets the load
    // finish, and its late result must not become the current level.
    late.SetStatus(CommandStatus::Failure, "too long");
    Wait(0.5);
    EXPECT_EQ(Service<IPlayerManager>()->CurrentLevel(), nullptr);
}

TEST_F(ResultsTest, ALevelOfTheDebugStarterTakesNobodyFurther) {
    Service<DebugLevelStarter>()->StartLevel("level7");
    ASSERT_TRUE(WaitUntil([&] { return IsOpen(); }));
    // Completing the goals does not end the level by itself; the move after it brings the win.
    Game()->DebugCompleteGoals();
    ASSERT_TRUE(hand.Move(LevelHand::Aim::Win));
    ASSERT_TRUE(Game()->HasWon());
    EXPECT_EQ(Road()->GetLastUnlockedLevel(), "level1");
    EXPECT_THAT(errors, IsEmpty());
}

// --- Reports ---

struct Reporter : base::Service, ILevelAnalyticsReporter {
    // The calls are logged in heard as words with a space after each, so one comparison covers the
    // whole attempt and a repeated or misplaced call shows up.
    void LevelStarted(const Level& level, const std::string&) override { heard += level.LevelUid() + " "; }
    void RegisterFirstMove() override { heard += "first "; }
    void RegisterPlayerMove(const RandomState& random, const PlayerInput&) override {
        heard += "move ";
        // This is the state handed over with the move, kept to be compared with the one read from
        // the game beforehand.
        before = random;
    }
    void RegisterWastedMove() override { heard += "wasted "; }
    // The comparison adds 1 for a red tile and 0 for any other.
    void RegisterItemDestroyedOn(const Tile& tile) override { reds += tile.Kind == TileKinds::Red; }
    void MovesBought(const std::vector<std::pair<std::string, int64_t>>& price) override {
        heard += fmt::format("bought:{} ", price.at(0).second);
    }
    void RegisterMovesAdded(const RandomState&, int moves) override { heard += fmt::format("+{} ", moves); }
    void ReportLevelEnded(const Level&, const LevelEnd& end) override { heard += base::ToText(end.Outcome); }

    std::string heard;
    RandomState before;
    int reds = 0;
};

TEST_F(ResultsTest, TheGamesReporterHearsOfTheWholeAttempt) {
    const auto reporter = std::make_shared<Reporter>();
    Provide<ILevelAnalyticsReporter>(reporter);
    GoToBoard(Plain, OneMove);
    // The state is read before the swipe that does nothing, so the later comparison also proves
    // that such a swipe uses up no random numbers.
    const auto random = Game()->RandomState();
    hand.Swipe({0, 5}, {1, 5});  // does nothing
    Wait(0.6);
    MatchTheRedOnes();
    EXPECT_EQ(reporter->before, random);
    // The goal starts at 900 reds, so what has been taken off it must equal the tiles reported as
    // destroyed.
    EXPECT_EQ(reporter->reds, 900 - Game()->Goals().GetLeftGoalCount(GoalType::Red));
    ASSERT_TRUE(Tap("Content/Buy"));
    ASSERT_TRUE(Tap("Bottom/Menu"));
    ASSERT_TRUE(Tap("Content/Leave") && Tap("Content/Quit"));
    Wait(1.5);
    // The useless swipe leaves no word here, and the match counts as both the first move and a
    // move. Quitting with bought moves left is reported as Exit and not as a loss.
    EXPECT_EQ(reporter->heard, "level12 first move bought:250 +5 Exit");
}

}  // namespace Zelk
