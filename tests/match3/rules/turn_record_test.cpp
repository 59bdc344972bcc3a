/*
 * Checks the pieces of which a turn is made: the record of actions, matches, hits and player
 * input. The longest test plays a little turn by hand on one copy of a board, notes an action for
 * each change, and applies the record to another copy, which must come out the same. The record
 * sorts by step, so the order of the calls counts only within a step. The other tests build small
 * values and check their cells, equality or texts.
 */
#include "match3/rules/GameSimulation.h"
#include "match3/rules/Hit.h"
#include "match3/rules/HitIdentifier.h"
#include "match3/rules/TileFactory.h"

#include <gmock/gmock.h>

using namespace Zelk;
using testing::ElementsAre;

TEST(GameSimulation, OrdersActionsByStepThenAsTheyCame) {
    GameSimulation turn;
    turn.AddLogicalAction(3, ActionSwapBoth{Coords(0, 0), Coords(1, 0)});
    turn.AddLogicalAction(5, ActionRemoveCrackedState{});
    turn.AddLogicalAction(3, ActionRemoveAssistMarker{Coords(0, 0)});
    turn.AddLogicalAction(1, ActionRemoveAssistMarker{Coords(2, 0)});
    std::vector<int> steps;
    for (int place = 0; place < turn.Actions.Count(); ++place) steps.push_back(turn.Actions.StepOf(place));
    EXPECT_THAT(steps, ElementsAre(1, 3, 3, 5));
    // Places count in the sorted list, not in the order of the calls: the swap was added first but
    // stands at place 1, behind the action of step 1.
    EXPECT_TRUE(turn.Actions.As<ActionSwapBoth>(1));
    EXPECT_TRUE(turn.Actions.As<ActionRemoveAssistMarker>(2));
    EXPECT_EQ(turn.AffectedCoords(1).Count(), 2);

    // Both older markers go, whatever their step and cell, and the new one comes at step 5 + 1 =
    // 6. That leaves 4 - 2 + 1 = 3 actions.
    turn.ReplaceLogicalActionOfSameType(turn.MaxTurn() + 1, ActionRemoveAssistMarker{Coords(1, 1)});
    EXPECT_EQ(turn.Actions.Count(), 3);
    EXPECT_EQ(turn.MaxTurn(), 6);
    turn.Clear({});
    EXPECT_FALSE(turn.IsNotEmpty());
    EXPECT_EQ(turn.MaxTurn(), 0);
}

TEST(GameSimulation, AppliedToTheOldBoardGivesTheNewOne) {
    Grid board(3, 2);
    // The cell (2,1) is left out, so the board also has a hole.
    for (const Coords c : {Coords(0, 0), Coords(1, 0), Coords(2, 0), Coords(0, 1), Coords(1, 1)})
        board.CreateCell(c).Tile =
            TileFactory::CreateTileByAsset(board.TilesSpawnedCount++, TileAsset::Simple, {}, TileKinds::Red);
    // An empty cell, which the freed tile moves into at step 2.
    board.GetCell({2, 0})->Tile = {};
    Cell& grass = *board.GetCell({0, 0});
    grass.Add(CellState::BackDouble);
    grass.BackgroundCount = 2;
    board.GetCell({1, 0})->Tile.SetParam(TileParamEnum::ChainLayerCount, 1);
    board.GetCell({1, 0})->Tile.Add(TileState::ChainMod);

    // A little turn by hand, each change with its record.
    Grid played = board.Clone();
    GameSimulation turn(PlayerInputSwap({0, 0}, {0, 1}));
    played.GetCell({0, 0})->SwapTileWith(*played.GetCell({0, 1}));
    turn.AddLogicalAction(0, ActionSwapBoth{Coords(0, 0), Coords(0, 1)});

    Cell& chained = *played.GetCell({1, 0});
    // Takes the only chain layer. The tile lives on with its id, which the move below needs.
    chained.Tile.ReduceHitPoints();
    turn.AddLogicalAction(1, ActionRemoveHp{Coords(1, 0), chained.Tile.Id, {}});

    Cell& cell = *played.GetCell({0, 0});
    // Made before the count falls from 2 to 1, so the action carries the old state and count.
    turn.AddLogicalAction(1, ActionRemoveBackgroundHp{.Start = Coords(0, 0),
                                                      .AffectedGoal = GoalType::Backgrounds,
                                                      .State = cell.State,
                                                      .BackgroundCount = cell.BackgroundCount});
    --cell.BackgroundCount;
    // The background flags follow from the count, so they are renewed after each change of it.
    cell.UpdateCellBackgroundState();
    // Id and state have to be read before the next line takes the tile away.
    turn.AddLogicalAction(1, ActionRemoveTile{Coords(0, 0), cell.Tile.Id, cell.Tile.State, {}});
    cell.HardRemoveTile(1);

    // The tile is put down first and removed from its old cell last, because the action in between
    // still reads its id.
    played.GetCell({2, 0})->AddTile(chained.Tile);
    turn.AddLogicalAction(2, ActionMove{Coords(1, 0), Coords(2, 0), chained.Tile.Id});
    chained.HardRemoveTile(0);

    const Tile bomb = TileFactory::CreateTileByAsset(played.TilesSpawnedCount++, TileAsset::Bomb, {}, TileKinds::None);
    played.GetCell({0, 0})->AddTile(bomb);
    // The action carries the finished tile with its id, so a replay does not have to make one. The
    // cell is free since step 1.
    turn.AddLogicalAction(3, ActionAddTile{Coords(0, 0), bomb});

    Grid replayed = board.Clone();
    turn.Apply(replayed);
    EXPECT_EQ(replayed.FirstDifference(played), "");
    // Guards the check above, which would also pass if the comparison never found anything.
    EXPECT_NE(replayed.FirstDifference(board), "");
}

TEST(Match, CellsAndWhereItsSpecialAppears) {
    const Match five{{2, 4}, CardinalDirections::E, 5, TileKinds::Red};
    // The match covers x from 2 to 6. It begins at place 5 / 2 = 2, so x = 4, runs to the end and
    // then takes up the start.
    EXPECT_THAT(five.GetAllCoordsStartingInTheMiddle(),
                ElementsAre(Coords(4, 4), Coords(5, 4), Coords(6, 4), Coords(2, 4), Coords(3, 4)));
    EXPECT_EQ(five.GetSpawnCoord(), Coords(4, 4));
    // A square has no direction: from its corner (1,1) it reaches to (2,2).
    const Match square{{1, 1}, CardinalDirections::None, 4, TileKinds::Red, MatchType::Square};
    EXPECT_TRUE(square.Contains({2, 2}));
    EXPECT_FALSE(square.Contains({3, 1}));
    EXPECT_EQ(square.GetSpawnCoord(), Coords(1, 1));
    Coords corner;
    const Match row{{0, 3}, CardinalDirections::E, 3, TileKinds::Red};
    const Match column{{1, 2}, CardinalDirections::N, 3, TileKinds::Red};
    // The row covers x 0 to 2 at y 3, the column y 2 to 4 at x 1. They cross in the middle of
    // both, so the corner need not be an end of either.
    EXPECT_TRUE(row.EdgeIntersect(column, corner));
    EXPECT_EQ(corner, Coords(1, 3));
    // East is missing, since that neighbour belongs to the match.
    EXPECT_EQ(row.GetMatchAdjacentShape({0, 3}), CardinalDirections::N | CardinalDirections::W | CardinalDirections::S);

    Grid grid(9, 9);
    // The id of each tile is its x, so the settled ids 3 and 6 lie in the match and 99 is nowhere
    // on the board.
    for (int x = 2; x < 7; ++x)
        grid.CreateCell({x, 4}).Tile = TileFactory::CreateTileByAsset(x, TileAsset::Simple, {}, TileKinds::Red);
    LastSettledTiles settled;
    for (const int id : {3, 6, 99}) settled.Enqueue(id);
    RandomSystem random(1);
    // A cell of the input that lies in the match goes before the settled tiles.
    EXPECT_EQ(five.GetSpawnCoord({Coords(5, 4), Coords(5, 5)}, &settled, grid, random), Coords(5, 4));
    EXPECT_EQ(five.GetSpawnCoord({}, &settled, grid, random), Coords(6, 4)) << "the newest tile in the match";
    // No random number was drawn, as an earlier rule had decided. One draw more would shift all
    // that comes later from the same generator.
    EXPECT_EQ(random.GetRandomGenerationValues(), RandomSystem(1).GetRandomGenerationValues());
}

TEST(Hit, EqualityDecidesWhatCountsTwice) {
    Hit hit = CellHit({1, 1}, DamageSource::Bomb, 1);
    Hit other = hit;
    // Distance and match ids play no part in equality, the uid of the source does.
    other.HitDistance = 4;
    other.MatchIds = 2;
    EXPECT_EQ(hit, other);
    other.HitSourceUid = 5;
    EXPECT_FALSE(hit == other);
    hit.BoostInfo = LineBreakerInfo(3, CardinalDirections::E, {0, 1});
    other = hit;
    other.BoostInfo = LineBreakerInfo(3, CardinalDirections::E, {5, 1});
    EXPECT_EQ(hit, other);
    other.BoostInfo = LineBreakerInfo(3, CardinalDirections::W, {0, 1});
    EXPECT_FALSE(hit == other);

    // An identifier without a cell also fits one that has a cell, while two given cells must
    // agree. Such an equality is not transitive, so it does not suit the key of a set or map.
    const HitIdentifier anywhere{DamageSource::Bomb, 7, 12, {}};
    const HitIdentifier here{DamageSource::Bomb, 7, 12, Coords(3, 4)};
    EXPECT_EQ(anywhere, here);
    EXPECT_FALSE(here == (HitIdentifier{DamageSource::Bomb, 7, 12, Coords(3, 5)}));
}

TEST(Hit, OnlyADyingTileHitsItsNeighbours) {
    Grid grid(2, 2);
    for (const Coords c : {Coords(0, 0), Coords(1, 0), Coords(0, 1), Coords(1, 1)}) grid.CreateCell(c);
    Tile tile = TileFactory::CreateTileByAsset(1, TileAsset::Simple, {}, TileKinds::Red);
    const Hit hit = CellHit({0, 0}, DamageSource::AutoMatch, 1);
    // From the corner (0,0) west and south leave the board. North comes before east, and the
    // diagonal (1,1) gets nothing.
    const auto hits = GetAdjacentHits(hit, tile, grid, CardinalDirections::N_E_S_W, 9);
    ASSERT_EQ(hits.Count(), 2);
    EXPECT_EQ(Coords(hits[0].Target), Coords(0, 1));
    EXPECT_EQ(Coords(hits[1].Target), Coords(1, 0));
    EXPECT_EQ(hits[0].HitSourceUid, 9);
    // The layer takes the hit, so the tile survives and passes nothing on. The count alone is
    // enough here, without the flag.
    tile.SetParam(TileParamEnum::IceLayerCount, 1);
    EXPECT_TRUE(GetAdjacentHits(hit, tile, grid, CardinalDirections::N_E_S_W, 9).IsEmpty());
}

TEST(PlayerInput, TextsAndWhatEndsAMove) {
    EXPECT_EQ(PlayerInputSwap({2, 3}, {2, 4}).ToString(), "Swap: [2,3] [2,4]");
    EXPECT_EQ(PlayerInputItemSingleCell(BoosterItem::Shovel, {1, 2}).ToString(), "Item: Shovel [1,2]");
    // Only the direction counts: five cells up still make a swap with the next cell.
    EXPECT_EQ(CreateBasedOnDirection({2, 3}, {2, 8}), PlayerInputSwap({2, 3}, {2, 4}));
    EXPECT_TRUE(PlayerInputItemRain(0.3f).ShouldEndSimulation());
    EXPECT_FALSE(PlayerInputItemSingleCell(BoosterItem::CreateBombButler, {1, 2}).ShouldEndSimulation());
}
