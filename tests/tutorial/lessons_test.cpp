/*
 * Plays the lessons of the match-3 levels and checks that they come to an end, refuse other swaps
 * and let go of the level, also when a window, a restart or leaving comes in between. The usual
 * path is Begin, then ObeyToTheEnd, then ExpectFreeLevel. IsTaught asks the controller whether a
 * step is current, IsAsked whether the overlay wants something right now; an interruption shows in
 * the second while the first may stay true. The last two tests play no level: they load the boards
 * named in the config and hold them against the sub-steps of the lessons.
 */
#include "config/tables/System.h"
#include "hud/flow/FlowController.h"
#include "hud/tutorial/TutorialElementsHighlighter.h"
#include "level/LevelFixture.h"
#include "tutorial/TutorialPlaybackController.h"
#include "tutorial/lessons/Match3Tutorial.h"

namespace Zelk {

// The lessons in levels, obeyed by touch alone.
class LessonsTest : public LevelFixture, public testing::WithParamInterface<int> {
protected:
    // Tutorials are switched on before the level is entered, so that the lesson is found on
    // arrival. It must become current within three seconds.
    void Begin(int level) {
        Start();
        Play("tutorial on");
        GoToLevel(level);
        ASSERT_TRUE(WaitUntil([&] { return IsTaught(); }, 3));
    }
    bool IsTaught() { return Service<TutorialPlaybackController>()->CurrentStep(); }
    // Each round obeys once, then waits up to 15 seconds until the lesson is gone or asks for the
    // next thing. Five rounds are the limit: a lesson that wants more is still current after the
    // loop and fails the last check instead of hanging the test.
    void ObeyToTheEnd() {
        for (int steps = 0; IsTaught() && steps < 5; steps++) {
            Play("obey");
            WaitUntil([&] { return !IsTaught() || IsAsked(); }, 15);
        }
        EXPECT_FALSE(IsTaught());
    }
    // Without an overlay nothing is asked. An overlay alone isn't enough either, since it can be
    // there while it asks for nothing.
    bool IsAsked() {
        auto* overlay = scene.FindComponent<TutorialOverlay>();
        return overlay && overlay->Asked();
    }

    // Nothing dimmed, lifted or held back.
    void ExpectNoTrace() {
        // Half a second passes first, so that what the end of a step sets off has time to finish.
        Wait(0.5);
        EXPECT_FALSE(scene.FindComponent<TutorialOverlay>());
        for (const char* element : {"Goals", "Moves", "Hammer", "Vertical", "Horizontal", "SuperBoost"}) {
            EXPECT_FALSE(TutorialElementsHighlighter::IsHighlighted(element)) << element;
        }
        EXPECT_FALSE(Service<FlowController>()->IsBlockedByTutorial());
    }
    // Proves by use that touches get through again: the menu opens and closes by tapping, and then
    // a winning move is made by hand on the board.
    void ExpectFreeLevel() {
        ExpectNoTrace();
        ASSERT_TRUE(Tap("Bottom/Menu"));
        ASSERT_TRUE(Tap("Content/Continue"));
        EXPECT_TRUE(hand.Move(LevelHand::Aim::Win));
    }
};

TEST_P(LessonsTest, DoingWhatIsAskedLeadsThroughEach) {
    Begin(GetParam());
    ObeyToTheEnd();
    ExpectFreeLevel();
}
// One test for each of the levels 1 to 9, so Begin also demands that each of them has a lesson.
// The TEST_F tests can share this fixture because they don't call GetParam, which has a value only
// in TEST_P.
INSTANTIATE_TEST_SUITE_P(Levels, LessonsTest, testing::Values(1, 2, 3, 4, 5, 6, 7, 8, 9));

TEST_F(LessonsTest, OtherSwapsAreRefused) {
    Begin(6);
    Wait(1);
    // Counted when the lesson is already running; the same number after both swipes means that
    // neither was taken as a move. The second swipe lies in the light, so being lit alone doesn't
    // make a swap allowed.
    const int moves = Game()->RemainingMoves();
    hand.Swipe({1, 0}, {1, 1});  // in the dark
    hand.Swipe({3, 4}, {3, 3});  // in the light
    Wait(1);
    EXPECT_EQ(Game()->RemainingMoves(), moves);
}

TEST_F(LessonsTest, WhatOnlyPowerUpsHarmIsShownWithThem) {
    Start();
    Play("tutorial on");
    for (const int level : {51, 66, 72, 77, 78}) {
        SCOPED_TRACE(level);
        GoToLevel(level);
        // Asked, not just taught: the allowed tiles are compared below, so the lesson has to have
        // reached the point where it wants a move.
        ASSERT_TRUE(WaitUntil([&] { return IsAsked(); }, 9));
        int rockets = 0;
        for (const Cell& cell : Game()->Player().ShownGrid().Cells()) {
            if (cell.Tile.Speciality != TileSpeciality::RowBreaker) continue;
            rockets++;
            // Each row breaker on the shown board must be among the tiles the player may move.
            // With two on the board, both have to be found in the list, not just one.
            EXPECT_TRUE(std::ranges::count(Game()->AllowedToMoveTiles, cell.Coords()));
        }
        // Without this the loop above would also pass on a board that shows no row breaker at all.
        EXPECT_GT(rockets, 0);
    }
}

TEST_F(LessonsTest, TheFirstBoosterIsAPresentUntilItsLevelIsWon) {
    Begin(4);
    // Adds the difference, so that exactly two are owned whatever was there before: with none it
    // adds 2, with five it adds -3.
    Things().AddBooster("shovel", 2 - Things().GetBoosterAmount("shovel"));
    ObeyToTheEnd();
    ASSERT_TRUE(Rest());
    // The shovel used in the lesson cost nothing, so there are still two. The next one, used below
    // after the lesson, is paid for and leaves one.
    EXPECT_EQ(Things().GetBoosterAmount("shovel"), 2);
    ASSERT_TRUE(Tap("BoosterItem-shovel/Body/Plate"));
    Touch(Coords(3, 3));
    ASSERT_TRUE(Rest());
    EXPECT_EQ(Things().GetBoosterAmount("shovel"), 1);
    // The lesson is over, but the booster stays tied to level4 until that level has been passed.
    // Then the answer is an empty string.
    EXPECT_EQ(Service<TutorialPlaybackController>()->TutorialLevelUidByBooster("shovel"), "level4");
    PassLevelsBefore(5);
    EXPECT_EQ(Service<TutorialPlaybackController>()->TutorialLevelUidByBooster("shovel"), "");
}

TEST_F(LessonsTest, WhoComesHomeBeforeALessonHasEnoughOfWhatItTeaches) {
    Start();
    Play("tutorial on");
    // Sets the amount, restarts and returns what is owned after arriving, so any difference was
    // added on the way home.
    const auto comeHomeWith = [&](int shovels) {
        Things().AddBooster("shovel", shovels - Things().GetBoosterAmount("shovel"));
        Play("restart; wait 1");
        EXPECT_TRUE(Arrive());
        return Things().GetBoosterAmount("shovel");
    };
    EXPECT_EQ(comeHomeWith(1), 1);
    PassLevelsBefore(4);
    // With level 4 next, one shovel is filled up to three, while five stay five: it is a lower
    // limit and not a gift of fixed size. Before level 4 comes next, and after it is passed, one
    // stays one.
    EXPECT_EQ(comeHomeWith(1), 3);
    EXPECT_EQ(comeHomeWith(5), 5);
    const auto tutorials = Service<TutorialPlaybackController>();
    EXPECT_TRUE(tutorials->IsLevelBusyWithTutorial("level4", 0));
    // The second argument decides too: the same level that is busy with 0 is free with 1.
    EXPECT_FALSE(tutorials->IsLevelBusyWithTutorial("level4", 1));
    EXPECT_FALSE(tutorials->IsLevelBusyWithTutorial("level10", 0));
    PassLevelsBefore(5);
    EXPECT_EQ(comeHomeWith(1), 1);
}

// --- Cut short in the middle ---

TEST_F(LessonsTest, BackAPauseAndALostConnectionDisturbNothing) {
    Begin(4);
    // Obeying first and waiting three seconds puts the interruptions inside the lesson. The back
    // key comes twice, once while online and once while offline, and neither may end the lesson.
    Play("obey; wait 3; back; pause; resume; offline; wait 2; back; online");
    EXPECT_TRUE(IsTaught());
    ObeyToTheEnd();
    ExpectFreeLevel();
}

TEST_F(LessonsTest, AWindowThatOpensOverItCanBeClosed) {
    Begin(4);
    Play("obey; wait 3");
    Service<IModalsBuilder>()->Open(ModalsType::NoConnectionModal, ShowMode::Immediate);
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::NoConnectionModal); }));
    Wait(1);
    // While the window is open the overlay asks for nothing. The tap on the close button then has
    // to reach the window, and the lesson has to ask again within three seconds.
    EXPECT_FALSE(IsAsked());
    EXPECT_TRUE(Tap("Panel/Close"));
    EXPECT_TRUE(WaitUntil([&] { return IsAsked(); }, 3));
    ObeyToTheEnd();
    ExpectFreeLevel();
}

TEST_F(LessonsTest, TheMenuOfTheLevelIsNeverCovered) {
    Begin(1);
    Wait(1);
    ASSERT_TRUE(Tap("Bottom/Menu"));
    Wait(1);
    EXPECT_FALSE(IsAsked());
    ASSERT_TRUE(Tap("Content/Continue"));
    EXPECT_TRUE(WaitUntil([&] { return IsAsked(); }, 3));
}

TEST_F(LessonsTest, ALessonWaitsUntilTheMenuOfTheLevelIsClosed) {
    Start();
    Play("tutorial on");
    GoToLevel(9);
    // The condition itself clicks: each time it is polled it presses the menu, if the level's view
    // exists yet, until the panel is shown. This way the menu is open as early as possible, before
    // the lesson has asked for anything.
    const auto openMenu = [&] {
        if (auto* view = scene.FindComponent<LevelScreenView>()) view->MenuClicked();
        return IsShown("ExitMenu/Panel");
    };
    ASSERT_TRUE(WaitUntil(openMenu, 5));
    // Longer than the three seconds in which a lesson otherwise has to start, so the silence is
    // due to the open menu.
    Wait(4);
    EXPECT_FALSE(IsAsked());
    ASSERT_TRUE(Tap("Content/Continue"));
    EXPECT_TRUE(WaitUntil([&] { return IsAsked(); }, 3));
    ObeyToTheEnd();
    ExpectFreeLevel();
}

TEST_F(LessonsTest, LeavingTakesAllOfItAlong) {
    Begin(4);
    Play("obey; wait 3");
    Screens().ShowScreen(ScreenType::EpisodeScreen);
    ASSERT_TRUE(WaitUntil([&] { return IsOnMap(); }));
    // There is no level to play on any more, so only the traces are checked and not a free level.
    ExpectNoTrace();
}

TEST_F(LessonsTest, OnlyWhatWasCutShortByARestartComesAgain) {
    Begin(4);
    Play("obey; wait 3; restart; wait 1");
    ASSERT_TRUE(Arrive());
    ExpectNoTrace();
    GoToLevel(4);
    // The restart came before the lesson was finished, so it starts again. After the second
    // restart it has been finished, and two seconds in the level pass without it.
    ASSERT_TRUE(WaitUntil([&] { return IsTaught(); }, 3));
    ObeyToTheEnd();
    Play("restart; wait 1");
    ASSERT_TRUE(Arrive());
    GoToLevel(4);
    Wait(2);
    EXPECT_FALSE(IsTaught());
}

TEST_F(LessonsTest, WhatTheBoardDoesNotAllowIsPassedOver) {
    Start();
    GoToLevel(2);
    // Five sub-steps that can't be fulfilled on this board. Each has to be skipped, so the whole
    // must be done within five seconds and count as a success, not as a failure.
    SubStepSetup swap, tap, booster, use, superBoost;
    swap.ShowHand = tap.ShowHand = true;
    swap.TileCoords = {3, 1};  // to its right, which matches nothing
    tap.TileKind = "Toad";
    tap.HandMovement = HandMovement::Tap;
    booster.CompleteCondition = CompleteCondition::BoostEnabled;  // it is locked
    booster.Arrow = Match3Element::Vertical;
    use.CompleteCondition = CompleteCondition::BoostDisabled;
    superBoost.CompleteCondition = CompleteCondition::SuperBoostActivated;
    superBoost.SuperBoostValue = 1;
    IContext& context = LevelHand::Services();
    const TutorialSetup setup(context, "impossible", "level2");
    TutorialStep step(context, setup);
    // Played directly, without the controller and without switching tutorials on. The run is
    // declared after the step it works on, so it is also destroyed before it.
    const auto run = PlayMatch3Tutorial(step, {.SubSteps = {swap, tap, booster, use, superBoost}});
    EXPECT_TRUE(WaitUntil([&] { return run.IsDone(); }, 5));
    EXPECT_TRUE(run.Succeeded());
}

// --- The content ---

TEST_F(LessonsTest, EachKindLiesOnTheFirstBoardOfItsLesson) {
    Start();
    const auto loader = Service<ILevelLoader>();
    int kinds = 0;
    for (const auto& [uid, row] : Service<IConfig>()->Get<TutorialConfig>()) {
        const auto lesson = row->Type == "Match3TutorialSetup" ? Match3Tutorial::Find(row->Prefab) : std::nullopt;
        // Keeps only lessons whose first sub-step points at the kind they are named after; rows of
        // other types have no lesson here and are skipped as well.
        if (!lesson || lesson->SubSteps[0].TileKind != row->Prefab) continue;
        const auto loading = loader->LoadLevel(loader->StartDataOf(row->LevelUid));
        ASSERT_TRUE(WaitUntil([&] { return loading.IsDone(); }));
        EXPECT_FALSE(CellsOfKind(loading.Get()->File.Grid, row->Prefab).IsEmpty()) << uid;
        kinds++;
    }
    // Guards the filter above: if it let nothing through, the loop would pass without having
    // checked a board.
    EXPECT_GT(kinds, 40);
}

// Where a swap is shown, the light falls on what it brings together.
TEST_F(LessonsTest, AtLeastThreeOfAKindStandOutBeforeTheFirstSwap) {
    Start();
    const auto loader = Service<ILevelLoader>();
    for (const char* name : {"Rockets", "Crates", "Trowel", "SuperBoost", "Grass", "Rainbow"}) {
        const auto rows = Service<IConfig>()->Get<TutorialConfig>();
        const auto row = std::ranges::find(rows, name, [](const auto& one) { return one.second->Prefab; });
        const auto loading = loader->LoadLevel(loader->StartDataOf((*row).second->LevelUid));
        ASSERT_TRUE(WaitUntil([&] { return loading.IsDone(); }));
        const auto lesson = Match3Tutorial::Find(name);
        // The first sub-step that shows the hand; its rectangles are what is lit at the first
        // swap.
        const auto swap = std::ranges::find(lesson->SubSteps, true, &SubStepSetup::ShowHand);
        std::map<TileKinds, int> lit;
        for (const Cell& cell : loading.Get()->File.Grid.Cells()) {
            // Both corners belong to the rectangle: from (2, 1) to (4, 1) it covers three cells. A
            // cell in two overlapping rectangles is still counted once.
            const auto isIn = [at = cell.Coords()](const SwapRect& rect) {
                return at.X >= rect.BottomLeft.X && at.X <= rect.TopRight.X && at.Y >= rect.BottomLeft.Y &&
                       at.Y <= rect.TopRight.Y;
            };
            if (cell.HasTile() && std::ranges::any_of(swap->HighlightingRects, isIn)) lit[cell.Tile.Kind]++;
        }
        // Tiles without a kind would otherwise count as a group of their own and could reach
        // three.
        lit.erase(TileKinds::None);
        const auto most = std::ranges::max_element(lit, {}, [](const auto& kind) { return kind.second; });
        // With three lit tiles of one kind and two of another the result is 3, which is enough. If
        // nothing is lit there is no largest entry, and 0 fails the check.
        EXPECT_GE(most == lit.end() ? 0 : most->second, 3) << name;
    }
}

}  // namespace Zelk
