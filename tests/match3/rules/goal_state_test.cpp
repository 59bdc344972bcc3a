/*
 * Checks the arithmetic on goal counts, the goals derived from what a board holds, and the win
 * value computed from both. Goals builds a state from literal pairs, EntriesOf reads one back in
 * its own order, and BoardWith makes a one-cell board around a single tile.
 */
#include "match3/rules/BoardText.h"
#include "match3/rules/TileFactory.h"
#include "match3/rules/WinValueDeterminer.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

using namespace Zelk;
using testing::ElementsAre;

namespace {

GoalState Goals(std::initializer_list<AssistPair> goals) {
    GoalState state;
    for (const auto& [goal, count] : goals) state.AddNewGoal(goal, count);
    return state;
}

std::vector<AssistPair> EntriesOf(const GoalState& goals) { return {goals.begin(), goals.end()}; }

// The tile is given the colour red whatever its asset, which lets the crate case show that its
// colour is not counted.
Grid BoardWith(TileAsset asset, const Tile::Params& params) {
    Grid grid(1, 1);
    grid.CreateCell({0, 0}).Tile = TileFactory::CreateTileByAsset(0, asset, {}, TileKinds::Red, params);
    return grid;
}

}  // namespace

TEST(GoalState, ReduceAndMultiply) {
    GoalState goals = Goals({{GoalType::Red, 3}});
    EXPECT_EQ(goals.Reduce(GoalType::Red, 2), 2);
    EXPECT_EQ(goals.Reduce(GoalType::Red, -1), -1);
    // The -1 gave one back, so two were left. The result is what was really taken, and the emptied
    // goal disappears.
    EXPECT_EQ(goals.Reduce(GoalType::Red, 5), 2);
    EXPECT_FALSE(goals.DoesGoalExist(GoalType::Red));
    EXPECT_EQ(goals.Reduce(GoalType::Red), 0);

    goals = Goals(
        {{GoalType::Red, 1}, {GoalType::Blue, 3}, {GoalType::Green, 5}, {GoalType::White, 7}, {GoalType::Ivy, 0}});
    // Halves round to even and nothing ends below 1: 3 gives 1.5 and so 2, 5 gives 2.5 and so 2, 7
    // gives 3.5 and so 4, while 1 and even 0 end at 1.
    goals.Multiply(0.5f);
    EXPECT_THAT(EntriesOf(goals),
                ElementsAre(AssistPair{GoalType::Red, 1}, AssistPair{GoalType::Blue, 2}, AssistPair{GoalType::Green, 2},
                            AssistPair{GoalType::White, 4}, AssistPair{GoalType::Ivy, 1}));
}

TEST(GoalState, DifferenceAndTheGoalThatLags) {
    const GoalState rest =
        Goals({{GoalType::Red, 5}, {GoalType::Score, 100}}) - Goals({{GoalType::Red, 5}, {GoalType::Blue, 3}});
    // Red cancels out and vanishes, and Blue, found only on the right, does not become negative.
    EXPECT_THAT(EntriesOf(rest), ElementsAre(AssistPair{GoalType::Score, 100}));
    // Both stand at half, 2 of 4 and 3 of 6, and the tie goes to the first.
    EXPECT_EQ(Goals({{GoalType::Red, 2}, {GoalType::Blue, 3}})
                  .GetHighestValueGoal(Goals({{GoalType::Red, 4}, {GoalType::Blue, 6}})),
              GoalType::Red);
    EXPECT_EQ(Goals({{GoalType::DropItems, 4}, {GoalType::Bush, 1}}).GetRevealStepsCount(), 6);
}

// An automatic goal must be one that the board can give.
TEST(GoalState, AutomaticGoalsCountWhatCanBeCollected) {
    using enum TileParamEnum;
    struct {
        const char* what;
        Grid grid;
        GoalType goal;
        int count;
    } cases[] = {
        {"a shelf loses two layers for a mug", BoardWith(TileAsset::Shelf, {{AdjacentHp, 5}}), GoalType::ShelfMug, 2},
        {"so does a jellyfish, but for its last", BoardWith(TileAsset::JellyFish, {{AdjacentHp, 5}}),
         GoalType::JellyFish, 3},
        {"a hen brings three", BoardWith(TileAsset::Hen, {}), GoalType::Chicken, 3},
        {"squids fill their tile", BoardWith(TileAsset::Squid, {{SquidsState, 1}, {SizeX, 2}, {SizeY, 2}}),
         GoalType::Squid, 4},
        {"a red crate is not red", BoardWith(TileAsset::ColorCrate, {}), GoalType::Red, 0},
    };
    // Five layers make 2 + 2 for the shelf, with one left over that brings no mug, but 2 + 2 + 1
    // for the jellyfish. The squid count comes from its size, 2 times 2, not from the cells of the
    // board.
    for (const auto& [what, grid, goal, count] : cases) EXPECT_EQ(GoalState::CountGoalItems(grid, goal), count) << what;

    Grid walls = ReadBoard("r g\nb y");
    walls.SetDestructibleWallBetween({0, 0}, CardinalDirections::N, 3);
    walls.SetDestructibleWallBetween({1, 0}, CardinalDirections::W, 1);
    GoalState goals;
    goals.InitializeTargetGoalCountsIfNotManuallySpecified(walls, "test", GoalType::DestructibleWall);
    // Walls are counted, not their strength, which would add up to 3 + 1 = 4.
    EXPECT_EQ(goals.GetGoalValue(GoalType::DestructibleWall), 2) << "as many as one sees";
}

TEST(GoalState, GoalsWithoutSpawnersFallToWhatIsThere) {
    support::ExpectError("Level 'test' doesn't contain required spawners for goal");
    const Grid grid = BoardWith(TileAsset::Litter, {{TileParamEnum::AdjacentHp, 1}});
    GoalState goals = Goals({{GoalType::Litters, 9}, {GoalType::Red, 20}});
    goals.ResetGoalsWithMissingSpawnersIfNeeded(grid, "test", [](const Cell&, GoalType) { return true; });
    // Litters falls to the one on the board, while the colour goal keeps its 20.
    EXPECT_EQ(goals.GetGoalValue(GoalType::Litters), 1);
    EXPECT_EQ(goals.GetGoalValue(GoalType::Red), 20);
}

TEST(WinValue, IsTheWeightedMean) {
    Grid grid(1, 1);
    const AssistState start(Goals({{GoalType::Red, 10}, {GoalType::Blue, 20}}), grid);
    const AssistState progress(Goals({{GoalType::Red, 5}, {GoalType::Blue, 20}}), grid);
    base::OrderedMap<std::string, float> weights;
    weights["Red"] = 1;
    weights["Blue"] = 3;
    weights["red"] = 9;
    WinValueDeterminer determiner;
    determiner.SetupLevel(&weights, {}, grid);
    // Half of Red and the whole of Blue are left: (1 * 0.5 + 3 * 1) / 4 = 0.875. Names match by
    // case, so the 9 under red is ignored.
    EXPECT_FLOAT_EQ(determiner.GetWinValue(progress, start), 0.875f);
}
