/*
 * Checks what a spawner makes and when: its fixed tiles first, then a weighted choice among the
 * tiles that goals, colours and caps allow, and nothing while a lock is held. The fixture writes
 * one spawner into the settings, and Update then rebuilds the spawner cache as for a new turn.
 * Next spawns once, names the new tile and empties its cell again, so it can be called over and
 * over on one board.
 */
#include "match3/rules/HitTurn.h"

#include "match3/rules/TileFactory.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

using namespace Zelk;
using testing::ElementsAre;

namespace {

// One spawner over a row of cells; what it makes is taken away at once.
class Spawning {
public:
    explicit Spawning(const SpawnerSettings& spawner, std::string_view board = ".^ .\n") : _play(board) {
        // The spawner must be in the settings before Update, which builds the cache.
        Settings().Spawners = {spawner};
        Update();
    }

    void Update(bool isInitialLoop = false) {
        _play.turn.isInitialLoop = isInitialLoop;
        Spawn().UpdateSpawnerCache(_play.turn);
    }
    std::string Next(bool isWon = false) {
        if (!Spawn().TrySpawnNewTilesFromSpawners(_play.turn, isWon)) return "";
        // The spawner has to stand in the left cell of the top row, because the new tile is looked
        // for there.
        Cell& cell = *_play.level.grid.GetCell({0, _play.level.grid.Height - 1});
        const Tile tile = cell.Tile;
        cell.Tile = {};
        // A simple tile is named by its kind, so "Undefined" means one whose colour is still open.
        return tile.Asset == TileAsset::Simple ? base::ToText(tile.Kind) : base::ToText(tile.Asset);
    }
    void SetGoal(GoalType goal, int count) {
        GoalState goals;
        goals.AddNewGoal(goal, count);
        _play.level.goals.RefreshForLevel(goals);
    }
    M3SpawnSystem& Spawn() { return _play.level.spawn; }
    Turn& turn() { return _play.turn; }
    NetRandomGenerationValues Words() const { return _play.level.random.GetRandomGenerationValues(); }

private:
    SimulationSettings& Settings() { return const_cast<SimulationSettings&>(*_play.params.Settings); }

    HitTurn _play;
};

const TileSpawnSettings Open{.Kind = TileKinds::Undefined};

}  // namespace

TEST(Spawning, FixedTilesComeFirst) {
    Spawning spawning({.TilesSettings = {Open},
                       .FixedTilesToPreSpawn = {{TileSpeciality::DropItem, TileKinds::None, 2},
                                                {TileSpeciality::None, TileKinds::Red, 1}}});
    EXPECT_EQ(spawning.Next(), "DropItem");
    spawning.Update();
    EXPECT_EQ(spawning.Next(), "DropItem") << "goes on from turn to turn";
    EXPECT_EQ(spawning.Next(), "Red");
    EXPECT_EQ(spawning.Next(), "Undefined");
    spawning.Update(true);
    EXPECT_EQ(spawning.Next(), "Undefined") << "the board fills with open tiles";
    spawning.Update();
    EXPECT_EQ(spawning.Next(), "DropItem") << "a new level begins anew";
}

TEST(Spawning, OnlyWhatTheLevelWants) {
    // The weight of a million makes a wrongly admitted candidate almost certain to be drawn
    // instead of the open tile.
    const TileSpawnSettings item{
        .Asset = TileAsset::DropItem, .SpawnUntilGoalReached = true, .ProbabilityWeight = 1000000};
    const TileSpawnSettings unused{.Kind = TileKinds::White, .ProbabilityWeight = 1000000};
    Spawning spawning({.TilesSettings = {Open, item, unused}}, ".^ DropItem");
    // The state of the generator is compared before and after, since an extra draw would change
    // every later random choice.
    const auto words = spawning.Words();
    EXPECT_EQ(spawning.Next(), "Undefined") << "no such goal, no such colour";
    EXPECT_EQ(spawning.Words(), words) << "one candidate needs no draw";
    spawning.SetGoal(GoalType::DropItems, 1);
    EXPECT_EQ(spawning.Next(), "Undefined") << "one is there already";
    // The DropItem on the board covers one of the two wanted, so one more may come.
    spawning.SetGoal(GoalType::DropItems, 2);
    EXPECT_EQ(spawning.Next(), "DropItem");
}

TEST(Spawning, CapsWeightsAndTheWin) {
    support::ExpectError("Failed to find tile for spawning!");
    TileSpawnSettings litter{.Asset = TileAsset::Litter, .MaxAllowedItemsOnGrid = 1};
    Spawning spawning({.TilesSettings = {litter}}, ".^ Litter");
    EXPECT_EQ(spawning.Next(), "") << "the cell stays empty";
    EXPECT_NE(spawning.Next(true), "") << "after the win anything falls";
    litter.MaxAllowedItemsOnGrid = 101;
    EXPECT_EQ(Spawning({.TilesSettings = {litter}}, ".^ Litter").Next(), "Litter");

    litter.ProbabilityWeight = 3;
    Spawning weighted({.TilesSettings = {Open, litter}});
    int litters = 0;
    for (int i = 0; i < 1000; ++i) litters += weighted.Next() == "Litter";
    // Weights of 3 and 1 give litter three quarters of 1000 draws. The margin of 50 is more than
    // three standard deviations, which are about 14 each.
    EXPECT_NEAR(litters, 750, 50);
}

TEST(Spawning, WaitsWhileSomethingFlies) {
    Spawning spawning({.TilesSettings = {Open}});
    spawning.Spawn().AddFreezeLock(1);
    spawning.Spawn().AddFreezeLock(2);
    // Lock 2 is added twice and removed once, yet it is gone afterwards: locks are kept by number
    // and not counted.
    spawning.Spawn().AddFreezeLock(2);
    spawning.Spawn().RemoveFreezeLock(2);
    EXPECT_EQ(spawning.Next(), "");
    spawning.Spawn().RemoveFreezeLock(1);
    EXPECT_EQ(spawning.Next(), "Undefined");
    spawning.Spawn().AddFreezeLock(3);
    spawning.Update();
    EXPECT_EQ(spawning.Next(), "Undefined") << "a broken turn leaves no lock behind";
}
