/*
 * Plays one player input on a small board and checks the outcome: refused inputs, swaps and taps
 * on specials, booster items, and what happens when a turn ends. OneTurn does all the work in its
 * constructor, which sets up the level, keeps a copy of the board and runs the simulation; the
 * tests then only read the level, the record and that copy. Board is the shared 4 by 4 layout,
 * with y 0 at its last line, twelve plain tiles and four specials.
 */
#include "base/Error.h"
#include "match3/rules/BoardText.h"
#include "match3/rules/search/SearchMatchesSystem.h"
#include "match3/rules/turn/GravitySystem.h"

#include <gmock/gmock.h>

using namespace Zelk;
using enum SimulationResult;

namespace {

// One turn on a little board whose goal is far away.
class OneTurn {
public:
    OneTurn(std::string_view board, const PlayerInput& input, int goal = 1000000, int moves = 0) {
        level.grid = ReadBoard(board);
        // A fixed seed makes each turn come out the same on every run.
        level.random.Reset(3);
        level.remainingMoves = moves;
        GoalState goals;
        goals.AddNewGoal(GoalType::Score, goal);
        // With a goal of 0 no goal is loaded at all, and the level counts as won. The tests use
        // this to see which result goes first.
        if (goal > 0) level.goals.RefreshForLevel(goals);
        params.Settings = std::make_shared<SimulationSettings>();
        params.UsedKinds = {TileKinds::Green, TileKinds::Yellow, TileKinds::Blue, TileKinds::Red, TileKinds::Purple};
        // The copy has to be taken before the simulation, which changes level.grid in place.
        before = level.grid;
        GravitySystem().CreateSimulation(level, input, params, record);
    }

    template <class Action>
    int Count() const {
        // As gives null for an action of another type, so only those of the asked type are
        // counted.
        int count = 0;
        for (int place = 0; place < record.Actions.Count(); ++place)
            count += record.Actions.As<Action>(place) != nullptr;
        return count;
    }
    bool IsRefused() const {
        // A refusal needs all three: the result Fail, an empty record, and a board equal to the
        // copy. A failure that had already moved a tile would not pass.
        return record.Result == Fail && !record.IsNotEmpty() && before.FirstDifference(level.grid).empty();
    }

    LevelState level;
    SimulationInputParams params;
    Grid before;
    GameSimulation record;
};

constexpr std::string_view Board = "g y b p\n"
                                   "r r * r\n"
                                   "y b g p\n"
                                   "b = + @\n";

}  // namespace

TEST(Input, WhatDoesNothingLeavesNoTrace) {
    // Several rows are near misses. In the fourth, the swap would line up r r r in the upper row,
    // but the tile to be moved is iced. Others tap a special held by a chain or ivy, or aim
    // outside the board.
    const struct {
        const char* board;
        PlayerInput input;
    } cases[] = {
        {"r g b\ng b r", PlayerInputSwap({0, 0}, {1, 0})},
        {"r g b\ng b r", PlayerInputSwap({0, 0}, {-1, 0})},
        {"* g b\ng b r", PlayerInputSwap({0, 1}, {0, 1})},
        {"r r g(IceLayerCount=1)\ng b r", PlayerInputSwap({2, 0}, {2, 1})},
        {"r g b\ng b r", PlayerInputSingleTap({0, 0})},
        {"*(ChainLayerCount=1) g\ng b", PlayerInputDoubleTap({0, 1})},
        {"*/Ivy g\ng b", PlayerInputDoubleTap({0, 1})},
        {"@ Litter\n= *", PlayerInputDoubleTap({0, 1})},
        {"@ g\ng b", PlayerInputItemSingleCell(BoosterItem::CreateBomb, {0, 1})},
        {". g\ng b", PlayerInputItemSingleCell(BoosterItem::CreateBomb, {0, 1})},
        {"Bush(SizeX=2,SizeY=1) .", PlayerInputItemSingleCell(BoosterItem::CreateBomb, {0, 0})},
        {"r g\ng b", PlayerInputItemSingleCell(BoosterItem::Shovel, {5, 5})},
        {"r DropItem\ng b", PlayerInputItemWind({0, 1}, {1, 1})},
        {"r r\ng b", PlayerInputItemWind({0, 1}, {1, 1})},
        {"BlinkingTile:r r\ng b", PlayerInputItemSingleCell(BoosterItem::Shovel, {0, 1})},
        {"./Water ./Water\ng b", PlayerInputItemSingleCell(BoosterItem::Horizontal, {0, 1})},
    };
    for (const auto& [board, input] : cases)
        EXPECT_TRUE(OneTurn(board, input).IsRefused()) << board << " " << input.ToString();
    // An item of None is an error of the caller and throws, unlike a move that merely does
    // nothing.
    EXPECT_THROW(OneTurn(Board, PlayerInputItemSingleCell(BoosterItem::None, {0, 0})), base::BadCall);
}

TEST(Input, SwapsAndTapsSetOffSpecials) {
    const auto dies = [](const PlayerInput& input, Coords special) {
        const OneTurn turn(Board, input);
        // The special is looked up by its id, not its place, because a swap or a fall may have put
        // another tile in its cell.
        return turn.record.Result != Fail && !turn.level.grid.FindCellByTileId(turn.before.GetCell(special)->Tile.Id);
    };
    EXPECT_TRUE(dies(PlayerInputSwap({2, 2}, {2, 3}), {2, 2})) << "a bomb with a plain tile";
    EXPECT_TRUE(dies(PlayerInputSwap({2, 3}, {2, 2}), {2, 2})) << "a plain tile with a bomb";
    EXPECT_TRUE(dies(PlayerInputSingleTap({1, 0}), {1, 0}));
    EXPECT_TRUE(dies(PlayerInputSwap({1, 0}, {2, 0}), {1, 0})) << "a line breaker with a propeller";
    EXPECT_TRUE(dies(PlayerInputItemSingleCell(BoosterItem::Shovel, {0, 0}), {0, 0}));
}

TEST(Input, ItemsMakeSpecials) {
    // Cell {0, 1} holds a plain y. The new special must still stand there after the turn, so
    // making it does not set it off.
    const struct {
        PlayerInput input;
        TileAsset asset;
    } cases[] = {
        {PlayerInputItemCreateLineBreaker({0, 1}, SimplifiedDirections::Horizontal), TileAsset::RowBreaker},
        {PlayerInputItemCreateLineBreaker({0, 1}, SimplifiedDirections::Vertical, true), TileAsset::ColumnBreaker},
        {PlayerInputItemSingleCell(BoosterItem::CreateBomb, {0, 1}), TileAsset::Bomb},
        {PlayerInputItemSingleCell(BoosterItem::CreateColorBombButler, {0, 1}), TileAsset::ColorBomb},
        {PlayerInputItemSingleCell(BoosterItem::CreatePropeller, {0, 1}), TileAsset::Propeller}};
    for (const auto& [input, asset] : cases)
        EXPECT_EQ(OneTurn(Board, input).level.grid.GetCell({0, 1})->Tile.Asset, asset) << input.ToString();
}

TEST(Input, BalloonAndRainChooseTheirCells) {
    const OneTurn balloon(Board, PlayerInputItemSingleCell(BoosterItem::Balloon, {0, 0}));
    const ActionItemBalloon* action = nullptr;
    for (int place = 0; !action; ++place) action = balloon.record.Actions.As<ActionItemBalloon>(place);
    ASSERT_EQ(action->CoordsList.Count(), 5);
    // The tap is at {0, 0}, so the squared magnitude is also the distance from the tap. The cells
    // must not come nearer as the list goes on; the first one is left out of the comparison.
    for (int i = 2; i < 5; ++i)
        EXPECT_GE(Coords(action->CoordsList[i]).SqrMagnitude(), Coords(action->CoordsList[i - 1]).SqrMagnitude());
    // Two cells are fewer than the five a balloon takes on the larger board, and it still
    // succeeds.
    EXPECT_EQ(OneTurn("g y", PlayerInputItemSingleCell(BoosterItem::Balloon, {0, 0})).record.Result, Success);

    // The amount is a share of the twelve plain tiles: 0.5 gives 6, and 7 is capped at all 12. A
    // share of 0 is refused.
    EXPECT_EQ(OneTurn(Board, PlayerInputItemRain(0.5f)).record.HitPositions.Count(), 6);
    EXPECT_EQ(OneTurn(Board, PlayerInputItemRain(7)).record.HitPositions.Count(), 12);
    EXPECT_TRUE(OneTurn(Board, PlayerInputItemRain(0)).IsRefused());
}

TEST(EndOfTurn, ClocksRunOutUnlessTheLevelIsWon) {
    // Swapping the g and r at the right of the upper row makes r r r, which does not include the
    // ticking p. That move runs its clock from 1 to nothing, the shovel leaves the clock alone,
    // and a won level goes before the lost clock.
    constexpr std::string_view board = "r r g r\ng b p(TickingCount=1) b\nb g b g\n* p g p";
    EXPECT_EQ(OneTurn(board, PlayerInputSwap({2, 3}, {3, 3})).record.Result, SuccessTickingBombLose);
    EXPECT_EQ(OneTurn(board, PlayerInputItemSingleCell(BoosterItem::Shovel, {0, 0})).record.Result, Success);
    EXPECT_EQ(OneTurn(board, PlayerInputSwap({2, 3}, {3, 3}), 0).record.Result, SuccessWin);
}

TEST(EndOfTurn, TilesHealAfterAMoveThatSparesThem) {
    constexpr std::string_view board = "r r g r p g\n- - - - - Sticker(AdjacentHp=1,PerTurnAutoHealHpValue=3)\n"
                                       "* - - - - b";
    const OneTurn turn(board, PlayerInputSwap({2, 2}, {3, 2}));
    // The match is at x 0 to 2, away from the sticker at x 5. Its layers rise from 1 to the value
    // 3, not by 3 to 4.
    EXPECT_EQ(turn.level.grid.GetCell({5, 1})->Tile.GetParam(TileParamEnum::AdjacentHp), 3);
}

TEST(EndOfTurn, NoMoveAndNoShuffleLoses) {
    // The shovel leaves too little for a move, and shuffling cannot help. The same board with no
    // goal left is a win, so winning is decided first.
    EXPECT_EQ(OneTurn("r g", PlayerInputItemSingleCell(BoosterItem::Shovel, {0, 0})).record.Result, SuccessShuffleLose);
    EXPECT_EQ(OneTurn("r g", PlayerInputItemSingleCell(BoosterItem::Shovel, {0, 0}), 0).record.Result, SuccessWin)
        << "all is done already";
}

TEST(EndOfTurn, EveryMoveLeftIsAComet) {
    // All 16 tiles are plain, so 0, 3 and 100 moves give 0, 3 and 16 comets. The title and victory
    // come even with no moves left, and no boost may remain on the board at the end.
    for (const int moves : {0, 3, 100}) {
        const OneTurn turn("g y b p\nr y r g\ny b g p\nb r y b", PlayerInputNone(), 0, moves);
        EXPECT_EQ(turn.record.Result, SuccessWin);
        EXPECT_EQ(turn.Count<ActionVictory>(), 1);
        EXPECT_EQ(turn.Count<ActionBonusTimeTitle>(), 1);
        EXPECT_EQ(turn.Count<ActionDimBoard>(), 2);
        EXPECT_FALSE(SearchMatchesSystem::AreAnyBoost(turn.level.grid));
        EXPECT_EQ(turn.Count<ActionComet>(), std::min(moves, 16)) << "one for each plain tile at most";
    }
}
