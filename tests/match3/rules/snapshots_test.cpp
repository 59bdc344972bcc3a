/*
 * Checks that boards, goals, inputs and score rules keep their meaning when they are turned into
 * DTOs, encoded, decoded and turned back. The broadest test plays a restored level next to the
 * real one and compares the records, boards and goals. The others pin down single rules: which
 * stored data is refused, which differences a comparison ignores, and how stored names and keys
 * are read.
 */
#include "base/Record.h"
#include "match3/rules/BoardText.h"
#include "match3/rules/LoggedLines.h"
#include "match3/rules/RandomLevel.h"
#include "match3/rules/snapshots/BoardDto.h"
#include "match3/rules/snapshots/GoalsDto.h"
#include "support/ExpectedErrors.h"

#include <gtest/gtest.h>

using namespace Zelk;

// Sends a DTO through its encoded form, so a field lost in the encoding shows up too, not only one
// lost between the DTO and the game type.
template <class Dto>
static Dto Stored(const Dto& dto) {
    return base::Decode<Dto>(base::Encode(dto));
}

TEST(Snapshots, AStoredLevelPlaysOnAsTheRealOne) {
    GravitySystem gravity;
    GameSimulation record, recordOfCopy;
    for (uint32_t seed = 1; seed <= 60; ++seed) {
        RandomLevel level(seed);
        // Inputs are drawn from a generator of their own, so choosing one does not move on the
        // random state of the level.
        RandomSystem choices(seed);
        // A run without input comes first, so the snapshot is taken of a level that has already
        // been played on.
        gravity.CreateSimulation(level.state, PlayerInputNone(), level.params, record);
        // The whole state is copied and then only the grid and goals are replaced by restored
        // ones. The random state stays equal, so a difference in the records points to what was
        // stored.
        LevelState copy = level.state;
        copy.grid = FromDto(Stored(ToDto(level.state.grid)));
        copy.goals = FromDto(Stored(ToDto(level.state.goals, {})));
        // A board has the size of its cells.
        if (copy.grid.Width != level.state.grid.Width || copy.grid.Height != level.state.grid.Height) continue;

        const PlayerInput input = level.AnyInput(choices);
        // Some inputs have no stored form and give an empty optional; the copy is then played with
        // the original input.
        const auto storedInput = ToDto(input);
        gravity.CreateSimulation(level.state, input, level.params, record);
        gravity.CreateSimulation(copy, storedInput ? FromDto(Stored(*storedInput)).value() : input, level.params,
                                 recordOfCopy);
        ASSERT_EQ(recordOfCopy.ToString(), record.ToString()) << seed;
        ASSERT_EQ(base::Encode(ToDto(copy.grid)), base::Encode(ToDto(level.state.grid))) << seed;
        ASSERT_EQ(copy.goals.ToString(), level.state.goals.ToString()) << seed;
    }
}

// Older files have a wall in one of its two cells; where there is no second one, it parts nothing.
TEST(Snapshots, BothCellsLearnOfAWall) {
    GridDto stored = ToDto(ReadBoard("r g"));
    // The 2 above leads off the one-row board and is dropped, while the 3 at the right is also
    // entered as the west wall of {1, 0}. So the cell counts 3 and not 5, and the goal counts one
    // wall although two cells know of it.
    stored.CellDtos[0].DestructibleWalls = {2, 3, 0, 0};  // above and at the right
    const Grid grid = FromDto(stored);
    EXPECT_EQ(grid.GetCell({1, 0})->DestructibleWalls.GetCount(CardinalDirections::W), 3);
    EXPECT_EQ(grid.GetCell({0, 0})->GetDestructibleWallCount(), 3);
    EXPECT_EQ(GoalState::CountGoalItems(grid, GoalType::DestructibleWall), 1);
}

TEST(Snapshots, RefuseWhatNoBoardHolds) {
    const GridDto good = ToDto(ReadBoard("r g"));
    // Each fault is made in the cell at {0, 0}. X = 1 puts it on the place of its neighbour, and
    // the teleport start has no end on this board.
    const std::function<void(CellDto&)> faults[] = {
        [](CellDto& cell) { cell.X = 256; },
        [](CellDto& cell) { cell.Y = -1; },
        [](CellDto& cell) { cell.X = 1; },
        [](CellDto& cell) { cell.TileDto->Kind = 9; },
        [](CellDto& cell) { cell.TileDto->TileParams = {{TileParamEnum::TukTukColor, -3}}; },
        [](CellDto& cell) { cell.State = static_cast<int>(CellState::TeleportStart); },
    };
    for (const auto& spoil : faults) {
        GridDto dto = good;
        spoil(dto.CellDtos[0]);
        EXPECT_THROW(FromDto(dto), base::BadData);
    }
    // A grid without cells is no error; it comes back as a board that contains nothing.
    EXPECT_FALSE(FromDto(GridDto()).Contains({0, 0}));
}

TEST(Snapshots, CompareWhatPlayChanges) {
    const CellDto cell = ToDto(ReadBoard("Safe(SizeX=2,SizeY=1)' .")).CellDtos[0];
    // The flag tells whether the cells still count as equal. Tile state, the order of parameters
    // and walls are ignored; parameter values, a missing tile and the background count are not.
    const std::pair<std::function<void(CellDto&)>, bool> changes[] = {
        {[](CellDto& other) { other.TileDto->State = 0; }, true},
        {[](CellDto& other) { std::swap(other.TileDto->TileParams[0], other.TileDto->TileParams[1]); }, true},
        {[](CellDto& other) { other.Walls = {1}; }, true},
        {[](CellDto& other) { other.TileDto->TileParams[1].Value = 2; }, false},
        {[](CellDto& other) { other.TileDto->TileParams.clear(); }, false},
        {[](CellDto& other) { other.TileDto.reset(); }, false},
        {[](CellDto& other) { other.BackgroundCount = 0; }, false},
    };
    for (const auto& [change, isEqual] : changes) {
        CellDto other = cell;
        change(other);
        EXPECT_EQ(cell.IntegrationEqualityCompare(other), isEqual);
    }
    // A tile with 0 hp and otherwise default fields counts the same as no tile.
    EXPECT_TRUE(CellDto{.TileDto = TileDto{.hp = 0}}.IntegrationEqualityCompare({}));

    const GoalStateDto goals{{{GoalType::Score, 100}, {GoalType::Red, 5}}};
    // The order of goals and the amount of Score do not matter, so 100 equals 250; the 5 of Red
    // must match.
    EXPECT_TRUE(goals.Equals({{{GoalType::Red, 5}, {GoalType::Score, 250}}}));
    EXPECT_FALSE(goals.Equals({{{GoalType::Red, 4}, {GoalType::Score, 100}}}));
}

TEST(Snapshots, InputsKeepTheirStoredNames) {
    // The stored name is "showel", and "shovel" is not read back. Changing the spelling on one
    // side would make stored inputs unreadable.
    EXPECT_EQ(ToDto(PlayerInputItemSingleCell(BoosterItem::Shovel, {1, 2}))->itemType, "showel");
    EXPECT_FALSE(FromDto(PlayerInputDto{.inputType = PlayerInputType::Item, .itemType = "shovel"}));
    EXPECT_FALSE(ToDto(PlayerInputItemWind({0, 0}, {1, 1})));
    EXPECT_FALSE(ToDto(PlayerInputNone()));
}

TEST(Snapshots, ScoreRulesComeBack) {
    GoalScoreRules rules{.CometBaseScore = 7,
                         .ComboMult = 0.5f,
                         .TileStateDestroyScores = {{TileState::SlotMachineMod, 3}},
                         .DamageSourceBonusScores = {{DamageSource::Bomb, 4}}};
    // The scores are indexed by the number of the action type, so their places depend on the
    // values of that enum.
    rules.SpecialScores[static_cast<size_t>(GoalActionType::Cross)] = 5;
    const GoalScoreRules back = FromDto(Stored(ToDto(rules)));
    EXPECT_EQ(base::Encode(ToDto(back)), base::Encode(ToDto(rules)));
    EXPECT_EQ(back.SpecialScores, rules.SpecialScores);
    // The 3 was entered for SlotMachineMod and must be found for SlotMachine after the way through
    // storage.
    EXPECT_EQ(back.GetTileStateDestroyScore(TileState::SlotMachine), 3);
}

TEST(Snapshots, ASavedLossKeepsEveryGoal) {
    support::ExpectError("GoalResultState -> GoalState: GoalType.Score is not expected");
    GoalState goals;
    for (const GoalType goal : {GoalType::Red, GoalType::Squid, GoalType::Toad, GoalType::SlotMachine})
        goals.AddNewGoal(goal, 2);
    EXPECT_EQ(FromGoalResultState(ToGoalResultState(goals)), goals);

    LoggedLines logged;
    // Only INT32_MIN yields a goal, Squid with its 3. Nothing comes through from keys 0 and 1, and
    // the message about Score appears just once.
    const GoalState old = FromGoalResultState({.GoalCountsMap = {{0, 4}, {1, 500}, {INT32_MIN, 3}}});
    EXPECT_EQ(old.NonZeroTypesCount(), 1);
    EXPECT_EQ(old.GetGoalValue(GoalType::Squid), 3);
    EXPECT_EQ(logged.Take(), "GoalResultState -> GoalState: GoalType.Score is not expected.\n");
}
