/*
 * Strikes boards with hits and checks what is left of tiles, grass, ivy, walls, TNT and sand. One
 * test builds 2000 random boards from seeds and fires 60 random hits at each; the others use small
 * boards written as text, with the upper row first and y growing upwards. Hits are either queued
 * with Add and played together by Run, or played one at a time with Land. A test that changes the
 * grid by hand after building the turn copies it to turn.before again, because the record of the
 * turn knows nothing of such changes.
 */
#include "match3/rules/HitTurn.h"
#include "match3/rules/kinds/TileHit.h"

#include "match3/rules/TileFactory.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/turn/SandHandler.h"

using namespace Zelk;
using P = TileParamEnum;

// Boards with every kind of tile and layer, and all that can strike them.
namespace {

// Draws parameters that fit the asset. The default is AdjacentHp of 1 to 4; cases that add to
// params keep it, while those that return or assign a new list drop it. All draws come from the
// one random, so adding, removing or moving a draw changes the boards of all seeds that reach it.
Tile::Params RandomParams(TileAsset asset, RandomSystem& random) {
    const int layers = 1 + random.Next(4);
    Tile::Params params{{P::AdjacentHp, layers}};
    const auto addSize = [&](int x, int y) {
        params.Add({P::SizeX, x});
        params.Add({P::SizeY, y});
    };
    // Packs one number from 0 to 7 into three bits for each slot, the first slot lowest. Draws of
    // 3, 0 and 5 give 3 + 0 + 5 * 64 = 323.
    const auto randomSlots = [&](int slots) {
        int state = 0;
        for (int slot = 0; slot < slots; ++slot) state |= random.Next(8) << 3 * slot;
        return state;
    };
    switch (asset) {
    case TileAsset::Egg:
        return {{P::EggLayerCount, layers}};
    case TileAsset::FlowerPot:
        return {{P::FlowerPotLayerCount, layers}};
    case TileAsset::Monkey:
        return {{P::RestoresCount, layers}};
    case TileAsset::Squid:
        params = {{P::SquidsState, randomSlots(4)}};
        if (layers > 1) params.Add({P::AdjacentHp, layers});
        // A squid with layers gets a count of 1, and one without gets the number of its filled
        // slots. params[0] is read only when layers is 1, and then SquidsState is the sole entry.
        params.Add({P::SquidsCount, layers > 1 ? 1 : ColorSlots::CountFilled(params[0].Value)});
        addSize(2, 2);
        return params;
    case TileAsset::Soda:
        params.Add({P::SodaColors, randomSlots(4)});
        params.Add({P::SodaBottlesCount, 4});
        addSize(2, 2);
        break;
    case TileAsset::DynamiteBox:
        params.Add({P::DynamiteBoxColors, randomSlots(8)});
        params.Add({P::DynamiteSticksCount, 8});
        addSize(2, 2);
        break;
    case TileAsset::IceBar:
        params.Add({P::IceBarOrientation, random.Next(2) ? 0 : 180});
        // A bar is one cell longer than its AdjacentHp, so 4 layers make it 5 cells long. Ice bars
        // lie along x, metal bars stand along y.
        addSize(layers + 1, 1);
        break;
    case TileAsset::MetalBar:
        params.Add({P::MetalBarOrientation, random.Next(2) ? 90 : -90});
        addSize(1, layers + 1);
        break;
    case TileAsset::Bowling:
    case TileAsset::Bush:
    case TileAsset::Safe:
    case TileAsset::GiantPinata:
    case TileAsset::Shelf:
    case TileAsset::Toad:
    case TileAsset::MagicHat:
        addSize(2, 2);
        break;
    case TileAsset::JellyFish:
        params.Add({P::JellyFishColor, 1 + random.Next(4)});
        break;
    case TileAsset::GoldenScarab:
        params.Add({P::GoldenScarabCount, 1});
        break;
    case TileAsset::Gondola:
        return {{P::SizeX, 2}, {P::SizeY, 1}};
    case TileAsset::TukTuk:
        return {{P::TukTukColor, 1 + random.Next(4)},
                {P::TukTukCount, 1 + random.Next(3)},
                {P::TukTukOrientation, 90 * random.Next(4)}};
    case TileAsset::SlotMachine:
        params.Add({P::SlotMachineOutcome, static_cast<int>(SlotMachineRewardType::None)});
        addSize(2, 2);
        break;
    case TileAsset::Simple:
        // A plain tile has no AdjacentHp. Chain, ice and vase are drawn apart from each other, so
        // one tile can carry all three, each with the same number of layers.
        params = {};
        if (random.Next(4) == 0) params.Add({P::ChainLayerCount, layers});
        if (random.Next(4) == 0) params.Add({P::IceLayerCount, layers});
        if (random.Next(8) == 0) params.Add({P::VaseLayerCount, layers});
        break;
    default:
        break;
    }
    return params;
}

Tile RandomTile(int id, TileAsset asset, RandomSystem& random) {
    const Tile::Params params = RandomParams(asset, random);
    TileState mods = TileState::None;
    // The state flags are derived from the parameters, so a tile with, say, an ice count is also
    // marked as having ice. Animal and sand have no parameter here and are drawn on their own.
    for (const auto& [param, value] : params) mods |= TileMapper::ParamToModState(param);
    if (asset == TileAsset::Frame && random.Next(2)) mods |= TileState::AnimalMod;
    if (random.Next(20) == 0) mods |= TileState::SandMod;
    // Nine in ten tiles get one of the kinds 1 to 4, the rest get -2.
    const auto kind = static_cast<TileKinds>(random.Next(10) ? 1 + random.Next(4) : -2);
    return TileFactory::CreateUnspecifiedTile(id, {}, asset, mods, kind, params);
}

// Large tiles stand only where there is room for them.
void AddRandomTile(Grid& grid, Cell& cell, RandomSystem& random) {
    // A cell under another large tile is left alone, unless the reference in it goes with a cell
    // overlay.
    if (cell.HasMultiSizeCellReference() && !cell.HasMultiSizeCellReferenceWithCellOverlay()) return;
    // The occupied cells must be noted before the new tile is placed and the marks are refreshed;
    // afterwards its own cells would count as taken too.
    CellSet taken;
    for (const Cell& other : grid.Cells())
        if (other.HasTile() || other.HasMultiSizeCellReference()) taken.Add(other.Coords());
    const auto assets = base::ValuesOf<TileAsset>();
    const TileAsset asset = random.Next(2) ? TileAsset::Simple : assets[random.Next(static_cast<int>(assets.size()))];
    // The tile goes in first, because only then can the grid tell which cells it covers. If one of
    // them was taken, a plain tile with the same id replaces it.
    cell.Tile = RandomTile(grid.TilesSpawnedCount++, asset, random);
    grid.RefreshMultiSizeMarks();
    for (const Cell* covered : grid.ReferencedCells(cell))
        if (taken.Contains(covered->Coords())) cell.Tile = RandomTile(cell.Tile.Id, TileAsset::Simple, random);
}

void AddRandomLayers(Grid& grid, Cell& cell, RandomSystem& random) {
    const int layers = 1 + random.Next(2);
    // Six of the twelve outcomes add nothing, so at least half of the cells stay without a layer.
    switch (random.Next(12)) {
    case 0:
        cell.Add(layers == 1 ? CellState::BackOne : CellState::BackDouble);
        cell.BackgroundCount = static_cast<int8_t>(layers);
        break;
    case 1:
        cell.Add(CellState::Petal);
        cell.BackgroundCount = static_cast<int8_t>(layers);
        break;
    case 2:
        cell.Add(CellState::Ivy);
        cell.IvyCount = static_cast<int8_t>(layers);
        break;
    case 3:
        // Rows are created from y 0 upwards, so the southern neighbour exists by now unless it is
        // a hole or off the board.
        grid.SetDestructibleWallBetween(cell.Coords(), CardinalDirections::S, layers);
        break;
    case 4:
        cell.Add(CellState::Water);
        break;
    case 5:
        // TNT covers up to 2 by 2 cells. Starting only at even x and y keeps two of them from
        // overlapping: one at x 0 reaches x 1, and the next starts at x 2.
        if (cell.Coords().X % 2 || cell.Coords().Y % 2) break;
        cell.Add(CellState::Tnt);
        cell.TntCount = static_cast<int16_t>(layers);
        cell.TntTarget = static_cast<TntTargetType>(random.Next(4) ? 0 : random.Next(30));
        cell.SizeX = cell.SizeY = static_cast<int8_t>(layers);
        break;
    default:
        break;
    }
    cell.ShelfMugCount = 1;
}

Grid RandomBoard(RandomSystem& random) {
    Grid grid(9, 9);
    for (int y = 0; y < 9; ++y)
        for (int x = 0; x < 9; ++x) {
            if (random.Next(15) == 0) continue;
            Cell& cell = grid.CreateCell({x, y});
            AddRandomLayers(grid, cell, random);
        }
    // Tiles come after all cells and layers exist, since a large one needs its neighbours. The
    // random order lets large tiles turn up anywhere instead of favouring one corner, and one cell
    // in ten stays empty.
    for (Cell* cell : grid.GetCellsInRandomOrder(random))
        if (random.Next(10)) AddRandomTile(grid, *cell, random);
    return grid.Clone();
}

}  // namespace

// Whatever strikes whatever: the record gives the new board, and it comes to an end.
TEST(Hits, RecordGivesTheNewBoard) {
    const DamageSource sources[] = {
        DamageSource::AutoMatch,           DamageSource::Adjacent,          DamageSource::Bomb,
        DamageSource::LineBreakerArrowHor, DamageSource::RemoveColorTiles,  DamageSource::TukTuk,
        DamageSource::UsableBoost,         DamageSource::Propeller,         DamageSource::Skunk,
        DamageSource::Whirlpool,           DamageSource::FireWorks,         DamageSource::MultiBomb,
        DamageSource::PropellerCombo,      DamageSource::AdjacentFromBoost, DamageSource::DTap,
        DamageSource::SuperBoost};
    for (uint32_t seed = 1; seed <= 2000; ++seed) {
        RandomSystem random(seed);
        HitTurn turn(RandomBoard(random), seed);
        // Three in four hits share one of twenty source ids, so the same source often strikes a
        // tile more than once; the others carry -1.
        for (int i = 0; i < 60; ++i)
            turn.Add({random.Next(9), random.Next(9)}, sources[random.Next(static_cast<int>(std::size(sources)))],
                     static_cast<TileKinds>(random.Next(5)), random.Next(4) ? 1000 + random.Next(20) : -1);
        turn.Run();
        // Failures found while the turn runs do not stop the loop by themselves. This ends it at
        // the first bad seed and prints the board it began with.
        ASSERT_FALSE(HasFailure()) << "seed " << seed << "\n" << WriteBoard(turn.before);
    }
}

// What one hit leaves of the layers of its cell.
TEST(Hits, CellsLoseTheirLayers) {
    const struct {
        const char* cell;
        DamageSource source;
        int background, ivy;
        bool hasTile;
    } cases[] = {
        {".'", DamageSource::Bomb, 0, 0, false},
        {".\"", DamageSource::Bomb, 1, 0, false},
        {".'", DamageSource::Adjacent, 1, 0, false},
        {"r\"", DamageSource::AutoMatch, 1, 0, false},
        {"r\"", DamageSource::Adjacent, 2, 0, true},
        {"r(IceLayerCount=1)'", DamageSource::Bomb, 1, 0, true},
        {"r/Ivy2", DamageSource::Bomb, 0, 0, true},  // however thick
        {"r/Ivy", DamageSource::Adjacent, 0, 0, true},
        {"DropItem'", DamageSource::Bomb, 0, 0, true},
        {"DropItem'", DamageSource::AutoMatch, 1, 0, true},
        {"@'", DamageSource::Bomb, 0, 0, true},
        {"./Petal", DamageSource::DTap, 1, 0, false},
    };
    for (const auto& [cell, source, background, ivy, hasTile] : cases) {
        HitTurn turn(cell);
        // The hit carries the kind of the tile in the cell, so the AutoMatch rows are struck in
        // their own colour.
        turn.Land({0, 0}, source, turn.At(0, 0).Tile.Kind);
        const std::string hit = std::string(cell) + " " + base::ToText(source);
        EXPECT_EQ(turn.At(0, 0).BackgroundCount, background) << hit;
        EXPECT_EQ(turn.At(0, 0).IvyCount, ivy) << hit;
        EXPECT_EQ(turn.At(0, 0).HasTile(), hasTile) << hit;
    }

    // The same match that would take the grass during play leaves it while the board is still
    // settling.
    HitTurn settling("r'");
    settling.turn.isInitialLoop = true;
    settling.Land({0, 0}, DamageSource::AutoMatch, TileKinds::Red);
    EXPECT_EQ(settling.At(0, 0).BackgroundCount, 1);
}

TEST(Hits, AWallFallsFromEitherSideAndTakesOneHitOfASource) {
    HitTurn turn("r\ng\nb");
    turn.turn.grid.SetDestructibleWallBetween({0, 1}, CardinalDirections::N, 3);
    turn.turn.grid.SetDestructibleWallBetween({0, 1}, CardinalDirections::S, 1);
    turn.before = turn.turn.grid;
    GoalState goals;
    goals.AddNewGoal(GoalType::DestructibleWall, 2);
    turn.level.goals.RefreshForLevel(goals);
    // The upper wall is read from the cells on both sides, which must agree. The goal counts whole
    // walls, not layers: 3 to 2 leaves it at 2.
    const auto expectLeft = [&](int above, int below, int goal) {
        EXPECT_EQ(turn.At(0, 2).DestructibleWalls.GetCount(CardinalDirections::S), above);
        EXPECT_EQ(turn.At(0, 1).DestructibleWalls.GetCount(CardinalDirections::N), above);
        EXPECT_EQ(turn.At(0, 0).DestructibleWalls.GetCount(CardinalDirections::N), below);
        EXPECT_EQ(turn.level.goals.GetLeftGoalCount(GoalType::DestructibleWall), goal);
    };
    turn.Land({0, 2}, DamageSource::AutoMatch, TileKinds::Red);
    expectLeft(2, 1, 2);
    // The bombs reach each wall from both of its sides, but share the source 5000, so each wall
    // loses one layer: the upper goes from 2 to 1, the lower from 1 to 0.
    for (int y = 0; y < 3; ++y) turn.Add({0, y}, DamageSource::Bomb, {}, 5000);
    turn.Run();
    expectLeft(1, 0, 1);
    EXPECT_FALSE(turn.At(0, 0).Is(CellState::DestructibleWall));
    turn.Land({0, 1}, DamageSource::Bomb);
    expectLeft(0, 0, 0);
}

TEST(Hits, OneSourceHitsATileOnce) {
    HitTurn turn(". .\nSafe(AdjacentHp=4,SizeX=2,SizeY=2) .");
    for (const Coords coords : {Coords(0, 0), Coords(1, 0), Coords(1, 1)})
        turn.Add(coords, DamageSource::Bomb, {}, 5000);
    // The three hits of source 5000 on different cells of the safe count as one. Source 5001 adds
    // a second, which makes 4 - 2 = 2.
    turn.Add({0, 1}, DamageSource::Bomb, {}, 5001);
    turn.Run();
    EXPECT_EQ(turn.Param(0, 0, P::AdjacentHp), 2);
}

TEST(Hits, CountersTakeDyingTiles) {
    // The TNT nearest to its end counts, among equals the one higher up.
    HitTurn turn(". ./Tnt2 .\n. . ./Tnt2\nr ./Tnt3 r");
    // The counts are 2, 2 and 3. The tie goes to {1, 2} over {2, 1}, and the next tile takes {1,
    // 2} again, since 1 is now the lowest.
    turn.Land({0, 0}, DamageSource::Bomb);
    EXPECT_EQ(turn.At(1, 2).TntCount, 1);
    turn.Land({2, 0}, DamageSource::Bomb);
    EXPECT_FALSE(turn.At(1, 2).Is(CellState::Tnt));
    EXPECT_EQ(turn.At(2, 1).TntCount, 2);

    // One for grass and one for ivy: each takes only its own layer.
    HitTurn layers("r'/Ivy ./Tnt3 ./Tnt3");
    layers.turn.grid.GetCell({1, 0})->TntTarget = TntTargetType::Grass;
    layers.turn.grid.GetCell({2, 0})->TntTarget = TntTargetType::Ivy;
    layers.before = layers.turn.grid;
    layers.Land({0, 0}, DamageSource::Bomb);
    EXPECT_EQ(layers.At(2, 0).TntCount, 2);
    EXPECT_EQ(layers.At(1, 0).TntCount, 3);
    layers.Land({0, 0}, DamageSource::Bomb);
    EXPECT_EQ(layers.At(1, 0).TntCount, 2);

    // A tuk-tuk takes all that is in its way, grass and itself included, though it may have stood in sand.
    HitTurn drive("b . .\n. TukTuk(TukTukColor=3,TukTukCount=1)&Sand Safe(AdjacentHp=2)\" b(ChainLayerCount=2)\" r'");
    // Nothing strikes the tuk-tuk itself. The bomb kills the b at {0, 1}, and with TukTukCount=1
    // that one tile is enough to set it off.
    drive.Land({0, 1}, DamageSource::Bomb);
    for (int x = 1; x < 5; ++x) {
        EXPECT_FALSE(drive.At(x, 0).HasTile()) << x;
        EXPECT_EQ(drive.At(x, 0).BackgroundCount, 0) << x;
    }
}

TEST(Hits, AnimalsRunToTheNextFrame) {
    const auto countAnimals = [](HitTurn& turn) {
        return turn.turn.grid.CountAllTiles([](const Tile& tile) { return tile.IsAnyOf(TileState::AnimalMod); });
    };
    const char* frames = "Frame(AdjacentHp=1) Frame(AdjacentHp=1) Frame(AdjacentHp=1)";
    HitTurn turn(frames);
    turn.turn.grid.GetCell({0, 0})->Tile.Add(TileState::AnimalMod);
    turn.before = turn.turn.grid;
    GoalState goals;
    goals.AddNewGoal(GoalType::Animal, 1);
    turn.level.goals.RefreshForLevel(goals);
    turn.Land({0, 0}, DamageSource::Bomb);
    EXPECT_TRUE(turn.At(1, 0).Tile.IsAnyOf(TileState::AnimalMod));
    turn.Land({1, 0}, DamageSource::Bomb);
    // The animal has moved on again and is still a single one, neither lost nor doubled.
    EXPECT_EQ(countAnimals(turn), 1);
    // Free at last: that was the last one wanted, and no frame stays.
    turn.Land({2, 0}, DamageSource::Bomb);
    EXPECT_EQ(turn.turn.grid.CountAllTiles([](const Tile&) { return true; }), 0);
}

TEST(Hits, SandGrowsWhenNoneWasDestroyed) {
    HitTurn turn("Chicken Sand r\n. Sand -");
    turn.Land({1, 0}, DamageSource::Bomb);
    EXPECT_FALSE(SandHandler::GrowSand(turn.turn));
    // The first call refused because the record told of destroyed sand. Once it is cleared, sand
    // can take the emptied {1, 0}, the r at {2, 1} and the empty {0, 0}; the chicken is not taken,
    // so the fourth call finds nothing.
    turn.record.Clear({});
    turn.before = turn.turn.grid;
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(SandHandler::GrowSand(turn.turn)) << i;
    EXPECT_FALSE(SandHandler::GrowSand(turn.turn));
    EXPECT_TRUE(turn.At(2, 1).Tile.IsAnyOf(TileState::SandMod));
    EXPECT_TRUE(turn.At(0, 0).Tile.IsAnyOf(TileState::SandMod));
    EXPECT_FALSE(turn.At(0, 1).Tile.IsAnyOf(TileState::SandMod));
    turn.Run();
}
