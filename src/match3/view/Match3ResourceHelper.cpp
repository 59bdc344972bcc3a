#include "match3/view/Match3ResourceHelper.h"

#include "base/OrderedMap.h"
#include "match3/rules/TileFactory.h"

namespace Zelk::Match3ResourceHelper {

using L = TileLayerState;
using enum FxType;

static constexpr L UniversalLayers = L::Normal | L::HorizontalLb | L::VerticalLb | L::Bomb | L::ColorBomb |
                                     L::DropItem | L::Blinking | L::Undefined | L::Propeller;

static constexpr std::pair<L, L> Offspring[] = {{L::Egg, L::Bird},
                                                {L::Sheep | L::Monkey, L::Banana},
                                                {L::Hen, L::Chicken},
                                                {L::Hive, L::Bee},
                                                {L::GiantPinata, L::Pinata}};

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

static constexpr std::pair<CellState, FxType> CellEffects[] = {
    {CellState::BackOne | CellState::BackDouble, BackgroundRemove},
    {CellState::BackDouble, BackgroundDoubleRemove},
    {CellState::Petal, PetalRemove},
    {CellState::Ivy, IvyDestroy},
    {CellState::Tnt, TntDestroy},
    {CellState::DestructibleWall, DestructibleWallSingleRemove},
    {CellState::DestructibleWall, DestructibleWallDoubleRemove},
    {CellState::DestructibleWall, DestructibleWallTripleRemove}};

// What layers do, beyond taking hits.
static constexpr std::pair<L, FxType> LayerEffects[] = {
    {L::Ticking, TickingBombExplodeLose},
    {L::Bush, GrassAnticipation},
    {L::Bush, BackgroundRemove},
    {L::FlowerPot, PetalAnticipation},
    {L::FlowerPot, PetalRemove},
    {L::TukTuk, TukTukEffect},
    {L::Skunk, SkunkAttack},
    {L::FireWorks, FireWorksFlight},
    {L::FireWorks, FireWorksDestroy},
    {L::Bird | L::Banana | L::Chicken | L::Bee | L::Pinata | L::SlotMachine, Anticipation}};

TileLayerState GetUsedLayers(const Grid& grid, std::span<const SpawnerSettings> globalSpawners) {
    L used = UniversalLayers;
    base::OrderedSet<int> spawners;
    for (const Cell& cell : grid.Cells()) {
        used |= ToLayerState(cell.Tile);
        if (cell.SpawnerUid > 0) spawners.insert(cell.SpawnerUid);
    }
    for (const SpawnerSettings& spawner : globalSpawners) {
        if (!spawners.contains(spawner.Uid)) continue;
        for (const TileSpawnSettings& tile : spawner.TilesSettings)
            used |=
                ToLayerState(TileFactory::CreateUnspecifiedTile(0, {}, tile.Asset, tile.Mods, tile.Kind, tile.Params));
    }
    for (const auto& [parents, child] : Offspring)
        if (HasAny(used, parents)) used |= child;
    return used;
}

std::vector<FxType> GetUsedFxTypes(const Grid& grid, std::span<const SpawnerSettings> globalSpawners) {
    const L layers = GetUsedLayers(grid, globalSpawners);
    CellState cells = CellState::None;
    for (const Cell& cell : grid.Cells()) cells |= cell.State;

    // Those that are made first lie lowest.
    base::OrderedSet<FxType> types;
    for (const auto& [state, type] : CellEffects)
        if (HasAny(cells, state)) types.insert(type);
    for (const FxType type : ToFxTypes(layers)) types.insert(type);
    for (const auto& [state, type] : LayerEffects)
        if (HasAny(layers, state)) types.insert(type);
    for (const FxType type : UniversalEffects) types.insert(type);
    return {types.begin(), types.end()};
}

}  // namespace Zelk::Match3ResourceHelper
