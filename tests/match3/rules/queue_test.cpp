/*
 * Checks the queue that holds hits for the current step and for later ones. AppendHit files a hit
 * under a number of steps from now, TakeColumns empties the current step, and Shift brings the
 * later steps one nearer, so hits have to be taken before the shift. The column of a hit serves as
 * its name in the expected lists. The pool is declared before the queues that use it and so
 * outlives them.
 */
#include "match3/rules/turn/Queue.h"

#include <gmock/gmock.h>

using namespace Zelk;
using testing::ElementsAre;
using enum DamageSource;

static Hit HitBy(DamageSource source, int x, int distance = 0) {
    Hit hit = CellHit({x, 0}, source, 1);
    hit.HitDistance = distance;
    return hit;
}

static std::vector<int> TakeColumns(Queue& queue) {
    std::vector<Hit> hits;
    queue.TakeCurrentHits(hits);
    std::vector<int> columns;
    for (const Hit& hit : hits) columns.push_back(hit.Target.x);
    return columns;
}

TEST(Queue, HitsLandInTheirStepAndOrder) {
    HitPool pool;
    Queue queue(pool);
    Grid grid(3, 3);
    // The source decides first: bombs and arrows, then DTap, Skunk, Propeller and Gondola. Hits of
    // the same source keep the order in which they came, as 1 before 7. The arrows in columns 4
    // and 6 change places by their distances 3 and 1, while the bomb between them stays.
    queue.AppendHit(0, HitBy(Gondola, 0));
    queue.AppendHit(0, HitBy(Propeller, 1));
    queue.AppendHit(0, HitBy(Skunk, 2));
    queue.AppendHit(0, HitBy(DTap, 3));
    queue.AppendHit(0, HitBy(LineBreakerArrowHor, 4, 3));
    queue.AppendHit(0, HitBy(Bomb, 5));
    queue.AppendHit(0, HitBy(LineBreakerArrowHor, 6, 1));
    queue.AppendHit(0, HitBy(Propeller, 7));
    queue.AppendHit(0, HitBy(Bomb, 5));  // the same once more
    // The second Bomb on column 5 in step 0 is dropped as a duplicate, but this one is due two
    // steps later and is kept.
    queue.AppendHit(2, HitBy(Bomb, 5));
    // Arrows change places with each other only.
    EXPECT_THAT(TakeColumns(queue), ElementsAre(6, 5, 4, 3, 2, 1, 7, 0));
    queue.Shift(grid);
    EXPECT_THAT(TakeColumns(queue), ElementsAre());
    queue.Shift(grid);
    EXPECT_THAT(TakeColumns(queue), ElementsAre(5));
    EXPECT_FALSE(queue.HasSomething());

    queue.AppendHit(0, HitBy(Bomb, 1));
    // Shifted without having been taken, the hit is gone.
    queue.Shift(grid);
    EXPECT_FALSE(queue.HasCellsToDamage()) << "too late";
}

TEST(Queue, TakesOverAnother) {
    HitPool pool;
    Queue queue(pool);
    queue.AppendHit(1, HitBy(Bomb, 1));
    {
        Queue dropped(pool);
        // A queue that dies with hits in it must not pass them on to others of the same pool:
        // column 9 does not turn up below.
        dropped.AppendHit(0, HitBy(Bomb, 9));
        Queue followUp(pool);
        followUp.AppendHit(1, HitBy(Bomb, 2));
        followUp.AppendHit(0, HitBy(Bomb, 3));
        followUp.AppendHit(2, HitBy(Bomb, 4));
        followUp.AddFreezeLockRemoval(1, 77);
        // Steps are kept in the merge: 3 goes to step 0, 2 comes behind 1 in step 1, and 4 stays
        // at step 2. The inner queue is emptied and destroyed before its former hits are read.
        queue.Append(followUp);
        EXPECT_FALSE(followUp.HasSomething());
    }
    Grid grid(3, 3);
    EXPECT_THAT(TakeColumns(queue), ElementsAre(3));
    queue.Shift(grid);
    EXPECT_THAT(TakeColumns(queue), ElementsAre(1, 2));
    std::vector<int> locks;
    queue.TakeCurrentFreezeLockRemovals(locks);
    EXPECT_THAT(locks, ElementsAre(77));
    queue.Shift(grid);
    EXPECT_THAT(TakeColumns(queue), ElementsAre(4));
}

TEST(Queue, CountsBusyCellsDown) {
    HitPool pool;
    Queue queue(pool);
    Grid grid(1, 1);
    Cell& cell = grid.CreateCell({0, 0});
    cell.IsBusy = 3;
    cell.Add(CellState::InvinvibleWhileBusy);
    queue.AddBusyCell({0, 0});
    // Though added twice, the cell is counted down by one per shift, and at 0 it loses the flag as
    // well.
    queue.AddBusyCell({0, 0});
    for (int left = 2; left >= 0; --left) {
        EXPECT_TRUE(cell.Is(CellState::InvinvibleWhileBusy) && queue.HasSomething());
        queue.Shift(grid);
        EXPECT_EQ(cell.IsBusy, left);
    }
    EXPECT_FALSE(cell.Is(CellState::InvinvibleWhileBusy) || queue.HasSomething());
}

TEST(Queue, EndHitsNeedTheirTarget) {
    HitPool pool;
    Queue queue(pool);
    const Grid grid(1, 1);
    Hit onTile, open;
    // The grid has no tile with the id 5, so the hit is refused when taken and is also removed
    // from the queue.
    onTile.TargetTileId = 5;
    queue.AppendSingleHitForEndTiles(onTile);
    EXPECT_TRUE(queue.HasEndTilesToBlow() && !queue.HasSomething());
    Hit hit;
    EXPECT_FALSE(queue.TakeEndHit(grid, hit));
    EXPECT_FALSE(queue.HasEndTilesToBlow());
    // A hit without a target tile is refused while its source is left at the default, and accepted
    // once it has one.
    queue.AddHitForEndCell(open);
    EXPECT_FALSE(queue.TakeEndHit(grid, hit));
    open.DamageSource = Skunk;
    queue.AddHitForEndCell(open);
    EXPECT_TRUE(queue.TakeEndHit(grid, hit));
}
