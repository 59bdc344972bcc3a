#include "engine/assets/Assets.h"
#include "engine/audio/AudioClip.h"
#include "level/LevelFixture.h"
#include "level/hud/GoalViewHelper.h"
#include "support/ExpectedErrors.h"
#include "support/HeapBytes.h"
#include "ui/components/ViewUtilities.h"

#include <numeric>

namespace Zelk {

constexpr int LevelsOfTheRoad = 80;

class PlayTest : public LevelFixture {
protected:
    // Until it is over; each turn is seen to its end and compared.
    void PlayToTheEnd(LevelHand::Aim aim) {
        while (Game() && !Game()->GameEnded()) {
            const int moves = Game()->RemainingMoves();
            ASSERT_TRUE(hand.Move(aim));
            EXPECT_EQ(Game()->RemainingMoves(), moves - 1);
            ASSERT_TRUE(WaitUntil([&] { return !Game()->Player().IsPlaying(); }));
            ASSERT_EQ(Difference(), "") << "after the move " << moves;
            CheckGoals();
        }
    }
    // What has flown there by now is what the board says.
    void CheckGoals() {
        auto* panel = engine::Scene::Current().FindComponent<GoalResourcesPanel>();
        for (const auto& item : panel->AllItems()) {
            EXPECT_EQ(item->Left(), GoalViewHelper::ShownCount(Game()->Goals().GoalProgressLeft(), item->GoalType()));
        }
    }
};

// By touch alone, from home to the reward and on to the next level.
TEST_F(PlayTest, WinsLevelAfterLevel) {
    Start();
    const int lives = Lives();
    for (int level = 1; level <= 3; level++) {
        SCOPED_TRACE(level);
        const int64_t coins = Coins();
        ASSERT_TRUE(Tap("Level/Play"));
        ASSERT_TRUE(Tap("StartLevelModal/Panel/Content/Play"));
        ASSERT_TRUE(WaitUntil([&] { return IsOpen(); }));
        EXPECT_EQ(Difference(), "");
        PlayToTheEnd(LevelHand::Aim::Win);
        ASSERT_TRUE(Game()->HasWon()) << "seed 1 should win";
        ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelSuccessNoLB); }));
        EXPECT_EQ(Coins(), coins + 50);
        EXPECT_EQ(Lives(), lives);
        EXPECT_EQ(Road()->GetLevelStage("level" + std::to_string(level)), 1);
        ASSERT_TRUE(Tap("Go/Next"));
        EXPECT_FALSE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelStart); }, 8))
            << "no level offers itself to somebody who can build";
    }
    EXPECT_THAT(errors, testing::IsEmpty());
}

// Each level of the road as it ships: its goals are still to do, and screen and panel follow the rules to its end. The
// short run takes those that mix the most kinds.
class RoadTest : public PlayTest, public testing::WithParamInterface<int> {};

TEST_P(RoadTest, ShowsWhatTheRulesSayToItsEnd) {
    Start();
    ASSERT_EQ(std::ssize(Road()->GetLevelStates()), LevelsOfTheRoad);
    GoToLevel(GetParam());
    for (const auto& item : engine::Scene::Current().FindComponent<GoalResourcesPanel>()->AllItems())
        EXPECT_GT(item->Left(), 0) << base::ToText(item->GoalType());
    EXPECT_EQ(Difference(), "");
    if (!std::getenv("MOSSGATE_LONG")) Game()->DebugSetMovesLeft(6);
    PlayToTheEnd(LevelHand::Aim::Win);
    EXPECT_THAT(errors, testing::IsEmpty());
}

static std::vector<int> LevelsToPlay() {
    if (!std::getenv("MOSSGATE_LONG")) return {35, 48, 63, 75};
    std::vector<int> all(LevelsOfTheRoad);
    std::iota(all.begin(), all.end(), 1);
    return all;
}
INSTANTIATE_TEST_SUITE_P(Levels, RoadTest, testing::ValuesIn(LevelsToPlay()), testing::PrintToStringParamName());

// Who swipes as fast as the board takes it plays the same level.
TEST_F(PlayTest, TakesTheNextMoveWhileTheBoardStillPlays) {
    Start(5);
    GoToLevel(5);
    for (int swipes = 0; swipes < 300 && !Game()->GameEnded(); swipes++) {
        const auto& cells = Game()->Player().Level().grid;
        const Coords from = cells.CellAt(base::Random::Shared().Range(0, cells.CellCount())).Coords();
        hand.Swipe(from, from + (swipes % 2 ? Coords(1, 0) : Coords(0, 1)));
    }
    Game()->LockInput(true);
    ASSERT_TRUE(WaitUntil([&] { return !Game()->Player().IsPlaying(); }));
    Wait(1);
    EXPECT_EQ(Difference(), "");
    EXPECT_LT(Game()->RemainingMoves(), 20);
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(PlayTest, GoesOnWithBoughtMovesAndTriesAgainAfterALoss) {
    Start();
    GoToLevel(3);
    const Grid fresh = Game()->Player().Level().grid;
    const int lives = Lives(), turns = Game()->RemainingMoves();
    SetCoins(300);
    PlayToTheEnd(LevelHand::Aim::Waste);
    EXPECT_EQ(Lives(), lives - 1);

    ASSERT_TRUE(Tap("Content/Buy"));
    EXPECT_EQ(Coins(), 50);
    ASSERT_TRUE(WaitUntil([&] { return IsOpen(); }));
    EXPECT_EQ(Game()->RemainingMoves(), 5);
    EXPECT_EQ(Difference(), "");
    PlayToTheEnd(LevelHand::Aim::Waste);

    // The second time costs more than there is.
    ASSERT_TRUE(Tap("Content/Buy"));
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::Store); }));
    Service<IModalsManager>()->CurrentActiveModal()->Hide();
    Wait(0.5);
    EXPECT_TRUE(IsModalOpen(ModalsType::LevelOutOfMoves));
    ASSERT_TRUE(Tap("Content/GiveUp"));
    ASSERT_TRUE(Tap("StartLevelModal/Panel/Content/Play"));
    ASSERT_TRUE(WaitUntil([&] { return IsOpen(); }));
    EXPECT_EQ(Game()->RemainingMoves(), turns);
    EXPECT_EQ(Game()->Player().Level().grid.CellCount(), fresh.CellCount());
    EXPECT_EQ(Difference(), "");
    EXPECT_EQ(Lives(), lives - 1);
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(PlayTest, TheLandBehindTheBoardIsThatOfTheScene) {
    Start();
    for (const std::string place : {"airport", "coast"}) {
        Service<IPlayerManager>()->Player()->PlayerDO().CurrentEpisodeScene = place;
        GoToLevel(5);
        const auto& shown = scene.FindComponent<BackgroundImageController>()->Owner().Children();
        ASSERT_EQ(shown.size(), 1u);
        EXPECT_THAT(shown[0]->Path(), testing::EndsWith(place + "_LevelBackgroundPrefab"));
        ASSERT_TRUE(Tap("Bottom/Menu") && Tap("Content/Leave") && WaitUntil([&] { return IsOnMap(); }));
    }
    EXPECT_THAT(errors, testing::IsEmpty());
}

// Both have the same view, and the second takes it while the first is still there.
TEST_F(PlayTest, ALevelOfAnotherKindMayFollowAtOnce) {
    Start();
    GoToLevel(32);
    Service<LevelStarter>()->StartLevel("level33");
    ASSERT_TRUE(
        WaitUntil([&] { return Screens().TargetScreen() == ScreenType::HelpingHands && Arrive() && IsOpen(); }));
    EXPECT_TRUE(LevelService<BoostButtonsController>()->IsAvailable("shovel"));
    EXPECT_TRUE(hand.Move(LevelHand::Aim::Win));
    EXPECT_THAT(errors, testing::IsEmpty());
}

// Nor is it a try before, or coming and going would bring more moves for the same price.
TEST_F(PlayTest, LeavingCostsAHeartOnlyOnceItHasBegun) {
    Start();
    const int lives = Lives();
    for (const int cost : {0, 1}) {
        GoToLevel(2);
        if (cost) {
            ASSERT_TRUE(hand.Move(LevelHand::Aim::Waste));
        }
        ASSERT_TRUE(Tap("Bottom/Menu"));
        ASSERT_TRUE(Tap("Content/Leave"));
        ASSERT_TRUE(!cost || Tap("Content/Quit"));
        ASSERT_TRUE(WaitUntil([&] { return IsOnMap(); }));
        EXPECT_EQ(Lives(), lives - cost);
        const auto& tries = Road()->GetLevelState("level2")->NumTimesPlayed;
        EXPECT_EQ(tries.empty() ? 0 : tries[0], cost);
    }
    EXPECT_THAT(errors, testing::IsEmpty());
}

// A win is the player's before it is seen.
TEST_F(PlayTest, SurvivesTheEndOfTheGameAtAnyPoint) {
    Start();
    GoToLevel(1);
    while (!Game()->GameEnded()) ASSERT_TRUE(hand.Move(LevelHand::Aim::Win));
    ASSERT_TRUE(Game()->HasWon());
    const int64_t coins = Coins();
    const int lives = Lives();
    Step(2);
    launcher.reset();
    Start(2);
    EXPECT_EQ(Road()->GetLastUnlockedLevel(), "level2");
    EXPECT_EQ(Coins(), coins);
    EXPECT_EQ(Lives(), lives);

    GoToLevel(2);
    ASSERT_TRUE(hand.Move(LevelHand::Aim::Win));
    Step(2);
    launcher.reset();  // in the middle of a turn
    Start(3);
    EXPECT_EQ(Road()->GetLastUnlockedLevel(), "level2");
    EXPECT_EQ(Lives(), lives - 1);
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(PlayTest, BoughtMovesAreAddedAndNoClockEndsThemEarly) {
    Start();
    std::string board = Plain;
    GoToBoard(board.replace(board.rfind('b'), 1, "b(TickingCount=1)").replace(board.find('b'), 1, "b(TickingCount=9)"));
    MatchTheRedOnes();
    ASSERT_TRUE(Game()->GameEnded());
    EXPECT_EQ(Game()->RemainingMoves(), 20) << "the move is not counted";
    ASSERT_TRUE(Tap("Content/Buy"));
    EXPECT_EQ(Game()->RemainingMoves(), 25);
    EXPECT_EQ(Board().CountAllTiles([](const Tile& tile) { return tile.GetParam(TileParamEnum::TickingCount) == 25; }),
              2);
    EXPECT_EQ(Difference(), "");
    ASSERT_TRUE(hand.Move(LevelHand::Aim::Waste));
    EXPECT_FALSE(Game()->GameEnded());
}

TEST_F(PlayTest, ATapPassesOverBonusTime) {
    Start();
    GoToBoard(Plain, [](auto& row) { row.GoodTileKindGoalsFb = {{"Red", 3}}; });
    hand.Swipe({2, 1}, {2, 0});
    ASSERT_TRUE(WaitUntil([&] { return Game()->AllowedToSkip(); }));
    Wait(0.3);
    Touch(engine::Vec2{40, 900});
    EXPECT_FALSE(Game()->Player().IsPlaying());
    EXPECT_EQ(Difference(), "");
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelSuccessNoLB); }, 1));
    Wait(2);
    EXPECT_EQ(TextOf("Triumph/Score"), ToCurrency(Game()->Goals().AccumulativeNonLimitedScore()));
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(PlayTest, AWinWithTheLastMoveHasItsBonusTimeToo) {
    Start();
    GoToBoard(Plain, [](auto& row) { row.GoodTileKindGoalsFb = {{"Red", 3}}, row.GoodTurns = 1; });
    hand.Swipe({2, 1}, {2, 0});
    ASSERT_TRUE(WaitUntil([&] { return Game()->AllowedToSkip(); }));
    EXPECT_TRUE(IsShown("BonusTimeOverlay"));
}

TEST_F(PlayTest, ATurnThatTheRulesCannotPlayLeavesTheBoardOpen) {
    support::ExpectError("could not be played");
    Start();
    GoToBoard(Plain);
    Game()->UseItem(PlayerInputItemSingleCell(BoosterItem::ExtraMove, {1, 1}));
    ASSERT_TRUE(Rest());
    EXPECT_THAT(errors, testing::ElementsAre(testing::HasSubstr("could not be played")));
    EXPECT_FALSE(Game()->IsStarted());
    MatchTheRedOnes();
    EXPECT_EQ(Game()->RemainingMoves(), 19);
    EXPECT_EQ(Difference(), "");
}

// The swap that would have won is not played for a level that is left.
TEST_F(PlayTest, LeavingInTheMiddleOfASwapEndsItThere) {
    Start();
    GoToBoard(Plain, [](auto& row) { row.GoodTileKindGoalsFb = {{"Red", 3}}; });
    const int lives = Lives();
    hand.Swipe({2, 1}, {2, 0});
    engine::Scene::Current().FindComponent<LevelScreenView>()->ExitMenu().LeaveClicked();
    ASSERT_TRUE(WaitUntil([&] { return IsOnMap(); }));
    EXPECT_EQ(Lives(), lives);
    EXPECT_EQ(Road()->GetLevelStage("level12"), 0);
    GoToLevel(1);
    ASSERT_TRUE(hand.Move(LevelHand::Aim::Win));
    ASSERT_TRUE(Rest());
    EXPECT_EQ(Difference(), "");
    EXPECT_THAT(errors, testing::IsEmpty());
}

// Level after level from the road and back, won and lost. What one of them needs is free again for the next.
TEST_F(PlayTest, PlaysOnWithoutGrowing) {
    Start();
    // A sound is decoded when it is first heard, and a rare one only after hours.
    std::vector<engine::Asset<engine::AudioClip>> sounds;
    for (const auto& name : engine::Assets::Names<engine::AudioClip>()) {
        engine::AudioClip::Prepare(sounds.emplace_back(name).Share());
    }
    const bool isLong = std::getenv("MOSSGATE_LONG");
    const std::vector<int> levels = isLong ? std::vector{1, 4, 6, 8, 11, 12, 14, 20} : std::vector{1, 4};
    const double end = base::Clock::Time() + (isLong ? 3600 : 0);
    size_t before = 0;
    for (int round = 0; base::Clock::Time() < end || round < 4; round++) {
        for (const int level : levels) {
            GoToLevel(level);
            // The first round is won and the second lost: what either shows is loaded once, and not by luck later.
            Game()->DebugSetMovesLeft(round == 1 ? 1 : isLong ? Game()->RemainingMoves() : 3);
            if (round == 0) Game()->DebugCompleteGoals();
            PlayToTheEnd(LevelHand::Aim::Win);
            // Whoever would also lose a row of wins is asked twice.
            const bool hasWon = Game()->HasWon();
            const auto isAsked = [&] { return !WaitUntil([&] { return IsShown("StartLevelModal/Panel/Close"); }, 3); };
            while (!hasWon && isAsked()) ASSERT_TRUE(Tap("Content/GiveUp"));
            ASSERT_TRUE(Tap(hasWon ? "Go/Next" : "StartLevelModal/Panel/Close"));
            ASSERT_TRUE(WaitUntil([&] { return IsOnMap(); }));
            Wait(3);
            Service<IModalsManager>()->HideAllModals();
            Service<ILivesManager>()->AddLife({.Count = 1, .Hidden = true});
        }
        if (round == (isLong ? 10 : 2)) before = support::HeapBytes();  // until then pools may fill
    }
    EXPECT_LT(double(support::HeapBytes()), double(before) + 1'000'000);
    EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace Zelk
