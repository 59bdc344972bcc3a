/*
 * Tests rectangles, searches on a grid, the side that flights bend to, and damage counts, each
 * with objects of a few cells or entries. Grids come from ReadBoard, where the first row of the
 * text has the highest y. The tests share no state, so their order does not matter.
 */
#include "match3/rules/BoardText.h"
#include "match3/rules/DamageCounter.h"
#include "match3/rules/GridQueries.h"

#include <gtest/gtest.h>

using namespace Zelk;

TEST(Rectangle, EdgesBelongToItOnlyWhereSaid) {
    // The fields are x, y, width and height. `square` ends at x = 2, where `beside` starts, so
    // they share an edge but no area: the intersection keeps the common stretch from y = 1 to 2
    // with a width of 0.
    const Rectangle square{0, 0, 2, 2}, beside{2, 1, 3, 3};
    EXPECT_FALSE(square.Contains(Coords(2, 0)));
    EXPECT_TRUE(square.Bordered({2, 0}));
    EXPECT_TRUE(square.BorderWith(beside));
    EXPECT_FALSE(square.IntersectsWith(beside));
    EXPECT_EQ(Rectangle::Intersect(square, beside), (Rectangle{2, 1, 0, 1}));
    EXPECT_TRUE(Rectangle::Intersect(square, {3, 0, 1, 1}).IsEmpty());
    EXPECT_EQ(Rectangle::Union(square, beside), (Rectangle{0, 0, 5, 4}));
    Rectangle grown = square;
    grown.Inflate(1, 1);
    EXPECT_EQ(grown, (Rectangle{-1, -1, 4, 4}));
    EXPECT_TRUE(grown.Contains(square));
}

TEST(GridQueries, FindColoursAndClosedWays) {
    Grid grid = ReadBoard("g r g\ng g Hive\nr . g");
    // The reds are at [1,2] and [0,0]. The rectangle starts at their upper left corner and
    // measures distances between cells, so the width is 1 - 0 = 1 and the height 0 - 2 = -2.
    EXPECT_EQ(GetBoundingRect(grid, TileKinds::Red), (Rectangle{0, 2, 1, -2}));
    EXPECT_FALSE(GetBoundingRect(grid, TileKinds::Blue));
    EXPECT_EQ(GetTilesAround(grid, {0, 0}).Count(), 3);

    EXPECT_FALSE(IsRouteBlocked(grid, {0, 2}, {0, 0}));
    EXPECT_TRUE(IsRouteBlocked(grid, {2, 2}, {2, 0}));
    EXPECT_TRUE(IsRouteBlocked(grid, {0, 2}, {1, 2})) << "nothing falls sideways";
    // With the way east closed, the tile drops to [0,1] and slides from there to [1,0]. The wall
    // below [0,2], added next, closes that way too.
    grid.AddWallBetween({0, 2}, CardinalDirections::E);
    EXPECT_FALSE(IsRouteBlocked(grid, {0, 2}, {1, 0})) << "it slides one row further down";
    grid.AddWallBetween({0, 2}, CardinalDirections::S);
    EXPECT_TRUE(IsRouteBlocked(grid, {0, 2}, {1, 0}));
}

TEST(GridQueries, FlightsKnowTheEdgeBesideThem) {
    const TrajectoryMultiplierDeterminer board(ReadBoard("r r r r r r r r r"));
    // Nine columns have their middle at 4, which gives 0. For the pair 8 and 1 the left side wins.
    const std::pair<std::vector<int>, int> cases[] = {{{1}, -1}, {{7}, 1}, {{4}, 0}, {{8, 1}, -1}};
    for (const auto& [columns, side] : cases) EXPECT_EQ(board.GetTrajectoryMultiplier(columns), side);
    // The last column is 8, so a point at 8 is still inside and one at 8.5 is not.
    EXPECT_FALSE(board.IsPointOutsideBoardRegion({8, 1}, 1, 0));
    EXPECT_TRUE(board.IsPointOutsideBoardRegion({8.5f, 1}, 1, 0));
}

TEST(DamageCounter, CountsAndLimitsByTheExactSource) {
    DamageCounter counter;
    // Turn and step are counted apart, so clearing the turn leaves the step at 1. A Bomb is not
    // found under AnyBomb.
    counter.IncrementDamageCountPerTurn(5, DamageSource::Bomb);
    counter.IncrementDamageCountPerStep(5, DamageSource::Bomb);
    EXPECT_EQ(counter.GetCountForDamagePerTurn(5, DamageSource::AnyBomb), 0);
    counter.ClearPerTurn();
    EXPECT_EQ(counter.GetCountForDamagePerTurn(5, DamageSource::Bomb), 0);
    EXPECT_EQ(counter.GetCountForDamagePerStep(5, DamageSource::Bomb), 1);

    // The Propeller has its own limit 1 and damage 2; other sources fall back on 3 and 4. Names
    // are compared with regard to case, so `safe` finds no entry and gets a damage of 1.
    const MultiSizeTileArmorSettings armor{{{"Safe", {{DamageSource::Propeller, 1, 2}}, 3, 4}}};
    EXPECT_EQ(armor.GetLimitAndDamageValueForSpecAndDamageSource("Safe", DamageSource::Propeller), std::pair(1, 2));
    EXPECT_EQ(armor.GetLimitAndDamageValueForSpecAndDamageSource("Safe", DamageSource::Bomb), std::pair(3, 4));
    EXPECT_EQ(armor.GetLimitAndDamageValueForSpecAndDamageSource("safe", DamageSource::Bomb).second, 1);
}
