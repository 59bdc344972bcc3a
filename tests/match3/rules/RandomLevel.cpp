/*
 * Builds a whole random level from a seed and picks random player inputs for it. Builder works in
 * passes over one grid: colours, cells, layers, large pieces, small tiles, a fill of simple tiles,
 * then spawners, goals and extras. The passes share a set of taken cells, so later pieces keep off
 * earlier ones, and one generator, so a seed gives the same level each time. AnyInput is separate:
 * it draws from the caller's generator and leaves the level as it is.
 */
#include "match3/rules/RandomLevel.h"

#include "match3/rules/TileFactory.h"
#include "match3/rules/kinds/TileHit.h"
#include "match3/rules/search/SearchMatchesSystem.h"

#include <functional>

namespace Zelk {

namespace {

using A = TileAsset;
using P = TileParamEnum;

// Serves both as boosters brought into the level and as items used during play; AnyInput relies on
// the two line breaker entries being the ones that need a direction.
constexpr BoosterItem Creators[] = {BoosterItem::CreateLineBreaker, BoosterItem::CreateLineBreakerButler,
                                    BoosterItem::CreateBomb,        BoosterItem::CreateBombButler,
                                    BoosterItem::CreateColorBomb,   BoosterItem::CreateColorBombButler,
                                    BoosterItem::CreatePropeller,   BoosterItem::CreatePropellerButler};

class Builder {
public:
    // Fills the level in place through references. Every choice comes from _random in a fixed
    // order, so one more draw anywhere changes all that follows for the same seed.
    Builder(RandomLevel& level, uint32_t seed) : _level(level), _grid(level.state.grid), _random(seed) {}

    // The order matters. Colours come first because Color reads UsedKinds, and big pieces go
    // before small ones while free rectangles are still to be found. Goals come after the tiles
    // because their amounts are counted on the board.
    void Build(bool isPlain) {
        AddKinds();
        AddCells(isPlain);
        if (!isPlain) {
            AddLayers();
            AddRiver();
            AddTeleport();
            AddTnt();
            // Zero to six attempts; AddBigTile gives up quietly when it finds no room, so fewer
            // may stand on the board.
            for (int i = Next(0, 7); i > 0; --i) AddBigTile();
            if (Chance(25)) AddSpecials();
            for (int i = Next(0, _grid.CellCount() / 3 + 1); i > 0; --i) AddSmallTile();
        }
        // Nineteen of twenty free cells get a simple tile and the rest stay empty. Cells under a
        // large piece hold no tile of their own, so the check of _taken is what keeps them clear.
        for (Cell& cell : _grid.Cells())
            if (!cell.HasTile() && !_taken.Contains(cell.Coords()) && Next(0, 20) > 0) Put(cell, A::Simple, Color());
        // Needs all large pieces in place, the TNT with its cell sizes included.
        _grid.RefreshMultiSizeMarks();
        AddSpawners(isPlain);
        AddGoals(isPlain);
        if (!isPlain) AddWorld();
    }

private:
    // The upper bound is left out, which is why a count can be passed directly to get an index:
    // Next(0, 7) gives 0 to 6.
    int Next(int from, int to) { return _random.Next(from, to); }
    // Next gives 0 to 99, so Chance(25) holds for the 25 values 0 to 24.
    bool Chance(int percent) { return Next(0, 100) < percent; }
    TileKinds Color() { return _level.params.UsedKinds[Next(0, _level.params.UsedKinds.Count())]; }

    // Three to six different colours. A kind drawn twice doesn't raise the count, so the loop
    // draws again; it ends only because there are enough kinds to reach the count.
    void AddKinds() {
        const int count = Next(3, 7);
        while (_level.params.UsedKinds.Count() < count)
            _level.params.UsedKinds.AddOnce(static_cast<TileKinds>(Next(1, static_cast<int>(TileKinds::COUNT))));
    }

    void AddCells(bool isPlain) {
        // Each side is 4 to 11 cells long. Assigning through the reference replaces the level's
        // own grid.
        _grid = Grid(Next(4, 12), Next(4, 12));
        for (int y = 0; y < _grid.Height; ++y)
            for (int x = 0; x < _grid.Width; ++x)
                if (isPlain || !Chance(6)) _grid.CreateCell({x, y});
        for (int x = 0; x < _grid.Width; ++x) {
            // Skips the rest of the column, so it gets neither a spawner nor a despawner.
            if (!isPlain && Chance(15)) continue;
            // Walks down from the top row past holes to the highest cell of the column. It stops
            // at row 0 even when that is a hole too, hence the null check after it.
            int y = _grid.Height - 1;
            while (y > 0 && !_grid.Contains({x, y})) --y;
            if (Cell* top = _grid.GetCell({x, y})) {
                top->Add(CellState::Spawner);
                // 0 to 2, the uids that AddSpawners defines; a plain level defines just 0.
                top->SpawnerUid = isPlain ? 0 : Next(0, 3);
            }
            // Row 0 alone can hold despawners: with a hole there the column gets none, even if it
            // has cells higher up.
            if (Cell* bottom = _grid.GetCell({x, 0}); bottom && Chance(30)) bottom->Add(CellState::Despawner);
        }
    }

    // Needs a grid with at least one cell. The reference points into the grid, so changes made
    // through it land on the board.
    Cell& AnyCell() { return _grid.CellAt(Next(0, _grid.CellCount())); }

    void AddLayers() {
        // Drawn once for the level, so petals and ordinary backgrounds don't appear together.
        const bool isPetal = Chance(20);
        for (Cell& cell : _grid.Cells()) {
            if (Chance(20)) {
                cell.BackgroundCount = static_cast<int8_t>(isPetal ? 1 : Next(1, 3));
                // The state has to agree with the count just drawn: petals have 1, a count of 2
                // makes BackDouble and a count of 1 BackOne.
                cell.Add(isPetal                    ? CellState::Petal
                         : cell.BackgroundCount > 1 ? CellState::BackDouble
                                                    : CellState::BackOne);
            }
            if (Chance(3)) {
                cell.IvyCount = static_cast<int8_t>(Next(1, 3));
                cell.Add(CellState::Ivy);
            }
            if (Chance(3)) cell.Add(CellState::AssistMarker);
            if (Chance(1)) cell.Add(CellState::NotShuffable);
        }
        using enum CardinalDirections;
        // Up to five walls, which may fall on the same edge twice. The destructible ones below get
        // a strength of 1 to 3.
        for (int i = Next(0, 6); i > 0; --i) _grid.AddWallBetween(AnyCell().Coords(), Chance(50) ? N : E);
        if (Chance(20)) _grid.AddInvisibleWallBetween(AnyCell().Coords(), Chance(50) ? S : W);
        for (int i = Next(0, 3); i > 0; --i)
            _grid.SetDestructibleWallBetween(AnyCell().Coords(), Chance(50) ? N : W, Next(1, 4));
    }

    // A gondola on its way to the flag.
    void AddRiver() {
        // The river starts at the left edge and is 4 cells long up to the full width. Its row is
        // drawn from 0 to Height - 2, so it doesn't run through the top row.
        if (!Chance(25) || _grid.Width < 5) return;
        const int y = Next(0, _grid.Height - 1);
        const int length = Next(4, _grid.Width + 1);
        // The whole stretch is checked before anything is changed, so a hole leaves the board
        // untouched.
        for (int x = 0; x < length; ++x)
            if (!_grid.Contains({x, y})) return;
        for (int x = 0; x < length; ++x) {
            Cell& cell = *_grid.GetCell({x, y});
            // Runs after AddLayers, so what that put here has to go first: destructible walls are
            // set to 0, and the background and ivy counts are cleared along with the states.
            for (const CardinalDirections side : CardinalDirectionsHelper::AllStraight)
                _grid.SetDestructibleWallBetween(cell.Coords(), side, 0);
            cell.ClearState(false);
            cell.BackgroundCount = cell.IvyCount = 0;
            cell.Add(CellState::Water);
            if (x + 1 == length) cell.Add(CellState::FlagEnd);
            _taken.Add(cell.Coords());
        }
        // The river's cells are already taken, so the gondola goes in without TakeFree. It is 2
        // long from x = 0, while the flag is at x = 3 or further.
        Put(*_grid.GetCell({0, y}), A::Gondola, TileKinds::None,
            {{P::SizeX, 2}, {P::SizeY, 1}, {P::GondolaOrientation, 0}});
    }

    void AddTeleport() {
        if (!Chance(20)) return;
        const Coords start = AnyCell().Coords(), end = AnyCell().Coords();
        // Gives up rather than draws again. The two ends aren't added to _taken, so later tiles
        // may still lie on them.
        if (start == end || _taken.Contains(start) || _taken.Contains(end)) return;
        _grid.CreateTeleportFromTo(start, end);
    }

    // Takes a free rectangle; its main cell is the corner from which it reaches that far.
    Cell* TakeFree(int reachX, int reachY) {
        // A reach is signed and leaves out the main cell: (1, -1) means the main cell, the one to
        // its right and the two below, 4 in all. A hole, a taken cell or the board's edge makes
        // the count fall short, and another corner is tried. After 20 failures the result is null
        // and nothing is taken.
        for (int tries = 0; tries < 20; ++tries) {
            Cell& main = AnyCell();
            CellSet cells;
            for (int x = std::min(reachX, 0); x <= std::max(reachX, 0); ++x)
                for (int y = std::min(reachY, 0); y <= std::max(reachY, 0); ++y)
                    if (const Coords c = main.Coords() + Coords(x, y); _grid.Contains(c) && !_taken.Contains(c))
                        cells.Add(c);
            if (cells.Count() != (std::abs(reachX) + 1) * (std::abs(reachY) + 1)) continue;
            _taken = _taken | cells;
            return &main;
        }
        return nullptr;
    }

    void AddTnt() {
        if (!Chance(15)) return;
        // Two by two cells, with the main cell at the bottom left.
        Cell* cell = TakeFree(1, 1);
        if (!cell) return;
        cell->Add(CellState::Tnt);
        cell->SizeX = cell->SizeY = 2;
        cell->TntCount = static_cast<int16_t>(Next(1, 12));
        const auto targets = base::ValuesOf<TntTargetType>();
        cell->TntTarget = Chance(50) ? TntTargetType::Simple : targets[Next(0, static_cast<int>(targets.size()))];
        // A TNT may be left without a colour here; defining the tiles gives it one later.
        cell->TntKind = Chance(70) ? Color() : TileKinds::None;
        // Just the main cell can get a tile. The other three are taken, so the final fill leaves
        // them empty.
        if (Chance(30)) Put(*cell, A::Simple, Color());
    }

    // Replaces whatever tile the cell has, so callers first make sure that the cell is free or
    // their own. Ids come from the grid's running count, which keeps them unique on the board.
    void Put(Cell& cell, TileAsset asset, TileKinds kind, const Tile::Params& params = {},
             TileState mods = TileState::None) {
        _taken.Add(cell.Coords());
        cell.Tile =
            TileFactory::CreateUnspecifiedTile(_grid.TilesSpawnedCount++, {Creator::Loaded}, asset, mods, kind, params);
    }

    // Packs one random colour per slot into a single int, which is how a tile param can hold
    // several colours.
    int Slots(int count) {
        int state = 0;
        for (int slot = 0; slot < count; ++slot) state = ColorSlots::Set(state, slot, ColorSlots::Encode(Color()));
        return state;
    }

    // Picks a kind, its size and its params, then looks for room; without room the tile is
    // dropped. A kind that sets no size is 2 by 2.
    void AddBigTile() {
        static constexpr A assets[] = {A::Squid,       A::Bowling,     A::Bush,  A::Soda,      A::Safe,
                                       A::IceBar,      A::MetalBar,    A::Shelf, A::JellyFish, A::DynamiteBox,
                                       A::FireWorks,   A::TukTuk,      A::Toad,  A::MagicHat,  A::SlotMachine,
                                       A::GiantPinata, A::GoldenScarab};
        const A asset = assets[Next(0, std::size(assets))];
        int sizeX = 2, sizeY = 2;
        Tile::Params params;
        switch (asset) {
        case A::Squid:
            // A single cell that stands for 2 to 4 squids, with one hit point for each. It adds
            // its size params itself, because the common code below adds them just for larger
            // tiles.
            if (Chance(30)) {
                sizeX = sizeY = 1;
                const int squids = Next(2, 5);
                params = {{P::SizeX, 1},
                          {P::SizeY, 1},
                          {P::AdjacentHp, squids},
                          {P::SquidsCount, 1},
                          {P::SquidsState, Slots(squids + 1)}};
                break;
            }
            sizeX = Next(1, 4);
            // One squid and one colour for each cell: a width of 3 and the height of 2 give 6 of
            // both.
            params.Add({P::SquidsCount, sizeX * sizeY});
            params.Add({P::SquidsState, Slots(sizeX * sizeY)});
            break;
        // Each of the four bottles has a colour and a hit point; the dynamite box does the same
        // with eight sticks.
        case A::Soda:
            params.Add({P::SodaBottlesCount, 4});
            params.Add({P::SodaColors, Slots(4)});
            params.Add({P::AdjacentHp, 4});
            break;
        case A::DynamiteBox:
            params.Add({P::DynamiteSticksCount, 8});
            params.Add({P::DynamiteBoxColors, Slots(8)});
            params.Add({P::AdjacentHp, 8});
            break;
        case A::IceBar:
        case A::MetalBar: {
            // -90, 0, 90 or 180 degrees. The remainder by 180 is nonzero for the upright angles,
            // so 90 with length 3 gives 1 by 3 and 180 gives 3 by 1.
            const int angle = 90 * Next(-1, 3);
            const int length = Next(2, 5);
            (angle % 180 ? sizeX : sizeY) = 1;
            (angle % 180 ? sizeY : sizeX) = length;
            params.Add({asset == A::IceBar ? P::IceBarOrientation : P::MetalBarOrientation, angle});
            params.Add({P::AdjacentHp, length - 1});
            break;
        }
        case A::Shelf:
            params.Add({P::AdjacentHp, 2 * sizeX * sizeY});
            break;
        case A::JellyFish:
            params.Add({P::JellyFishColor, static_cast<int>(Color())});
            params.Add({P::AdjacentHp, Next(1, 6)});
            break;
        case A::TukTuk: {
            // 0, 90, 180 or 270 degrees. One side shrinks to 1 and the other keeps its 2.
            const int angle = 90 * Next(0, 4);
            (angle % 180 ? sizeX : sizeY) = 1;
            params.Add({P::TukTukColor, static_cast<int>(Color())});
            params.Add({P::TukTukCount, Next(1, 9)});
            params.Add({P::TukTukOrientation, angle});
            break;
        }
        case A::GoldenScarab:
            sizeX = sizeY = 1;
            params.Add({P::GoldenScarabCount, 1});
            params.Add({P::AdjacentHp, Next(1, 4)});
            break;
        case A::FireWorks:
            sizeX = sizeY = 1;
            params.Add({P::AdjacentHp, Next(1, 4)});
            break;
        case A::SlotMachine:
            params.Add({P::SlotMachineOutcome, static_cast<int>(SlotMachineRewardType::None)});
            params.Add({P::AdjacentHp, 4});
            break;
        default:
            params.Add({P::AdjacentHp, Next(1, 4)});
        }
        if (sizeX > 1 || sizeY > 1) {
            params.Add({P::SizeX, sizeX});
            params.Add({P::SizeY, sizeY});
        }
        // A throwaway tile that is asked how far it stretches from its main cell, as that follows
        // from its kind and params. Its id of 0 doesn't matter: it isn't put on the board and
        // doesn't use up a number.
        const Coords reach = TileFactory::CreateTileByAsset(0, asset, {}, TileKinds::None, params).Reach();
        Cell* cell = TakeFree(reach.X, reach.Y);
        if (!cell) return;
        Put(*cell, asset, TileKinds::None, params);
        if (asset != A::Shelf) return;
        // Each cell of a shelf holds a mug count of its own. The walk goes right and down from the
        // main cell and uses GetCell unchecked, so it has to cover the same rectangle that
        // TakeFree reserved.
        for (int x = 0; x < sizeX; ++x)
            for (int y = 0; y < sizeY; ++y) _grid.GetCell(cell->Coords() + Coords(x, -y))->ShelfMugCount = 1;
    }

    // So many that they meet.
    void AddSpecials() {
        static constexpr A assets[] = {A::RowBreaker, A::ColumnBreaker, A::Bomb, A::ColorBomb, A::Propeller};
        // On 40 cells this makes 2 to 21 attempts. Taken cells are skipped, not redrawn, so fewer
        // tiles may land.
        for (int i = Next(2, _grid.CellCount() / 2 + 2); i > 0; --i)
            if (Cell& cell = AnyCell(); !_taken.Contains(cell.Coords()))
                Put(cell, assets[Next(0, std::size(assets))], TileKinds::None);
    }

    void AddSmallTile() {
        // layers names the param that gets a strength of 1 to 3, or None for a kind without one;
        // isColored decides whether the tile gets one of the level's colours.
        struct Small {
            A asset;
            P layers;
            bool isColored;
        };
        static constexpr Small kinds[] = {{A::RowBreaker, P::None, false},
                                          {A::ColumnBreaker, P::None, false},
                                          {A::Bomb, P::None, false},
                                          {A::ColorBomb, P::None, false},
                                          {A::Propeller, P::None, false},
                                          {A::Litter, P::AdjacentHp, false},
                                          {A::Sticker, P::AdjacentHp, false},
                                          {A::Pinata, P::None, false},
                                          {A::Frame, P::AdjacentHp, false},
                                          {A::ColorCrate, P::AdjacentHp, true},
                                          {A::Watermelon, P::AdjacentHp, false},
                                          {A::MoneyBag, P::None, true},
                                          {A::Penguin, P::None, false},
                                          {A::Egg, P::EggLayerCount, false},
                                          {A::Bird, P::None, true},
                                          {A::Sheep, P::None, false},
                                          {A::Banana, P::None, false},
                                          {A::Monkey, P::RestoresCount, false},
                                          {A::Skunk, P::None, false},
                                          {A::Hen, P::AdjacentHp, false},
                                          {A::Chicken, P::None, true},
                                          {A::Hive, P::None, false},
                                          {A::Bee, P::None, true},
                                          {A::Mole, P::AdjacentHp, false},
                                          {A::FlowerPot, P::FlowerPotLayerCount, false},
                                          {A::BlinkingTile, P::None, false},
                                          {A::Tornado, P::None, false},
                                          {A::DropItem, P::None, false},
                                          {A::Sand, P::None, false}};
        // layers and mods are read with the same index, so their orders must match. Entry 0 stands
        // for no layer and isn't drawn below.
        static constexpr P layers[] = {P::None, P::IceLayerCount, P::ChainLayerCount, P::VaseLayerCount,
                                       P::TickingCount};
        static constexpr TileState mods[] = {TileState::None, TileState::IceCubeMod, TileState::ChainMod,
                                             TileState::VaseMod, TileState::TickingMod};
        Cell& cell = AnyCell();
        if (_taken.Contains(cell.Coords())) return;
        // A tenth of the tiles get a cover, 40 percent of the rest (36 in a hundred) a layer, and
        // the remaining 54 come from the table of kinds.
        if (Chance(10)) {
            static constexpr TileState covers[] = {TileState::SandMod, TileState::GameEventLabel,
                                                   TileState::StealingHatLabel};
            return Put(cell, A::Simple, Color(), {}, covers[Next(0, std::size(covers))]);
        }
        if (Chance(40)) {
            const int layer = Next(1, 5);
            const A asset = Chance(15) ? A::Bomb : A::Simple;
            // Index 4 is the ticking count, which starts at 2 to 14; the other layers are 1 to 3
            // thick.
            Put(cell, asset, Color(), {{layers[layer], layer == 4 ? Next(2, 15) : Next(1, 4)}}, mods[layer]);
            return;
        }
        const Small& kind = kinds[Next(0, std::size(kinds))];
        Tile::Params params;
        if (kind.layers != P::None) params.Add({kind.layers, Next(1, 4)});
        if (kind.asset == A::Sticker && Chance(20)) params.Add({P::PerTurnAutoHealHpValue, 3});
        const TileState mod = kind.asset == A::Frame && Chance(60) ? TileState::AnimalMod : TileState::None;
        Put(cell, kind.asset, kind.isColored ? Color() : TileKinds::None, params, mod);
    }

    // The uids must cover those AddCells gave to the cells: 0 alone on a plain board, 0 to 2
    // otherwise.
    void AddSpawners(bool isPlain) {
        auto settings = std::make_shared<SimulationSettings>();
        const TileSpawnSettings plain{.Kind = TileKinds::Undefined, .ProbabilityWeight = 8};
        settings->Spawners.push_back({.Uid = 0, .Name = "plain", .TilesSettings = {plain}});
        if (!isPlain) {
            const TileSpawnSettings item{.Asset = A::DropItem, .MaxAllowedItemsOnGrid = 2};
            const TileSpawnSettings litter{
                .Asset = A::Litter, .Params = {{P::AdjacentHp, 1}}, .MaxAllowedItemsOnGrid = 5};
            // Whichever colour was drawn first for the level, so despite the name it need not be
            // Red.
            const TileSpawnSettings red{.Kind = _level.params.UsedKinds[0]};
            settings->Spawners.push_back({.Uid = 1, .Name = "items", .TilesSettings = {plain, item, litter, red}});
            settings->Spawners.push_back({.Uid = 2,
                                          .Name = "fixed",
                                          .TilesSettings = {plain},
                                          .FixedTilesToPreSpawn = {{TileSpeciality::DropItem, TileKinds::None, 1},
                                                                   {TileSpeciality::None, red.Kind, 2}}});
        }
        for (const DamageSource source : {DamageSource::Propeller, DamageSource::PropellerCombo, DamageSource::Skunk}) {
            TargetingWeights& weights = settings->MechanicTargeting[source];
            for (auto& weight : weights.WeightTable)
                if (Chance(80)) weight = static_cast<float>(Next(0, 20));
            for (auto& weight : weights.GoalWeightTable) weight = 20;
            weights.WeightUnderDropItem = 30;
            weights.DropItemWeightDiminishStep = 4;
        }
        settings->SlotMachineRewards[SlotMachineRewardType::Propeller] = {2, 1};
        settings->SlotMachineRewards[SlotMachineRewardType::Bomb] = {1, 1};
        settings->SlotMachineRewards[SlotMachineRewardType::LineBreaker] = {2, 1};
        settings->SlotMachineRewards[SlotMachineRewardType::ColorBomb] = {1, 0.5f};
        settings->LightningsOrderType = static_cast<LightningsTargetingOrderType>(Next(0, 3));
        // Gives 0.5, 1, 1.5 or 2.
        if (Chance(15)) settings->SuperDiscoBall = 0.5f * static_cast<float>(Next(1, 5));
        for (const auto priority : base::ValuesOf<AutoBoosterSettlePriorityType>())
            settings->AutoBoosterPriorities[priority] = Next(1, 5);
        _level.params.Settings = settings;
    }

    void AddGoals(bool isPlain) {
        GoalState goals;
        goals.AddNewGoal(GoalType::Score, Next(1, 10) * 500);
        if (!isPlain)
            for (const GoalType goal : GoalTypeExtensions::GetAllSingularGoals())
                if (const int count = GoalState::CountGoalItems(_grid, goal); count > 0 && Chance(40))
                    goals.AddNewGoal(goal, count);
        _level.state.goals.RefreshForLevel(goals);
        _level.state.remainingMoves = Next(1, 20);
        _level.params.TurnsLimit = 20;
    }

    // What the player brings along, and the events that run.
    void AddWorld() {
        SimulationInputParams& params = _level.params;
        params.CanUseSuperBoost = Chance(40);
        params.IsCollectRaceRunning = Chance(30);
        if (Chance(20)) params.KindsCollectedByEvents.Add(Color());
        // Mostly none, otherwise one to three. Four in five have no cell of their own, which
        // OutOfGrid stands for.
        for (int i = Chance(20) ? Next(1, 4) : 0; i > 0; --i)
            params.PendingBoosters.Add({.Item = Creators[Next(0, std::size(Creators))],
                                        .Position = Chance(20) ? AnyCell().Coords() : Coords::OutOfGrid});
    }

    RandomLevel& _level;
    Grid& _grid;
    RandomSystem _random;
    // Cells that belong to a piece already, including those it covers without holding its tile.
    // Whatever puts down a tile has to check this first and add its cells.
    CellSet _taken;
};

}  // namespace

// The level's own generator is reset after building, so play starts from the seed itself and not
// from wherever the builder's draws ended.
RandomLevel::RandomLevel(uint32_t seed, bool isPlain) {
    Builder(*this, seed).Build(isPlain);
    state.random.Reset(seed);
}

// Of 20 equal chances, 12 go to a move that makes a match, 2 to a swap of neighbours, 1 to a tap,
// 2 to a creating booster and 3 to another item.
PlayerInput RandomLevel::AnyInput(RandomSystem& random) const {
    const auto anyCell = [&] { return state.grid.CellAt(random.Next(state.grid.CellCount())).Coords(); };
    const int sort = random.Next(20);
    if (sort < 12) {
        SearchMatchesSystem::Moves moves;
        SearchMatchesSystem::SearchForAllPossibleMoves(state.grid, moves);
        // With no move on the board this falls through, and as sort is below 12 it ends in the
        // random swap.
        if (!moves.empty())
            return SearchMatchesSystem::ToPlayerInput(moves[random.Next(static_cast<int>(moves.size()))]);
    }
    const Coords first = anyCell();
    // The neighbour to the right or above may be a hole or lie off the board, so invalid swaps are
    // tried as well.
    if (sort < 14) return PlayerInputSwap(first, first + (random.Next(2) ? Coords(1, 0) : Coords(0, 1)));
    if (sort < 15) return random.Next(2) ? PlayerInputSingleTap(first) : PlayerInputDoubleTap(first);
    if (sort < 17) {
        const BoosterItem item = Creators[random.Next(static_cast<int>(std::size(Creators)))];
        // Line breakers need a direction and so have an input of their own, whose last argument
        // tells the butler's variant from the plain one.
        if (!HasAny(item, BoosterItem::CreateLineBreaker | BoosterItem::CreateLineBreakerButler))
            return PlayerInputItemSingleCell(item, first);
        const auto direction = random.Next(2) ? SimplifiedDirections::Horizontal : SimplifiedDirections::Vertical;
        return PlayerInputItemCreateLineBreaker(first, direction, item != BoosterItem::CreateLineBreaker);
    }
    static constexpr BoosterItem items[] = {BoosterItem::Reshuffle, BoosterItem::Shovel,     BoosterItem::Balloon,
                                            BoosterItem::Vertical,  BoosterItem::Horizontal, BoosterItem::Wind,
                                            BoosterItem::Rain};
    const BoosterItem item = items[random.Next(static_cast<int>(std::size(items)))];
    // Rain takes a number drawn from the generator in place of a cell, and Wind takes two cells,
    // which may be the same.
    if (item == BoosterItem::Rain) return PlayerInputItemRain(random.Range(0, 1));
    if (item == BoosterItem::Wind) return PlayerInputItemWind(first, anyCell());
    return PlayerInputItemSingleCell(item, first);
}

}  // namespace Zelk
