/*
 * Checks how propellers, skunks and the classic rule choose the cell to hit. Targeting sets
 * weights for the layers of a cell, and Start prepares the choice for the current grid and goals.
 * The weights are then kept from one selection to the next, until a hit to a cell or another Start
 * renews them. As equal cells are drawn at random, Select asks many times and the tests compare
 * which cells come up at all.
 */
#include "match3/rules/HitTurn.h"

#include "match3/rules/turn/CellSelectionTools.h"

#include <gmock/gmock.h>

#include <map>

using namespace Zelk;

namespace {

class Targeting {
public:
    Targeting(std::string_view board, std::initializer_list<std::pair<GeneralizedLayer, float>> layers) : play(board) {
        // Sets the weights for propellers only; another source needs an entry of its own.
        for (const auto& [layer, weight] : layers) Weights().SetLayer(layer, weight);
        Start();
    }

    TargetingWeights& Weights() {
        return const_cast<SimulationSettings&>(*play.params.Settings).MechanicTargeting[DamageSource::Propeller];
    }
    void SetGoal(GoalType goal) {
        GoalState goals;
        goals.AddNewGoal(goal, 5);
        play.level.goals.RefreshForLevel(goals);
        Start();
    }
    // Goals are taken over here, so a later change to them does not show by itself. Weights may
    // still be set after it, as long as nothing has been selected yet.
    void Start() { play.turn.targeting.Init(play.level.grid, play.level.goals); }
    // Which of the cells are chosen, and how often of 200 times.
    std::map<Coords, int> Select(Coords from = Coords::OutOfGrid, TileSpeciality skip = TileSpeciality::None) {
        std::map<Coords, int> chosen;
        // With 200 draws it is practically impossible to miss one of the few equal cells on these
        // boards.
        for (int i = 0; i < 200; ++i) {
            const auto search = play.turn.TargetSearch();
            // The result is used as a cell at once, so each board needs at least one that can be
            // chosen.
            ++chosen[play.turn.targeting.SelectTarget(search, DamageSource::Propeller, from, skip)->Coords()];
        }
        return chosen;
    }
    std::vector<Coords> Cells(Coords from = Coords::OutOfGrid, TileSpeciality skip = TileSpeciality::None) {
        std::vector<Coords> cells;
        // The map is sorted, so every chosen cell appears once and in a fixed order that
        // ElementsAre can rely on.
        for (const auto& [coords, times] : Select(from, skip)) cells.push_back(coords);
        return cells;
    }

    HitTurn play;
};

using testing::ElementsAre;
using enum GeneralizedLayer;

}  // namespace

TEST(CellLayers, WhatAHitCanTakeOff) {
    const struct {
        const char* cell;
        // The order is part of the expectation, as whole sequences are compared. Stacked layers
        // count one by one, so AdjacentHp=3 gives three crates, and an opened Bowling no longer
        // has its curtain.
        std::vector<GeneralizedLayer> layers;
    } cases[] = {
        {".", {}},
        {"r\"", {GrassOne, GrassTwo, Simple}},
        {"MoneyBag", {MoneyBag}},
        {"MoneyBag(VaseLayerCount=2)", {VaseOne, VaseTwo, MoneyBag}},
        {"Mole(AdjacentHp=2)", {MoleShown, MoleHidden}},
        {"Sticker(AdjacentHp=3)", {CrateOne, CrateTwo, CrateThree}},
        {"Bowling(AdjacentHp=2)", {BowlingCurtain, Bowling}},
        {"Bowling(AdjacentHp=2,BowlingOpened=1)", {Bowling}},
        {"r(ChainLayerCount=1,TickingCount=4)", {Simple, ChainOne, TickingBomb}},
        {"r/Ivy2", {Simple, Ivy}},
    };
    for (const auto& [cell, layers] : cases) {
        const Grid grid = ReadBoard(cell);
        const auto found = CellLayerAnalyzer::GetGeneralizedLayers(grid, grid.CellAt(0));
        EXPECT_EQ(std::vector(found.begin(), found.end()), layers) << cell;
    }
}

TEST(Targeting, TheHeaviestCellOrOneOfTheHeaviest) {
    Targeting targeting("r g r' r\nr' g g g", {{Simple, 1}, {GrassOne, 10}});
    const auto chosen = targeting.Select();
    EXPECT_EQ(chosen.size(), 2u);
    // Both cells with grass weigh 11 against 1, so each should come up about 100 times.
    EXPECT_GT(chosen.at({0, 0}), 50) << "equals share";
    // The cell the flight starts from is left out, which leaves the other one with grass.
    EXPECT_THAT(targeting.Cells({0, 0}), ElementsAre(Coords(2, 1)));
    targeting.SetGoal(GoalType::Green);
    // A green tile now gets more than the 11 of a cell with grass, so the four green ones win.
    targeting.Weights().AnyColorGoalWeight = 30;
    EXPECT_EQ(targeting.Cells().size(), 4u);
    targeting.play.level.grid.GetCell({2, 1})->Tile = {};
    EXPECT_EQ(targeting.Cells().size(), 4u);
}

TEST(Targeting, WeighsAgainOnlyWhatWasHit) {
    Targeting targeting("r' r' g", {{Simple, 1}, {GrassOne, 10}});
    EXPECT_EQ(targeting.Cells().size(), 2u);
    for (int x = 0; x < 2; ++x) {
        Cell& cell = *targeting.play.level.grid.GetCell({x, 0});
        cell.BackgroundCount = 0;
        // The state of the cell follows from the count and has to be refreshed after a change by
        // hand.
        cell.UpdateCellBackgroundState();
    }
    // Both cells have lost their grass but only {0, 0} is reported as hit, so {1, 0} keeps its old
    // 11 and wins alone. After Start all three weigh the same.
    targeting.play.turn.targeting.OnHitToCell(targeting.play.turn.TargetSearch(),
                                              *targeting.play.level.grid.GetCell({0, 0}));
    EXPECT_THAT(targeting.Cells(), ElementsAre(Coords(1, 0)));
    targeting.Start();
    EXPECT_EQ(targeting.Cells().size(), 3u);
}

TEST(Targeting, WhatNoFlightIsWastedOn) {
    // DropItem and Hive would win with 9 if they took part, yet the egg with 5 is chosen. When
    // eggs are skipped too, the red tile with 1 is all that remains.
    Targeting targeting("r DropItem Hive(AdjacentHp=1) Egg(EggLayerCount=1)",
                        {{Simple, 1}, {DropItem, 9}, {Hive, 9}, {EggOne, 5}});
    EXPECT_THAT(targeting.Cells(), ElementsAre(Coords(3, 0)));
    EXPECT_THAT(targeting.Cells(Coords::OutOfGrid, TileSpeciality::Egg), ElementsAre(Coords(0, 0)));
}

TEST(Targeting, CellsUnderAnItemAreWorthMore) {
    Targeting targeting("DropItem g\n- g\ng g\ng g", {{Simple, 1}});
    targeting.Weights().WeightUnderDropItem = 30;
    // The hole counts as a step on the way down. The bonus is 30 - 2 * 4 = 22 at {0, 1} and 18 at
    // {0, 0}, so the upper one wins.
    targeting.Weights().DropItemWeightDiminishStep = 4;
    EXPECT_THAT(targeting.Cells(), ElementsAre(Coords(0, 1)));
    // Now the bonus is 30 - 2 * 15 = 0 at {0, 1}, which draws level with the four tiles of the
    // other column, and -15 at {0, 0}, which falls behind.
    targeting.Weights().DropItemWeightDiminishStep = 15;
    targeting.Start();
    EXPECT_EQ(targeting.Cells().size(), 5u) << "two steps down nothing is left of it, then less than nothing";
}

TEST(Targeting, WhereAnAreaDoesMost) {
    Targeting targeting("r r r r r r\nr r r r r r\nr r r r' r' r'\nr r r r r r\nr r r r r' r", {{GrassOne, 1}});
    const auto select = [&](TileSpeciality carried) {
        return targeting.play.turn.targeting
            .SelectComboTarget(targeting.play.turn.TargetSearch(), DamageSource::Propeller, carried, {})
            ->Coords();
    };
    // Several places are equally good, such as any x for the row, so the choice is repeated and
    // only what they share is checked.
    for (int i = 0; i < 50; ++i) {
        const Coords row = select(TileSpeciality::RowBreaker), column = select(TileSpeciality::ColumnBreaker),
                     square = select(TileSpeciality::Bomb);
        // The row y 2 has three cells with grass. The column x 4 has two, more than any other.
        EXPECT_EQ(row.Y, 2);
        EXPECT_EQ(column.X, 4);
        // The square reaches two cells each way: y must be at most 2 to touch the grass in the
        // bottom row and x at least 3 to touch the one at x 5.
        EXPECT_TRUE(square.Y <= 2 && square.X >= 3) << square.ToString() << " misses one of the four";
    }
}

TEST(Targeting, TheClassicChoice) {
    const struct {
        const char* board;
        // The target is never the first cell of its board, so simply taking the first would fail
        // in each case.
        Coords target;
    } cases[] = {{"r r(ChainLayerCount=1) r", {1, 0}},
                 {"= r' *", {1, 0}},
                 {"Skunk(AdjacentHp=1) r = DropItem", {1, 0}},
                 {"DropItem Litter r", {1, 0}}};
    RandomSystem random(1);
    for (const auto& [board, target] : cases) {
        Grid grid = ReadBoard(board);
        EXPECT_EQ(CellSelectionTools::GetClassicTargetCell(grid, random)->Coords(), target) << board;
    }
    Grid grid = ReadBoard("= *");
    // Specials alone are no target by default; passing TriggerByDTap lets them be chosen.
    EXPECT_EQ(CellSelectionTools::GetClassicTargetCell(grid, random), nullptr);
    EXPECT_TRUE(CellSelectionTools::GetClassicTargetCell(grid, random, TileState::TriggerByDTap));
}

TEST(Targeting, SkunksStopSprayingEachOther) {
    Targeting targeting("Skunk Skunk r", {{GeneralizedLayer::Skunk, 20}, {Simple, 1}});
    // The constructor filled in the weights for propellers, so the skunks get a copy under their
    // own source.
    const TargetingWeights weights = targeting.Weights();
    const_cast<SimulationSettings&>(*targeting.play.params.Settings).MechanicTargeting[DamageSource::Skunk] = weights;
    targeting.play.Land({0, 0}, DamageSource::Bomb);
    // Each skunk weighs 20 for the other and the red tile only 1, so it is hit only once they stop
    // choosing each other.
    EXPECT_FALSE(targeting.play.At(2, 0).HasTile());
}

TEST(Targeting, AGoalWeighsUntilItsCellIsHit) {
    Targeting targeting("r' r' g", {{Simple, 1}});
    targeting.Weights().SetGoal(GoalType::Backgrounds, 10);
    targeting.SetGoal(GoalType::Backgrounds);
    // The goals are gone from the level but both cells with grass still win, since their weights
    // were made with the goals known at Start.
    targeting.play.level.goals.RemoveRemainingGoalsExceptScore();
    EXPECT_EQ(targeting.Cells().size(), 2u);
    // The grass is untouched here. The hit makes only {0, 0} be weighed again, now without a goal,
    // and it falls behind its neighbour.
    targeting.play.turn.targeting.OnHitToCell(targeting.play.turn.TargetSearch(), targeting.play.At(0, 0));
    EXPECT_THAT(targeting.Cells(), ElementsAre(Coords(1, 0)));
}
