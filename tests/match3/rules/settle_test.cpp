/*
 * Checks how tiles fall, slide and come to rest on boards written as text, top row first, with y 0
 * in the bottom row. Falling holds a turn and its fall routes, and each step brings the routes up
 * to date with the grid before the settling system uses them. The last tests ask the routing and
 * path helpers directly, without a fall.
 */
#include "match3/rules/HitTurn.h"

using namespace Zelk;

namespace {

// Settles step by step, without new tiles and matches.
class Falling {
public:
    explicit Falling(std::string_view board) : _turn(board) {}

    SettleTilesSystem::Step Step() {
        _routes.Update(_turn.level.grid);
        return _turn.turn.settle.SettleOneTurn(_turn.turn, _routes);
    }
    std::string Board() const { return WriteBoard(_turn.level.grid); }
    std::string AtRest() {
        // The step after the last move still reports settled tiles, so rest means neither flag is
        // set. The cap ends a board that never rests.
        for (int step = 0; step < 100; ++step)
            if (const auto now = Step(); !now.IsTileMoved && !now.IsTileSettled) break;
        return Board();
    }
    Turn& turn() { return _turn.turn; }

private:
    HitTurn _turn;
    FallRoutes _routes;
};

}  // namespace

TEST(Settling, ColumnFallsAsOne) {
    Falling falling("r\ng\n.");
    SettleTilesSystem::Step step = falling.Step();
    EXPECT_TRUE(step.IsTileMoved);
    EXPECT_FALSE(step.IsTileSettled);
    EXPECT_EQ(falling.Board(), ".\nr\ng\n");
    step = falling.Step();
    EXPECT_FALSE(step.IsTileMoved);
    EXPECT_TRUE(step.IsTileSettled);
}

TEST(Settling, WhereTilesComeToRest) {
    // In the two refused slides the empty cell belongs to a column that is fed from above, by g or
    // by the spawner. The spawner makes nothing here, so its cell stays empty.
    const struct {
        const char* what;
        const char* board;
        // Compared as plain text, so it must carry the column padding that WriteBoard puts in.
        const char* atRest;
    } cases[] = {
        {"over a hole", "r\n-\n.", ".\n-\nr\n"},
        {"over water", "r\n./Water\n.", ".\n./Water\nr\n"},
        {"a chained tile stays", "r(ChainLayerCount=1)\n.", "r(ChainLayerCount=1)\n.\n"},
        {"it slides past one that stays", "r               -\nSticker(AdjacentHp=1) .",
         ".                     -\nSticker(AdjacentHp=1) r\n"},
        {"south-east comes first", "- r -\n. p .\n- - -", "- . -\n. p r\n- - -\n"},
        {"not under a column that is still to fall",
         "-                     g\nr                     .\nSticker(AdjacentHp=1) .",
         "-                     .\nr                     .\nSticker(AdjacentHp=1) g\n"},
        {"nor beside a spawner", "r                     .^\nSticker(AdjacentHp=1) .",
         "r                     .^\nSticker(AdjacentHp=1) .\n"},
        {"an item leaves at the way out", "DropItem\n._", ".\n._\n"},
    };
    for (const auto& [what, board, atRest] : cases) EXPECT_EQ(Falling(board).AtRest(), atRest) << what;
}

TEST(Settling, LocksHoldEverything) {
    Falling falling("r\n.");
    falling.turn().settle.AddFreezeLock(7);
    EXPECT_TRUE(falling.Step().IsTileFrozen);
    EXPECT_EQ(falling.Board(), "r\n.\n");
    falling.turn().settle.RemoveFreezeLock(7);
    EXPECT_EQ(falling.AtRest(), ".\nr\n");
}

// Both ends lead to each other: the tile rests after so many rounds.
TEST(Settling, TeleportsInARingEnd) {
    Falling falling("r -\n. -");
    Grid& grid = falling.turn().grid;
    // The bottom cell leads to the top one and gravity leads back down, so without a limit the
    // tile would circle and the loop would reach 100.
    grid.CreateTeleportFromTo({0, 0}, {0, 1});
    int steps = 0;
    while (falling.Step().IsTileMoved) ASSERT_LT(++steps, 100);
    EXPECT_EQ(falling.Board(), "./TeleportEnd   -\nr/TeleportStart -\n");
}

// A tile that lands on one which completes a match will fall on with it.
TEST(Settling, OnAMatchIsNotAtRest) {
    Falling falling("- b -\n- . -\nr r r");
    falling.Step();
    EXPECT_FALSE(falling.Step().IsTileSettled);
}

TEST(FallRoutes, CellsInThePath) {
    const Grid grid = ReadBoard("r r r\nr r r\nr r r");
    CellSet cells;
    RoutingCellSystem::CollectCoordsInCellPath(grid, *grid.GetCell({0, 2}), cells);
    // One cell in the top row, two in the middle and three at the bottom: what a fall straight
    // down or diagonally can reach from the left corner.
    EXPECT_EQ(cells.Count(), 6);
    EXPECT_FALSE(cells.Contains({1, 2}));
}

TEST(FallRoutes, GondolaTakesTheShortestWay) {
    const Grid grid =
        ReadBoard("./Water ./Water         ./Water\n./Water -               ./Water\n. ./Water ./Water/FlagEnd");
    // Both ends count: {0,2}, {1,2}, {2,2}, {2,1}, {2,0}. The way down the left side would be as
    // long, but {0,0} has no water.
    const CoordsList way = PathFactory::GetGondolaPath(grid, {0, 2});
    ASSERT_EQ(way.Count(), 5);
    EXPECT_EQ(Coords(way[4]), Coords(2, 0));
}
