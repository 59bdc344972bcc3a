/*
 * Checks what brings a goal forward, what scores, and how the super boost meter fills. Most tests
 * use a fixture that owns a small turn and talks to its GoalsSystem: goals are loaded, actions are
 * sent in, and the change is read back from the counts or the score. State carries over from one
 * line of a test to the next, so the expected numbers depend on the order of the calls.
 */
#include "match3/rules/HitTurn.h"

#include "match3/rules/SuperBoostMeter.h"
#include "match3/rules/TileFactory.h"

#include <gmock/gmock.h>

using namespace Zelk;
using enum GoalType;

namespace {

struct GoalsTest : testing::Test {
    GoalsTest() { SetGoals({}); }

    // Goes through a level refresh and then a new turn, so a test can call it again halfway to
    // replace its goals.
    void SetGoals(std::initializer_list<AssistPair> counts) {
        GoalState state;
        for (const auto& [goal, count] : counts) state.AddNewGoal(goal, count);
        goals.RefreshForLevel(state);
        goals.StartNewTurn();
    }
    // Measures the change in a total that a Score goal does not cap, so points past the goal still
    // show.
    int Score(const GoalAction& action) {
        const int before = goals.AccumulativeNonLimitedScore();
        goals.OnGoalsReceived(action, play.turn);
        return goals.AccumulativeNonLimitedScore() - before;
    }
    // The cast lifts the const from the settings that play itself uses, so a changed rule works
    // from the next action on.
    GoalScoreRules& Rules() { return const_cast<GoalScoreRules&>(play.params.Settings->Score); }

    // Must stay above goals: members are initialised in order of declaration, and goals refers
    // into play.turn.
    HitTurn play{"r g b"};
    GoalsSystem& goals = play.turn.goals;
};

// Covers x from 0 to 2, so its middle is 1,0. Its colour is its own and does not come from the
// board.
const Match Row{{0, 0}, CardinalDirections::E, 3, TileKinds::Red};

}  // namespace

TEST_F(GoalsTest, AReachedGoalIsGoneUntilItIsAddedAgain) {
    SetGoals({{Sand, 1}, {Red, 1}});
    EXPECT_TRUE(goals.TryReduceGoalIfNeeded(Sand));
    EXPECT_FALSE(goals.TryReduceGoalIfNeeded(Sand));
    goals.TryIncreaseGoalIfNeeded(Sand);
    EXPECT_EQ(goals.GetLeftGoalCount(Sand), 0) << "grows back, but nobody counts it";
    goals.TryIncreaseGoalIfNeeded(Red);
    EXPECT_EQ(goals.GetLeftGoalCount(Red), 2);
    goals.TryAddGoalIfNeeded(Sand);
    EXPECT_EQ(goals.GetLeftGoalCount(Sand), 1);
    EXPECT_EQ(goals.DynamicGoals().GetGoalValue(Sand), 1);
    EXPECT_FALSE(goals.HasCompletedGoals());
}

TEST_F(GoalsTest, WhatATileAndALayerCountFor) {
    SetGoals({{Red, 5}, {IceCubes, 5}, {Stickers, 5}, {ColorCrate, 5}});
    const auto destroy = [&](TileAsset asset, TileState mods = TileState::None) {
        return goals.ReduceGoalsOnTileDestroyIfNeeded(
            TileFactory::CreateUnspecifiedTile(9, {}, asset, mods, TileKinds::Red), play.turn);
    };
    using Goals = GoalsSystem::AffectedGoals;
    EXPECT_EQ(destroy(TileAsset::Simple), Goals{Red});
    EXPECT_EQ(destroy(TileAsset::ColorCrate), Goals{ColorCrate}) << "its colour is only a lock";
    EXPECT_EQ(destroy(TileAsset::Simple, TileState::IceCubeMod), (Goals{Red, IceCubes}));
    play.params.KindsCollectedByEvents = {TileKinds::Red};
    EXPECT_EQ(destroy(TileAsset::Simple), (Goals{Red, GameEventScore}));
    EXPECT_EQ(goals.ReduceGoalOnModRemoveIfNeeded(TileState::IceCubeMod), IceCubes);
    EXPECT_EQ(goals.ReduceGoalOnModRemoveIfNeeded(TileState::ChainMod), None);
    // Three destroyed tiles counted as red, 5 - 3 = 2. The ice went once with a tile and once by
    // itself, 5 - 2 = 3.
    EXPECT_EQ(goals.GetLeftGoalCount(Red), 2);
    EXPECT_EQ(goals.GetLeftGoalCount(IceCubes), 3);
    play.params.PowerUpsCollectedByEvents = {TileSpeciality::Propeller};
    EXPECT_EQ(destroy(TileAsset::Propeller), Goals{GameEventScore});
    EXPECT_EQ(destroy(TileAsset::Bomb), Goals());
}

TEST_F(GoalsTest, OnlyTheLastLayerOfACellCounts) {
    Cell cell({0, 0});
    const auto hit = [&](int background, int ivy) {
        cell.BackgroundCount = static_cast<int8_t>(background);
        cell.IvyCount = static_cast<int8_t>(ivy);
        // Both flags are set in each case, so the counts alone decide the result.
        cell.Add(CellState::BackOne | CellState::Ivy);
        return goals.ReduceGoalOnCellBackgroundDamageIfNeeded(cell);
    };
    SetGoals({{Backgrounds, 9}});
    EXPECT_EQ(hit(1, 1), None) << "the ivy hides the grass";
    EXPECT_EQ(hit(2, 0), None);
    EXPECT_EQ(hit(1, 0), Backgrounds);
    SetGoals({{Backgrounds, 9}, {Ivy, 1}});
    EXPECT_EQ(hit(1, 1), Ivy);
    EXPECT_EQ(goals.GetLeftGoalCount(Backgrounds), 9);
}

TEST_F(GoalsTest, MatchesScoreMoreTheMoreThereAre) {
    Rules().ComboMult = 0.5f;
    SetGoals({{GoalType::Score, 200}});
    EXPECT_EQ(Score(GoalActionMatch({0, 0}, Row)), 60);
    EXPECT_EQ(Score(GoalActionMatch({0, 0}, Row)), 60);
    EXPECT_FALSE(goals.HasCompletedGoals());
    // The bonus starts with the third match and adds half of 60. The total is now 60 + 60 + 90 =
    // 210, past the goal of 200.
    EXPECT_EQ(Score(GoalActionMatch({0, 0}, Row)), 90);
    EXPECT_TRUE(goals.HasCompletedGoals());
    for (int match = 3; match < 9; ++match) Score(GoalActionMatch({0, 0}, Row));
    // In steps of 30 the tenth match would give 300, but growth stops at 60 + 5 * 30.
    EXPECT_EQ(Score(GoalActionMatch({0, 0}, Row)), 210) << "and no more";
    goals.StartNewTurn();
    play.params.StageScoreMultiplier = 1.5f;
    Rules().NormalTileScore = 5;
    // The cut is made per tile, so 3 * 7 = 21, and the new turn has taken the combo back to its
    // start.
    EXPECT_EQ(Score(GoalActionMatch({0, 0}, Row)), 21) << "a tile is worth 7.5, which counts as 7";
}

TEST_F(GoalsTest, WhatElseScores) {
    GoalScoreRules& rules = Rules();
    rules.TileStateDestroyScores = {{TileState::ChainMod, 10}, {TileState::IceCubeMod, 20}};
    rules.DamageSourceBonusScores = {{DamageSource::Bomb, 50}, {DamageSource::PowerUp, 30}};
    rules.CometBaseScore = 500;
    rules.BackgroundDamagedScore = 5;
    rules.BackgroundRemovedScore = 7;
    Tile tile = TileFactory::CreateTileByAsset(1, TileAsset::Simple, {}, TileKinds::Red);
    EXPECT_EQ(Score(GoalActionRemovedTile({0, 0}, tile, DamageSource::InputMatch)), 0);
    EXPECT_EQ(Score(GoalActionRemovedTile({0, 0}, tile, DamageSource::Bomb)), 50);
    tile.Add(TileState::ChainMod | TileState::IceCubeMod);
    // The two states give 10 + 20, and the propeller takes its 30 from the PowerUp entry.
    EXPECT_EQ(Score(GoalActionRemovedTile({0, 0}, tile, DamageSource::Propeller)), 60);
    EXPECT_EQ(Score(GoalActionComet(2, {0, 0})), 1500);
    EXPECT_EQ(Score(GoalActionBackgroundDamaged({0, 0}, 1)), 5);
    // No layer is left after this damage, so both rules pay: 5 + 7.
    EXPECT_EQ(Score(GoalActionBackgroundDamaged({0, 0}, 0)), 12);
}

TEST_F(GoalsTest, PointsOfAMatchGatherAtItsMiddle) {
    Rules().BackgroundDamagedScore = 5;
    Score(GoalActionBackgroundDamaged({0, 0}, 1));
    Score(GoalActionBackgroundDamaged({0, 0}, 1));
    Score(GoalActionMatch({0, 0}, Row));
    Score(GoalActionBackgroundDamaged({2, 0}, 1));
    Score(GoalActionBackgroundDamaged(Coords::OutOfGrid, 1));
    goals.PushGeneratedVisualActions(play.turn);
    // The second push must add nothing, as the first one used up what was gathered.
    goals.PushGeneratedVisualActions(play.turn);
    const auto& actions = play.record.Actions;
    ASSERT_EQ(actions.Count(), 3);
    EXPECT_EQ(Coords(actions.As<ActionScoreText>(0)->Coords), Coords(1, 0));
    // The match draws in the 5 + 5 scored earlier on its cell 0,0, which makes 70. What cell 2,0
    // scores afterwards keeps its own text, and points off the grid get no text but still count in
    // the total of 80.
    EXPECT_EQ(actions.As<ActionScoreText>(0)->Score, 70);
    EXPECT_EQ(actions.As<ActionScoreText>(1)->Score, 5);
    EXPECT_EQ(actions.As<ActionVizoScore>(2)->Score, 80);
}

TEST(Goals, CellsThatBringThemForward) {
    const struct {
        GoalType goal;
        const char* board;
        const char* cells;
    } cases[] = {
        {Red, "r g\ng r", "x-\n-x\n"},
        {Backgrounds, "r' g\ng r\"", "x-\n-x\n"},
        {DropItems, "g g\nDropItem g\ng_ -", "--\nx-\nx-\n"},
        {TukTuk, "r g\ng TukTuk(TukTukColor=4,TukTukCount=3)", "x-\n-x\n"},
        {Animal, "r g\ng Frame(AdjacentHp=1)", "--\n-x\n"},
        {Stickers, "r Skunk(AdjacentHp=1)\ng g", "-x\n--\n"},
    };
    for (const auto& [goal, board, cells] : cases) {
        SCOPED_TRACE(base::ToText(goal));
        HitTurn play(board);
        GoalState state;
        state.AddNewGoal(goal, 9);
        play.level.goals.RefreshForLevel(state);
        const CellSet related = play.level.goals.CalculateGoalRelatedCoords(play.level.grid);
        std::string text;
        // Rows are written from the top down, as in the boards above, so the two texts line up. A
        // drop item also marks the cell below it.
        for (int y = play.level.grid.Height - 1; y >= 0; --y, text += "\n")
            for (int x = 0; x < play.level.grid.Width; ++x) text += related.Contains({x, y}) ? "x" : "-";
        EXPECT_EQ(text, cells);
    }
}

TEST(SuperBoostMeter, FillsWithCombinations) {
    SuperBoostMeter meter({{TileSpeciality::RowBreaker, TileSpeciality::Bomb, 0.5f}});
    const auto combine = [&](TileSpeciality first, TileSpeciality second) {
        return meter.Add(ActionTryIncrementSuperBoost{{1, first, {}}, {2, second, {}}, {}});
    };
    meter.RegisterSuperBoostTile(2);
    // Tile 2 is the registered one, and this call spends the registration: the same pair pays 0.5
    // next. The order within a pair does not matter, as the rule lists these two the other way
    // round.
    EXPECT_EQ(combine(TileSpeciality::Bomb, TileSpeciality::RowBreaker), 0) << "its own tile fills nothing";
    EXPECT_EQ(combine(TileSpeciality::Bomb, TileSpeciality::RowBreaker), 0.5f);
    EXPECT_EQ(combine(TileSpeciality::Bomb, TileSpeciality::Bomb), 0);
    // Returns the change, 0.97 - 0.5, and not the new level.
    EXPECT_FLOAT_EQ(meter.UpdateProgress(0.97f), 0.47f);
    EXPECT_FALSE(meter.AllowedToUse());
    meter.Add(0.02f);
    EXPECT_EQ(meter.Progress(), 1) << "nearly full is full";
    EXPECT_TRUE(meter.AllowedToUse());
    // A full meter takes no more, even from a pair that has a rule.
    EXPECT_EQ(combine(TileSpeciality::RowBreaker, TileSpeciality::Bomb), 0);
}
