/*
 * Checks that passing looks, such as dimming, highlights, the reveal and borrowed effects, can be
 * interrupted or undone without leaving traces. The tests start such a change, break into it with
 * another call, then wait until any leftover animation would have shown. Tests on Looks use the
 * plain board fixture, while those on RealLooks load the game's own assets.
 */
#include "engine/scene/Drawable.h"
#include "match3/view/RealLooks.h"
#include "support/ExpectedErrors.h"

namespace Zelk {

struct Looks : BoardFixture {};

TEST_F(Looks, DimmingAgainWhileItFadesEndsDark) {
    Show(TwoMoves);
    board->DimBoard(true);
    Wait(0.5f);
    board->DimBoard(false, 1);
    Wait(0.1f);
    board->DimBoard(true);
    // Longer than the fade of 1 that was broken off, so if that fade still ran it would have lit
    // the board by now.
    Wait(1.5f);
    EXPECT_EQ(board->Floor().dim, 1);
}

TEST_F(Looks, HighlightsAreUndoneAndLeaveOtherDarknessAlone) {
    Show("r g . b \n g r r DropItem \n y b g y");
    HighlightSystem& highlights = board->Highlights();
    board->DimBoard(true, 0);
    // Nothing is highlighted yet, so this reset must not touch the darkness set by DimBoard().
    highlights.Reset();
    Wait(0.5f);
    EXPECT_EQ(board->Floor().dim, 1);

    highlights.LeaveOnly(player->TargetsOf(BoosterItem::Shovel));
    EXPECT_TRUE(board->Floor().glassBehind.Contains({0, 0}));
    // The item to bring down at 3,1 is no target for the shovel, so it is not among the cells left
    // bright.
    EXPECT_FALSE(board->Floor().glassBehind.Contains({3, 1}));
    highlights.Highlight(board->Floor().glassBehind, 1, 6);
    Wait(0.5f);
    EXPECT_NEAR(ViewAt({0, 0}).Animator.Now().scale.x, 1.1f, 0.01f);
    highlights.Reset();
    Wait(0.5f);
    EXPECT_EQ(ViewAt({0, 0}).Animator.Now().scale.x, 1);
    EXPECT_TRUE(board->Floor().glassBehind.IsEmpty());
    EXPECT_EQ(board->Floor().dim, 0);
}

TEST_F(Looks, RevealEndsSoonAlsoOnTheSmallestBoardAndWhenItIsCleared) {
    support::ExpectError("failed shuffle");
    support::ExpectError("restart attempt");
    // The second board is a single tile, which allows no move; the errors expected above belong to
    // it.
    for (const char* text : {TwoMoves, "r"}) {
        Show(text);
        const auto reveal = board->RevealGrid();
        Wait(1.5f);
        EXPECT_TRUE(reveal.IsDone()) << text;
        Wait(1);
        EXPECT_EQ(ViewAt({0, 0}).Animator.Now(), TileAnimator::Pose());
    }
    const auto reveal = board->RevealGrid();
    Wait(0.1f);
    // Takes the tiles away in the middle of the reveal. It must still end, or whoever waits for it
    // would wait forever.
    board->Clear();
    Wait(1.5f);
    EXPECT_TRUE(reveal.IsDone());
}

TEST_F(Looks, ViewThatIsUsedAgainKnowsNothingOfItsLastTile) {
    Show(TwoMoves);
    const std::vector<TileView*> views = board->Tiles().GetAllTileViews();
    // Leaves a fade running on each view, so a view that is used again without a reset would give
    // itself away.
    for (TileView* view : views) view->Animator.FadeInAppear(M3Settings::Get().BoardRevealSettings.EquippedBoosters, 1);
    board->Tiles().ReleaseTileWhenCan(IdAt({0, 0}));
    Show(TwoMoves);
    // Watches 100 frames rather than one, because a leftover fade might change the alpha later.
    for (int frame = 0; frame < 100; frame++, Frame()) ASSERT_EQ(ViewAt({3, 3}).Animator.Now().alpha, 1);
    // The same view objects in any order: this proves that they were used again and that the check
    // above was not made on new ones.
    EXPECT_TRUE(std::ranges::is_permutation(views, board->Tiles().GetAllTileViews()));
}

// Boosters borrow tiles and effects; a board that is left in the middle of it gives all of them back.
TEST_F(RealLooks, EveryPairOfBoostersHasItsEffectsAndLeavesNothingBehind) {
    const std::string boosters = "=|*@+r";
    // The second index starts at the first, so each unordered pair comes once, doubles included: 6
    // signs give 21 pairs, each played in two ways.
    for (size_t one = 0; one + 1 < boosters.size(); one++)
        for (size_t other = one; other < boosters.size(); other++)
            for (const bool isLeft : {true, false}) {
                const std::string pair{boosters[one], ' ', ' ', boosters[other]};
                SCOPED_TRACE(pair);
                std::string text = TwoMoves;
                // Skips "y  " and overwrites the four characters "r  g", which are the cells 1,3
                // and 2,3 that are swapped below.
                Show(text.replace(text.find("y  r  g  b  y  r  r") + 3, 4, pair).c_str());
                EXPECT_TRUE(board->Fx().IsEmpty());
                Play(PlayerInputSwap({1, 3}, {2, 3}));
                Wait(0.25f);
                // The run that is left early comes first, so the next one finds any effect it
                // failed to give back.
                if (isLeft) {
                    player->Hide();
                    board->Clear();
                    continue;
                }
                EXPECT_LT(PlayToEnd(), 15);
                Wait(3);
                EXPECT_TRUE(board->Fx().IsEmpty());
                EXPECT_EQ(Difference(), "");
                EXPECT_EQ(board->Floor().dim, 0);
                for (const TileView* view : board->Tiles().GetAllTileViews()) ASSERT_EQ(view->Animator.Now().alpha, 1);
            }
    EXPECT_EQ(errors, "");
}

TEST_F(RealLooks, WallsAndGrassStrongerThanTheirPicturesAreDrawn) {
    Show(TwoMoves);
    player->Change([](LevelState& level) {
        Cell& cell = *level.grid.GetCell(Coords(1, 1));
        cell.SetDestructibleWall(CardinalDirections::N, 9);
        cell.BackgroundCount = 9;
    });
    Frame();
    engine::Renderer renderer;
    engine::Drawing::Draw(renderer);
    renderer.Render(engine::TestWindow().PixelSize());
    // No pixels are compared: a strength of 9 merely has to be drawn without an error.
    EXPECT_EQ(errors, "");
}

}  // namespace Zelk
