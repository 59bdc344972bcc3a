/*
 * Works out from a grid and the spawners its cells name which tile layers and effect types a level
 * can need. GetUsedLayers gathers the layers as one set of flags. GetUsedFxTypes starts from that
 * set, adds the states of the cells, and translates both into effect types through the tables
 * below. Nothing is kept between calls, so the answer depends on the arguments, the tables and the
 * registered looks alone.
 */
#include "match3/view/Match3ResourceHelper.h"

#include "base/OrderedMap.h"
#include "match3/rules/TileFactory.h"
#include "match3/view/looks/TileLook.h"

namespace Zelk::Match3ResourceHelper {

using L = TileLayerState;
using enum FxType;

// The layer set starts from these, so they are in the result even for an empty grid.
static constexpr L UniversalLayers =
    L::Normal | L::HorizontalLb | L::VerticalLb | L::Bomb | L::ColorBomb | L::Propeller;

// Parents on the left, what they bring on the right. GetUsedLayers walks the rows once from top to
// bottom, so if a child ever becomes a parent too, the row that brings it must stand above the row
// that it opens.
static constexpr std::pair<L, L> Offspring[] = {{L::Egg, L::Bird},
                                                {L::Sheep | L::Monkey, L::Banana},
                                                {L::Hen, L::Chicken},
                                                {L::Hive, L::Bee},
                                                {L::GiantPinata, L::Pinata}};

// Added without a condition, after the effects of cells and layers.
static constexpr FxType UniversalEffects[] = {Swap,
                                              TileRemove,
                                              Match,
                                              BoostRevealExplosion,
                                              LineBreaker,
                                              DoubleLineBreaker,
                                              TripleLineBreaker,
                                              BombLinebreakerCombine,
                                              DoubleBomb,
                                              BombBombCombine,
                                              PropellerFlight,
                                              PropellerComboFlight,
                                              PropellerDestroy,
                                              SmallCrossExplosion,
                                              BoltRegularTileCombine,
                                              BoltBoosterCombine,
                                              BoltBoltCombine,
                                              BoltTileDestroy,
                                              BoosterSpawnFromBoltCombo,
                                              LightningHit,
                                              Whirlpool,
                                              DestroyByBombBombCombo,
                                              Shovel,
                                              VerticalBooster,
                                              HorizontalBooster,
                                              CircleWave,
                                              TileStar,
                                              Comet,
                                              CometStart,
                                              CometExplosion};

// One matching state is enough for a row, and a state may have several rows. A cell with
// BackDouble gives both BackgroundRemove and BackgroundDoubleRemove, one with just BackOne gives
// the first alone.
static constexpr std::pair<CellState, FxType> CellEffects[] = {
    {CellState::BackOne | CellState::BackDouble, BackgroundRemove},
    {CellState::BackDouble, BackgroundDoubleRemove},
    {CellState::Petal, PetalRemove},
    {CellState::Ivy, IvyDestroy},
    {CellState::Tnt, TntDestroy},
    {CellState::Tnt, DoFlyResource},
    {CellState::DestructibleWall, DestructibleWallSingleRemove},
    {CellState::DestructibleWall, DestructibleWallDoubleRemove},
    {CellState::DestructibleWall, DestructibleWallTripleRemove}};

// What layers do, beyond taking hits.
static constexpr std::pair<L, FxType> LayerEffects[] = {
    {L::Ticking, TickingBombExplodeLose},
    {L::Ticking, TickingBombExplosion},
    {L::Animal, AnimalRelease},
    {L::Shelf, ShelfMugDestroy},
    {L::TukTuk, DoFlyResource},
    {L::Bush | L::FlowerPot, Seed},
    {L::Bush | L::FlowerPot, GoalAdded},
    {L::DynamiteBox, DynamiteBlast},
    {L::Bush, GrassAnticipation},
    {L::Bush, BackgroundRemove},
    {L::FlowerPot, PetalAnticipation},
    {L::FlowerPot, PetalRemove},
    {L::TukTuk, TukTukEffect},
    {L::Skunk, SkunkAttack},
    {L::FireWorks, FireWorksFlight},
    {L::FireWorks, FireWorksDestroy},
    {L::Bird | L::Banana | L::Chicken | L::Bee | L::Pinata | L::SlotMachine, Anticipation}};

// GetUsedLayers asks the result for its layers and then drops it; it does not get onto the grid.
Tile SampleOf(const TileSpawnSettings& settings) {
    return TileFactory::CreateUnspecifiedTile(0, {}, settings.Asset, settings.Mods, settings.Kind, settings.Params);
}

// The offspring come last because a parent may be known from a spawner alone: a Hen that stands
// nowhere yet but can be spawned still adds Chicken.
TileLayerState GetUsedLayers(const Grid& grid, std::span<const SpawnerSettings> globalSpawners) {
    L used = UniversalLayers;
    // Uids that cells refer to. A uid of 0 or below means that the cell has no spawner.
    base::OrderedSet<int> spawners;
    for (const Cell& cell : grid.Cells()) {
        used |= ToLayerState(cell.Tile);
        if (cell.SpawnerUid > 0) spawners.insert(cell.SpawnerUid);
    }
    for (const SpawnerSettings& spawner : globalSpawners) {
        // The list is global, so spawners that no cell of this grid names are passed over;
        // otherwise their tiles would be counted for a level that cannot get them.
        if (!spawners.contains(spawner.Uid)) continue;
        for (const TileSpawnSettings& tile : spawner.TilesSettings) used |= ToLayerState(SampleOf(tile));
    }
    for (const auto& [parents, child] : Offspring)
        if (HasAny(used, parents)) used |= child;
    return used;
}

std::vector<FxType> GetUsedFxTypes(const Grid& grid, std::span<const SpawnerSettings> globalSpawners) {
    const L layers = GetUsedLayers(grid, globalSpawners);
    // All states in one value. Which cell had which is lost, but the table asks just whether a
    // state occurs.
    CellState cells = CellState::None;
    for (const Cell& cell : grid.Cells()) cells |= cell.State;

    // Those that are made first lie lowest.
    base::OrderedSet<FxType> types;
    for (const auto& [state, type] : CellEffects)
        if (HasAny(cells, state)) types.insert(type);
    for (const TileLayer& layer : AllTileLayers()) {
        if (!Has(layers, layer.State)) continue;
        // The look is found by the text of the layer's state, so the two names have to stay the
        // same when either is renamed.
        for (const FxType type : TileLook::Named(base::ToText(layer.State))->Effects()) types.insert(type);
    }
    for (const auto& [state, type] : LayerEffects)
        if (HasAny(layers, state)) types.insert(type);
    for (const FxType type : UniversalEffects) types.insert(type);
    // An effect that several sources name is in the set once, such as DoFlyResource on a level
    // with both Tnt and TukTuk.
    return {types.begin(), types.end()};
}

}  // namespace Zelk::Match3ResourceHelper
