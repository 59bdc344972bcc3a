/*
 * Runs the move pickers on small boards and compares the chosen swap, written as two coordinates
 * with y counted from the bottom. Level sets up a turn around a board with a single goal, and the
 * pickers read its grid, goals and parameters. The boards offer several moves at once, so the
 * tests fix which one ranks higher: pairs of specials, longer rows, matches that serve the goal,
 * or squares. The last test measures the weight of a grid alone.
 */
#include "match3/rules/HitTurn.h"

#include "match3/rules/assist/MovePickers.h"

#include <gmock/gmock.h>

using namespace Zelk;

namespace {

// The goal of 100000 is far more than one move can earn, so it stays open whatever a picker tries.
struct Level : HitTurn {
    explicit Level(std::string_view board, GoalType goal = GoalType::Score, int moves = 20) : HitTurn(board) {
        GoalState goals;
        goals.AddNewGoal(goal, 100000);
        level.goals.RefreshForLevel(goals);
        level.remainingMoves = moves;
    }
};

std::string TextOf(const PossibleMove& move) {
    return Coords(move.FirstCell).ToString() + Coords(move.SecondCell).ToString();
}

}  // namespace

TEST(MovePickers, TheObviousMove) {
    // In the last board the red at [3,0] rises and closes a row of four, while swapping [3,1] with
    // [4,1] would give only three. In the two boards before it, the pair of specials further right
    // is preferred to = and * side by side.
    const struct {
        const char* board;
        const char* move;
    } cases[] = {
        // five in a row before two colour bombs
        {"r r b r r *\ng y r y g b\n@ @ g b y y", "[2,1][2,2]"},
        {"g y b\n@ @ g", "[0,0][1,0]"},
        {"= * g @ + y", "[3,0][4,0]"},
        {"= * g + | y", "[3,0][4,0]"},
        {"g r r b r\ny b g r y", "[3,0][3,1]"},
    };
    GravitySystem gravity;
    for (const auto& [board, move] : cases) {
        const Level play(board);
        const auto best = OptimalMovePicker::GetBestPossibleMove(play.level, play.params, gravity);
        ASSERT_TRUE(best) << board;
        EXPECT_EQ(TextOf(*best), move) << board;
    }
}

// Of three plain matches one hits the crate.
TEST(MovePickers, ServeTheGoals) {
    Level play("Sticker(AdjacentHp=1) r r b r p\n"
               "g                     y b r p o\n"
               "y                     g y b o g\n"
               "b                     o g g y g",
               GoalType::Stickers);
    // As written, the greens at [2,0] and [3,0] could be joined by the one at [5,0]; orange takes
    // that match away.
    play.level.grid.GetCell({2, 0})->Tile.Kind = TileKinds::Orange;
    const Grid before = play.level.grid;
    const auto useful = UsefulMovesPicker::GetBestPossibleMove(play.level, play.params, true);
    ASSERT_TRUE(useful);
    // The red from [3,2] closes the row r r r r, whose left end lies beside the Sticker at [0,3].
    EXPECT_EQ(TextOf(*useful), "[3,2][3,3]");
    GravitySystem gravity;
    EXPECT_EQ(*OptimalMovePicker::GetBestPossibleMove(play.level, play.params, gravity), *useful);
    EXPECT_EQ(play.level.grid.FirstDifference(before), "") << "they only try";
    EXPECT_EQ(play.level.goals.GetLeftGoalCount(GoalType::Stickers), 100000);
}

TEST(MovePickers, Hints) {
    SearchMatchesSystem::Moves moves;
    // Starts as true, so the false expected below must have been written by the call, although it
    // finds no move.
    bool highlight = true;
    EXPECT_FALSE(HintSystemMovePicker::GetBestPossibleMoves(Level("r g b").level, Level("r").params, moves, highlight));
    EXPECT_FALSE(highlight);
    const Level plain("r r b r\ng y r y");
    EXPECT_TRUE(HintSystemMovePicker::GetBestPossibleMoves(plain.level, plain.params, moves, highlight));
    EXPECT_TRUE(highlight);
    // Two swaps would match here; only the one that makes four reds is offered, not the one that
    // makes three.
    EXPECT_EQ(moves.size(), 1u);
    const Level last("r r b r\ng y r y", GoalType::Score, 1);
    EXPECT_TRUE(HintSystemMovePicker::GetBestPossibleMoves(last.level, last.params, moves, highlight));
    const Level boosters("= | g * *");
    // Cleared so that the size below counts the moves of this call alone: = with |, and * with *.
    moves.clear();
    EXPECT_TRUE(HintSystemMovePicker::GetBestPossibleMoves(boosters.level, boosters.params, moves, highlight));
    EXPECT_EQ(moves.size(), 2u) << "all that are as good";
}

// Above, four of a colour; below, three on grass.
TEST(MovePickers, HintsServeTheGoalsBeforeTheyMakeSpecials) {
    const Level play("g  g  p  g\n"
                     "r  y  g  y\n"
                     "y  r  b  p\n"
                     "b' b' r' p'",
                     GoalType::Backgrounds);
    SearchMatchesSystem::Moves moves;
    bool highlight = true;
    ASSERT_TRUE(HintSystemMovePicker::GetBestPossibleMoves(play.level, play.params, moves, highlight));
    ASSERT_EQ(moves.size(), 1u);
    // Lifting the g at [2,2] would make four in the top row, but lowering the b at [2,1] makes
    // three on marked cells, and Backgrounds is the goal.
    EXPECT_EQ(TextOf(moves[0]), "[2,0][2,1]");
    EXPECT_FALSE(highlight);
}

// Also on boards where squares are the only thing to make.
TEST(MovePickers, Squares) {
    const Level play("r r g b\nr g r y", GoalType::Blue);
    const auto useful = UsefulMovesPicker::GetBestPossibleMove(play.level, play.params, false);
    ASSERT_TRUE(useful);
    // The red at [2,0] could also rise to [2,1] for a row of three, yet the move to [1,0], which
    // completes the square, is expected.
    EXPECT_EQ(useful->Matches[0].MatchType, MatchType::Square);
}

TEST(MovePickers, WhatIsLeftToDo) {
    const auto weight = [](std::string_view board) {
        Grid grid = ReadBoard(board);
        grid.RefreshMultiSizeMarks();
        return OptimalMovePicker::EvaluateGridWeight(grid);
    };
    EXPECT_EQ(weight("r g b"), 1.5f);
    EXPECT_EQ(weight("r\" g ."), 5);
    // Differences cancel out what both boards share. A Sticker in a spawner cell weighs 1800 more,
    // and an item above an exit weighs 1000 less than one above a plain cell.
    EXPECT_EQ(weight("Sticker(AdjacentHp=2)^") - weight("Sticker(AdjacentHp=2)"), 1800);
    EXPECT_EQ(weight("DropItem\n._") + 1000, weight("DropItem\n."));
    EXPECT_LT(weight("@ @ r"), weight("@ r @"));
}
