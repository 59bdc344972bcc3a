/*
 * Plays swipes and taps on a board and checks what becomes of each, above all of those that come
 * while an earlier turn still plays. The fixture listens to the swap and tap callbacks and appends
 * one word for each to a shared string, so a single comparison covers both the outcome and the
 * order of the inputs. A typical test shows a level, touches it, lets time pass, reads that
 * string, then plays the turn out and expects Difference() to be empty.
 */
#include "match3/view/BoardFixture.h"
#include "support/ExpectedErrors.h"

namespace Zelk {

struct Fingers : BoardFixture {
    Fingers() {
        // Each word ends in a space, which belongs to the strings the tests compare with: two good
        // swaps read "moved moved ".
        swaps->OnSwapAnimationEnded.Add(
            [this](Coords, Coords, bool isMove) { heard += isMove ? "moved " : "refused "; });
        swaps->OnTapInput.Add([this](Coords, bool isMove) { heard += isMove ? "fired " : "tapped "; });
    }

    // Press and move each get a frame of their own. No frame follows the release, so the caller
    // has to run one before it looks at the result.
    void Swipe(Coords from, Coords to) {
        const engine::Vec2 begin = board->ToWorldPosition(TileMotionController::ToPoint(from));
        const engine::Vec2 end = board->ToWorldPosition(TileMotionController::ToPoint(to));
        engine::Touches::Press(0, begin);
        Frame();
        engine::Touches::Move(0, end);
        Frame();
        engine::Touches::Release(0, end);
    }

    // Wherever the tile is just now.
    void TapOn(const TileView& tile) {
        // Read once, so press and release hit the same spot even if the tile falls on during the
        // 0.08 seconds between them.
        const engine::Vec2 place = board->ToWorldPosition(tile.Motion.Position());
        engine::Touches::Press(0, place);
        Wait(0.08f);
        engine::Touches::Release(0, place);
    }
    void WaitUntilFalling(const TileView& tile) {
        // The limit of 60 frames turns a tile that never falls into a failed assertion instead of
        // an endless loop. The assertion leaves this helper alone; the calling test goes on.
        for (int i = 0; i < 60 && !tile.Motion.IsFalling(); i++) Frame();
        ASSERT_TRUE(tile.Motion.IsFalling());
    }

    std::string heard;
};

TEST_F(Fingers, SwapSetsOffAtOnceAndComesBackWhenItDoesNothing) {
    Show(TwoMoves);
    const int moved = IdAt({0, 6});
    Swipe({0, 6}, {1, 6});
    Frame();
    // Found by id, not by cell, because the tile is between two cells at this moment.
    EXPECT_GT(board->Tiles().GetTileViewById(moved)->Motion.Position().x, 0);
    Wait(0.5f);
    EXPECT_EQ(heard, "refused ");
    EXPECT_EQ(Difference(), "");
    EXPECT_EQ(IdAt({0, 6}), moved);
}

TEST_F(Fingers, SecondMoveNeedNotWaitForTheFirst) {
    Show(TwoMoves);
    Swipe({2, 1}, {2, 0});  // g g y over b y g
    Wait(0.25f);
    ASSERT_EQ(heard, "moved ");
    // Without this check the test could pass with the first turn already over, and would then say
    // nothing about overlapping moves.
    ASSERT_TRUE(player->IsPlaying());
    Swipe({6, 2}, {6, 1});  // r r b r
    Wait(0.25f);
    EXPECT_EQ(heard, "moved moved ");
    EXPECT_TRUE(player->IsPlaying());
    PlayToEnd();
    EXPECT_EQ(Difference(), "");
    EXPECT_EQ(errors, "");
}

// A tile that still falls is swapped once it stands; whoever asks too early is not ignored.
TEST_F(Fingers, WishOfOneWhoIsEarlyIsKept) {
    Show(TwoMoves);
    Swipe({2, 1}, {2, 0});
    Frame();
    Swipe({5, 5}, {6, 5});  // the first two are still between their cells
    Wait(0.7f);
    EXPECT_EQ(heard, "moved refused ");
    PlayToEnd();
    EXPECT_EQ(Difference(), "");
}

// Two rockets: the left one falls with the first move, the other stays where it is.
static const char* TwoRockets = R"(
    r^ g^ b^ y^ r^ g^ b^
    g  b  y  r  g  b  y
    b  =  r  g  b  =  r
    y  r  g  b  y  r  r
    r  g  b  y  r  g  b
    g  g  y  r  g  b  r
    b  y  g  g  b  y  b)";

TEST_F(Fingers, PowerUpThatIsTappedTooEarlyFiresOnceItCan) {
    for (const Coords rocket : {Coords(1, 4), Coords(5, 4)}) {
        SCOPED_TRACE(rocket.ToString());
        heard = "";
        Show(TwoRockets);
        const TileView& view = ViewAt(rocket);
        const int id = view.TileId();
        Swipe({2, 1}, {2, 0});
        Frame();
        // The move completes g g g in columns 0 to 2 of row 1, so the rocket in column 1 falls and
        // can be waited for. The one in column 5 stands still, and waiting for it would fail.
        if (rocket.X == 1) WaitUntilFalling(view);
        TapOn(view);
        // The tap has not fired the rocket yet: its id still belongs to the same view. After the
        // turn the id is gone.
        EXPECT_EQ(board->Tiles().GetTileViewById(id), &view);
        Wait(0.6f);
        EXPECT_EQ(heard, "moved fired ");
        PlayToEnd();
        EXPECT_FALSE(board->Tiles().GetTileViewById(id));
        EXPECT_EQ(Difference(), "");
    }
}

TEST_F(Fingers, TilesThatAreNoNeighboursAnyMoreDoNotChangePlaces) {
    // The first move makes columns 0 to 2 fall. Tiles 0 and 1 fall side by side, so their swap is
    // tried and refused. Tile 2 falls past tile 3, which stands, so the second swipe is not
    // answered at all.
    for (const auto& [from, to, what] : {std::tuple(Coords(0, 4), Coords(1, 4), "moved refused "),  // both fall
                                         {{2, 4}, {3, 4}, "moved "}}) {
        SCOPED_TRACE(from.ToString());
        heard = "";
        Show(TwoMoves);
        const TileView& view = ViewAt(from);
        Swipe({2, 1}, {2, 0});
        WaitUntilFalling(view);
        // The drag starts where the falling tile is and goes exactly one cell to the right of
        // that, whatever cell lies there by then.
        const engine::Vec2 place = view.Motion.Position();
        engine::Touches::Press(0, board->ToWorldPosition(place));
        Frame();
        engine::Touches::Move(0, board->ToWorldPosition(place + TileMotionController::ToPoint(to - from)));
        Frame();
        engine::Touches::Release(0, {});
        Wait(0.9f);
        EXPECT_EQ(heard, what);
        PlayToEnd();
        EXPECT_EQ(Difference(), "");
    }
}

TEST_F(Fingers, NothingIsTakenWhileInputIsLocked) {
    Show(TwoMoves);
    swaps->LockInput(true);
    Swipe({2, 1}, {2, 0});
    Wait(0.5f);
    // Neither word may appear, and after unlocking exactly one does: a swipe made under the lock
    // is not kept for later.
    EXPECT_EQ(heard, "");
    swaps->LockInput(false);
    Swipe({2, 1}, {2, 0});
    Wait(0.3f);
    EXPECT_EQ(heard, "moved ");
}

TEST_F(Fingers, WhatCannotBeSwappedOnlyLeans) {
    Show("r^ g(ChainLayerCount=1)^ b^ r^ \n g r r b \n y b g y");
    const TileView& free = ViewAt({0, 2});
    Swipe({0, 2}, {1, 2});
    Wait(0.08f);
    // The lean is an offset of the animator that goes back to zero; the chained neighbour keeps
    // the tiles from changing places.
    EXPECT_GT(free.Animator.Now().offset.x, 0);
    Wait(0.5f);
    EXPECT_EQ(free.Animator.Now().offset, engine::Vec2());
    EXPECT_EQ(Difference(), "");
}

// Something else has changed the level while the two tiles were on their way.
TEST_F(Fingers, SwapThatIsOutOfDateComesBack) {
    support::ExpectError("The level has changed since this turn was computed: Swap");
    Show(TwoMoves);
    Swipe({2, 1}, {2, 0});
    // Changes the level before the swap has ended, so its turn was computed for a state that no
    // longer holds. The 5 must survive: a refused swap costs no move.
    player->Change([](LevelState& level) { level.remainingMoves = 5; });
    Wait(0.5f);
    EXPECT_EQ(heard, "refused ");
    EXPECT_EQ(Difference(), "");
    EXPECT_EQ(player->Level().remainingMoves, 5);
}

TEST_F(Fingers, BoardThatIsHiddenInTheMiddleOfATurnHasPlayedIt) {
    Show(TwoMoves);
    Swipe({2, 1}, {2, 0});
    Wait(0.3f);
    ASSERT_TRUE(player->IsPlaying());
    player->Owner().SetActive(false);
    // No frame runs after hiding, so the turn has to be finished within SetActive() itself.
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_EQ(Difference(), "");
}

}  // namespace Zelk
