/*
 * Checks when the level suggests a move and which one, and when the shovel is worth suggesting.
 * The Hints fixture opens a level and lets time pass with Wait, while Shows polls for the move
 * that another thread finds. The last test needs no level: it hands goals and a small board
 * straight to the shovel's condition.
 */
#include "level/HintSystem.h"
#include "level/LevelFixture.h"
#include "match3/rules/BoardText.h"
#include "match3/rules/assist/MovePickers.h"

#include <thread>

namespace Zelk {

struct Hints : LevelFixture {
    void SetUp() override {
        Start();
        GoToLevel(3);
        // Both pointers belong to the scene and are looked up only after the level is open.
        hints = scene.FindComponent<HintSystem>();
        board = scene.FindComponent<GridController>();
    }
    // Only the moment in which a hint shows is known; its move is found on another thread.
    bool Shows(const PossibleMove& move) {
        // At most 30 rounds of 20 ms, about 0.6 seconds of real time. The sleep lets the other
        // thread work, and the Step lets the game take up its result.
        for (int frame = 0; frame < 30 && hints->CurrentMove() != move; frame++) {
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
            Step();
        }
        return hints->CurrentMove() == move;
    }

    HintSystem* hints;
    GridController* board;
};

TEST_F(Hints, WalkThroughTheBestMovesAndBeginAgainAfterATouch) {
    SearchMatchesSystem::Moves best;
    bool isOutlined = true;
    // The picker that fills this list gives the order expected of the hints.
    HintSystemMovePicker::GetBestPossibleMoves(Game()->Player().Level(), Game()->Player().Params(), best, isOutlined);
    Wait(2.5);
    EXPECT_FALSE(hints->CurrentMove());
    // 2.5 passed without a hint and 0.6 more makes 3.1, so the first one falls due in between.
    Wait(0.6);
    EXPECT_TRUE(Shows(best[0]));
    EXPECT_EQ(board->Floor().outlined.IsEmpty(), !isOutlined);
    Wait(6);
    // The remainder leads back to the first move if there is only one.
    EXPECT_TRUE(Shows(best[1 % best.size()]));
    // A press outside the grid counts as a touch too: it clears hint and outline, and the list
    // begins again at best[0].
    board->Pressed(Coords::OutOfGrid);
    EXPECT_FALSE(hints->CurrentMove());
    EXPECT_TRUE(board->Floor().outlined.IsEmpty());
    Wait(6);
    EXPECT_TRUE(Shows(best[0]));

    ASSERT_TRUE(Tap("Bottom/Menu") && Tap("Switches/Hints") && Tap("Content/Continue"));
    Wait(15);
    EXPECT_FALSE(hints->CurrentMove());
    // The player's switch and the system's own are separate, and hints need both. Here the first
    // is turned on while the second is off.
    hints->SetHintsActiveAndEnabled(false);
    Service<UserSettings>()->SetHintsOn(true);
    Wait(15);
    EXPECT_FALSE(hints->CurrentMove());
    hints->SetHintsActiveAndEnabled(true);
    Wait(3.1);
    EXPECT_TRUE(Shows(best[0]));
}

TEST(ShovelHint, ComesWhenLittleIsLeftToDig) {
    const auto isDue = [](int grass, int ice, int items) {
        GoalState left;
        left.AddNewGoal(GoalType::Backgrounds, grass);
        left.AddNewGoal(GoalType::IceCubes, ice);
        left.AddNewGoal(GoalType::DropItems, items);
        GoalsSystem goals;
        goals.RefreshForLevel(left);
        return ShovelGoalTargetCondition::IsSatisfiedBy(goals);
    };
    // The amounts are not simply added: 2 and 1 are due, yet 3 of grass alone are not. Items to
    // drop count neither for nor against.
    EXPECT_TRUE(isDue(2, 1, 9));
    EXPECT_FALSE(isDue(3, 0, 0));
    EXPECT_FALSE(isDue(0, 0, 1));
    const CellSet targets = ShovelGoalTargetCondition::FindTargetCoords(ReadBoard("r' g b(IceLayerCount=1)"));
    // The marked r and the iced b are worth digging, the plain g between them is not.
    EXPECT_TRUE(targets.Contains({0, 0}) && !targets.Contains({1, 0}) && targets.Contains({2, 0}));
}

}  // namespace Zelk
