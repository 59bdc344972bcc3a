/*
 * Checks the parts beneath the playing of a turn, mostly without playing one: layers of a tile,
 * the settings and their timing formulas, arcs, waiting tiles and objects on their way. The last
 * test ties them to the screen by timing a rocket against the formula in its settings.
 */
#include "match3/rules/TileFactory.h"
#include "match3/view/Arc.h"
#include "match3/view/BoardFixture.h"

#include <map>

namespace Zelk {

// Marks are added to the layer of the kind as flags, and a default tile has no layer at all.
TEST(TileLayers, FollowKindAndMarks) {
    Tile tile = TileFactory::CreateTileByAsset(1, TileAsset::Simple, {}, TileKinds::Red);
    EXPECT_EQ(ToLayerState(tile), TileLayerState::Normal);
    tile.Add(TileState::TickingMod | TileState::ChainMod);
    EXPECT_EQ(ToLayerState(tile), TileLayerState::Normal | TileLayerState::Ticking | TileLayerState::Chained);
    EXPECT_EQ(ToLayerState(Tile()), TileLayerState::None);
}

TEST(BoardSettings, TheFileIsSoundAndItsTimesAreRight) {
    UseTheGamesSettings();
    EXPECT_EQ(M3Settings::Get().Mistakes(), std::vector<std::string>());
    // A copy is spoilt, so the shared settings stay as they are for the tests that follow.
    M3Settings tooFast = M3Settings::Get();
    tooFast.TileFallingSettings.MaxFallingSpeed = -1000;
    EXPECT_EQ(tooFast.Mistakes().size(), 1u);

    // The times follow from the square root of 2 * distance / acceleration: nine cells give
    // sqrt(18 / 37.5) = 0.693, and from 8 to 9 it is sqrt(2 / 37.5) = 0.231.
    BoardRevealSettings reveal;
    reveal.TilesFallingAcceleration = -37.5f;
    EXPECT_NEAR(reveal.FallingTime(0, 9), 0.693f, 0.001f);
    EXPECT_NEAR(reveal.FallingTime(8, 9), 0.231f, 0.001f);
    const RunnerSettings& rocket = M3Settings::Get().Rocket;
    EXPECT_NEAR(rocket.DistanceAfter(rocket.TimeTo(7)), 7, 0.001f);
}

TEST(Arcs, AreFlattenedOnlyWhereTheyWouldLeaveTheBoard) {
    const engine::Rect board{0, 0, 9, 9};
    EXPECT_EQ((Arc{{1, 4}, {7, 4}, 0.7f}.KeptWithin(board).bend), 0.7f);
    // At height 8 the full bend would rise above the board, so its middle is lowered to the edge
    // at 9.
    EXPECT_NEAR((Arc{{1, 8}, {7, 8}, 0.7f}.KeptWithin(board).At(0.5f).y), 9, 0.001f);
    // An arc without length that lies outside the board stays at its point.
    EXPECT_EQ((Arc{{20, 8}, {20, 8}, 0.7f}.KeptWithin(board).At(0.5f)), engine::Vec2(20, 8));
}

struct Traffic : BoardFixture {};

// Tiles that wait in a ring which leaves the asker out never come free through it.
TEST_F(Traffic, WaitingInARingEnds) {
    TileTickPlayer& ticks = board->Ticks();
    ticks.Clear();
    const Coords a(0, 0), b(1, 0), c(2, 0), d(3, 0);
    // Here a waits for b, while b and c wait for each other. A search from a for d has to end
    // although it comes round to b again.
    ticks.AddToWaitingCoords(a, b);
    ticks.AddToWaitingCoords(b, c);
    ticks.AddToWaitingCoords(c, b);
    EXPECT_FALSE(ticks.IsWaitingForCoords(a, d));
    EXPECT_TRUE(ticks.IsWaitingForCoords(a, c));
    ticks.AddToWaitingCoords(c, d);
    EXPECT_TRUE(ticks.IsWaitingForCoords(a, d));
}

TEST(BoardObjects, HitsWaitUntilTheirObjectHasCome) {
    BoardObjects objects;
    const Coords near(1, 0), far(5, 0);
    EXPECT_FALSE(objects.IsExpected(7, far));
    objects.Announce(7);
    EXPECT_TRUE(objects.IsExpected(7, near));
    objects.Launch(7);
    // From here the object is expected cell by cell, no longer everywhere as after the
    // announcement.
    objects.Expect(7, near, 0.1f);
    objects.Expect(7, far, 0.5f);
    objects.Occupy(near, 0.3f);
    // After 0.2 s the arrival at 0.1 is over, but the cell is occupied until 0.3 and the far
    // arrival is due at 0.5.
    objects.Step(0.2f);
    EXPECT_FALSE(objects.IsExpected(7, near));
    EXPECT_TRUE(objects.IsClosed(near));  // by the other one
    EXPECT_TRUE(objects.IsExpected(7, far));
    // Now 0.51 s have passed, which is beyond all three times.
    objects.Step(0.31f);
    EXPECT_FALSE(objects.IsExpected(7));
    EXPECT_FALSE(objects.IsClosed(near));
}

TEST_F(BoardFixture, GoalsSetOffAsTheRocketPassesThem) {
    Show("=^ r^ g^ r^ b^ r^ \n y b y g y g \n g y b y g b", GoalType::Red, 20);
    float time = 0;
    std::map<int, float> seconds;  // by column
    player->Events.GoalCollected.Add([&](const ActionCollectGoal& goal) { seconds[Coords(goal.From).X] = time; });
    Play(PlayerInputDoubleTap({0, 2}));
    for (; time < 1; time += 1 / 60.0f) Frame();
    // The rocket starts in column 0, so a column's number is also its distance. The tolerance is
    // three frames.
    for (const int column : {1, 3, 5})
        EXPECT_NEAR(seconds[column], M3Settings::Get().Rocket.TimeTo(float(column)), 0.05f) << column;
}

}  // namespace Zelk
