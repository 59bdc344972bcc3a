/*
 * Strikes the sampled tiles on boards of their own and takes a change in the grid or in the goal
 * progress as proof of an effect. LevelOf makes a level with goals out of one sample. The first
 * test lands damage on it through HitTurn, the second plays boosters through GravitySystem and
 * also compares the outcome with the targets that the rules announce. Strikes start from fresh
 * copies, so no case depends on the one before.
 */
#include "base/Json.h"
#include "match3/rules/HitTurn.h"
#include "match3/rules/TileFactory.h"
#include "match3/view/looks/TilePreview.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include <set>

// What strikes which kind. The samples of the game have them all, so a new kind is struck here without being named.
namespace Zelk {

using testing::UnorderedElementsAreArray;

static TileSamples AllSamples() {
    TileSamples samples;
    base::FromJson(base::ReadJson("content/settings/TileSamples.json"), samples);
    return samples;
}

// Two tiles stand by, for those that spray others or hatch in them.
static LevelState LevelOf(const std::string& sample) {
    LevelState level;
    level.grid = TileSamples::Read(sample).Grid;
    // The bounds are stretched before the two tiles are placed, since those stand at coordinates
    // up to 10, beyond a small sample.
    level.grid.Width = level.grid.Height = Grid::MaxDimensionX;
    for (const Coords far : {Coords(8, 10), Coords(10, 10)})
        level.grid.CreateCell(far).Tile =
            TileFactory::CreateTileByAsset(level.grid.TilesSpawnedCount++, TileAsset::Simple, {}, TileKinds::White);
    // With a fixed seed a failing sample fails again in the same way.
    level.random.Reset(1);
    GoalState goals;
    // A score goal this high stays open, so a gain in score can still show in the progress left.
    goals.AddNewGoal(GoalType::Score, 1000000);
    // Other goals are added just where a cell of the board belongs to them.
    for (const GoalType goal : GoalTypeExtensions::GetAllSingularGoals())
        if (GoalState::HasCellRelatedToGoal(level.grid, goal)) goals.AddNewGoal(goal, 9);
    level.goals.RefreshForLevel(goals);
    return level;
}

// What is spared is named; all other kinds are hit in each of their states.
TEST(Samples, AreHitByAllButWhatSparesThem) {
    const std::set<std::string> sparedByAll = {"DropItem", "DropItem_;-", "Tornado", "Hive(BeeHiveOutOfBeesFlag=1)"};
    const struct {
        DamageSource source;
        std::set<std::string> spared;
    } cases[] = {
        {DamageSource::LineBreakerArrowHor, {"@"}},  // a rocket
        {DamageSource::Bomb, {"@"}},
        {DamageSource::Propeller, {"BlinkingTile:p"}},
        {DamageSource::UsableBoost, {"@", "BlinkingTile:p"}},
    };
    const TileSamples samples = AllSamples();
    // The binding is a copy, so the common exceptions can be added although the cases are const.
    for (auto [source, spared] : cases) {
        spared.insert(sparedByAll.begin(), sparedByAll.end());
        std::set<std::string> found;
        for (const auto& [name, states] : samples.States)
            for (const std::string& sample : states) {
                if (sample.starts_with(".") || sample.starts_with("TukTuk")) continue;  // a cab goes by itself
                const LevelState level = LevelOf(sample);
                bool isHit = false;
                // The sample is read again without the two tiles that LevelOf adds, so that its
                // own cells alone are struck.
                const auto board = TileSamples::Read(sample);
                for (const Cell& cell : board.Grid.Cells()) {
                    // A new turn for each cell keeps strikes from adding up. One cell that answers
                    // is enough for the sample to count as hit.
                    HitTurn turn(level.grid);
                    turn.level.goals = level.goals;
                    turn.Land(cell.Coords(), source);
                    isHit |= !turn.level.grid.LooksLike(turn.before) ||
                             turn.level.goals.GoalProgressLeft() != level.goals.GoalProgressLeft();
                }
                if (!isHit) found.insert(sample);
            }
        // The match is exact both ways: a sample that is newly spared fails, and so does a named
        // one that is suddenly hit.
        EXPECT_THAT(found, UnorderedElementsAreArray(spared)) << base::ToText(source);
    }
}

// Every booster over every state of every kind: either it changes something, or it is refused.
TEST(Samples, NoBoosterIsSpentForNothing) {
    GravitySystem rules;
    GameSimulation record;
    SimulationInputParams params;
    params.Settings = std::make_shared<SimulationSettings>();
    params.UsedKinds = {TileKinds::Green, TileKinds::Yellow, TileKinds::Blue, TileKinds::Red};
    for (const auto& [name, states] : AllSamples().States)
        for (const std::string& sample : states) {
            const LevelState before = LevelOf(sample);
            for (const BoosterItem booster : base::ValuesOf<BoosterItem>()) {
                if (HasAny(booster, BoosterItem::ExtraMove) || booster == BoosterItem::None)
                    continue;  // not used on a board
                // Targets are asked for once, on the untouched board, and then compared with what
                // happens at each cell.
                const CellSet targets = rules.TargetsOf(booster, before, params);
                for (const Cell& cell : before.grid.Cells()) {
                    SCOPED_TRACE(sample + " " + base::ToText(booster) + " " + cell.Coords().ToString());
                    LevelState after = before;
                    rules.CreateSimulation(after, PlayerInputItemSingleCell(booster, cell.Coords()), params, record);
                    const bool hasChanged = !after.grid.IsSameAs(before.grid) ||
                                            after.goals.GoalProgressLeft() != before.goals.GoalProgressLeft();
                    // A record with actions but no change would spend the booster for nothing; a
                    // change without a record would go unshown.
                    EXPECT_EQ(record.IsNotEmpty(), hasChanged);
                    // A cell must be a target exactly when playing there changes something. Wind
                    // is exempt from this comparison, though not from the one above.
                    EXPECT_TRUE(targets.Contains(cell.Coords()) == hasChanged || booster == BoosterItem::Wind);
                }
            }
        }
}

}  // namespace Zelk
