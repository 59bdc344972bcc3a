/*
 * Tiles that bring others first put DelayedSpawn entries in a list, and TryDoSpawnTileAtPosition
 * later places one of them on a random cell that is empty or holds a plain tile. Fireworks that
 * come from a fireworks tile go off at their source instead, if that cell exists. Bushes and
 * flower pots skip the list and cover a square of cells with grass or petals at once. Wherever a
 * new tile or layer counts for a goal, that goal is raised along with it.
 */
#include "match3/rules/M3Constants.h"
#include "match3/rules/TileFactory.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/TileRules.h"
#include "match3/rules/turn/SpecialTileSystem.h"
#include "match3/rules/turn/TileHitReactionHandler.h"
#include "match3/rules/turn/Turn.h"

#include <algorithm>

// Tiles that leave other tiles or layers behind.
namespace Zelk {

void TileHitReactionHandler::HandleSpawnTileAtRandomPosition(Turn& turn, const TileReactRecord& record) {
    const Tile& source = record.Tile;
    if (source.IsAnyOf(TileState::HiveMod)) {
        // CanHitBeehive includes the entries already in _delayedSpawns. With one bee wanted and
        // two hives that bring one each, the first adds its entry and the second gets 0 here and
        // brings nothing.
        if (CanHitBeehive(turn, record.TileCoords) < 1) return;
        _hasHiveSpawned = true;
    }
    const auto asset = static_cast<TileAsset>(source.GetParam(TileParamEnum::TileToSpawnFromReaction));
    if (asset == TileAsset::Undefined) return;
    constexpr int skins = 3;
    // Five tiles get the skins 0, 1, 2, 0 and 0: past the third, the skin falls back to 0 and does
    // not go round again.
    for (int i = 0; i < source.GetParam(TileParamEnum::TileCreateCountForReaction); ++i)
        _delayedSpawns.push_back({.from = record.TileCoords,
                                  .asset = asset,
                                  .skin = static_cast<int8_t>(i < skins ? i : 0),
                                  .delay = source.ShouldDelaySimulationOnReaction() ? 1 : 0,
                                  .sourceTile = source});
}

// The skin is passed on for chickens alone; for other assets the number in the entry has no
// effect.
Tile TileHitReactionHandler::CreateTileFromReaction(int id, const DelayedSpawn& spawn) {
    Tile::Params params;
    if (spawn.asset == TileAsset::Chicken) params.Add({TileParamEnum::Skin, spawn.skin});
    return TileFactory::CreateTileByAsset(id, spawn.asset, {Creator::Item, spawn.from}, TileKinds::None, params);
}

// The state must be exactly None, so a simple tile with any modifier on it is never replaced.
static bool IsCellWithRegularTileOrEmpty(const Cell& cell) {
    if (cell.HasMultiSizeCellReference() || cell.IsAnyOf(CellState::Ivy | CellState::Water | CellState::FlagEnd))
        return false;
    return cell.HasTile() ? cell.Tile.Asset == TileAsset::Simple && cell.Tile.State == TileState::None
                          : cell.CanAcceptTile();
}

// Gives false only when there is no cell, before anything has been touched, and the caller then
// falls back to a random cell.
static bool LaunchFireworks(Turn& turn, Coords from) {
    Cell* cell = turn.grid.GetCell(from);
    if (!cell) return false;
    cell->Remove(CellState::NotAcceptingTiles);
    turn.AddAction(ActionUpdateFireworksCellState{from, false});
    SpecialTileSystem::RemoveWithFireWorks(turn, turn.queue, *cell);
    return true;
}

bool TileHitReactionHandler::TryDoSpawnTileAtPosition(Turn& turn, const DelayedSpawn& spawn) {
    if (spawn.asset == TileAsset::FireWorks && spawn.sourceTile.Speciality == TileSpeciality::FireWorks &&
        LaunchFireworks(turn, spawn.from))
        return true;
    Cell* cell = turn.grid.GetRandomCellWithCustomCondition(turn.random, IsCellWithRegularTileOrEmpty);
    // Up to this point the board is unchanged, so the same entry can be tried again later.
    if (!cell) return false;

    const bool isReplacing = cell->HasTile();
    // A replaced tile hands its id to the new one. Only a tile on an empty cell takes a fresh id
    // and moves the counter on.
    const int id = isReplacing ? cell->Tile.Id : turn.grid.TilesSpawnedCount++;
    const Tile tile = CreateTileFromReaction(id, spawn);
    const GoalType goal = spawn.asset == TileAsset::Pinata ? GoalType::Pinata : GoalType::None;
    turn.AddAction(ActionSpawnTileFromAnotherTile{spawn.sourceTile.Id, spawn.from, cell->Coords(), id, spawn.asset,
                                                  tile.GetParam(TileParamEnum::Skin)});
    if (isReplacing) {
        // Must run while the old tile is still in the cell, as ReplaceTile overwrites it.
        DefineTileKindOnDie(turn, cell->Tile);
        cell->ReplaceTile(tile);
        turn.AddAction(ActionReplace{cell->Coords(), tile, goal});
    } else {
        cell->AddTile(tile);
        turn.AddAction(ActionSpawn{cell->Coords(), tile, goal, {}});
    }
    if (goal != GoalType::None) turn.goals.TryAddGoalIfNeeded(goal);
    // Raises the busy count by two, and whatever releases the cell has to take the same amount
    // off.
    cell->IsBusy = static_cast<int16_t>(cell->IsBusy + 2);
    NewBusyCells.AddOnce(cell->Coords());
    return true;
}

// The tile is looked up through its main cell, so a large tile that keeps grass away does so on
// all the cells it covers.
static bool IsCellSuitableForSpawn(const Grid& grid, const Cell& cell) {
    if (cell.IsAnyOf(CellState::BackOne | CellState::BackDouble | CellState::Petal | CellState::Water |
                     CellState::FlagEnd))
        return false;
    return !RulesOf(grid.GetMainCellReference(cell, false).Tile.Speciality).Is(TileTrait::KeepsGrassAway);
}

void TileHitReactionHandler::HandleSpawnSquareTile(Turn& turn, const TileReactRecord& record) {
    const bool isBush = record.Tile.Speciality == TileSpeciality::Bush;
    const int side = isBush ? 4 : 3;
    const int* places = isBush ? M3Constants::BushSpreadPositions.data() : M3Constants::FlowerPotSpreadPositions.data();
    // The square starts one step before the tile on both axes. For a tile at (5, 5), a bush
    // reaches from 4 to 7 and a flower pot from 4 to 6.
    const Coords corner = Coords(record.TileCoords) - Coords(1, 1);

    // By their turn to be covered.
    SmallCoords covered[16];
    // OutOfGrid marks a slot that stays unused. Sixteen slots are enough for the larger square of
    // 4 by 4.
    std::fill(std::begin(covered), std::end(covered), SmallCoords(Coords::OutOfGrid));
    for (int i = 0; i < side * side; ++i) {
        // The first axis is i / side and the second i % side, so with side 4 an i of 6 is the
        // offset (1, 2). The table then gives the slot, which sets the order of covering; its
        // values must be distinct and below 16.
        const Cell* cell = turn.grid.GetCell(corner + Coords(i / side, i % side));
        if (cell && IsCellSuitableForSpawn(turn.grid, *cell)) covered[places[i]] = cell->Coords();
    }

    ActionSpawnInCells action{.SourceCoords = record.TileCoords,
                              .CellState = isBush ? CellState::BackOne : CellState::Petal,
                              .GoalType = isBush ? GoalType::Backgrounds : GoalType::Petal,
                              .Hit = record.Hit};
    for (const Coords coords : covered) {
        if (coords == Coords::OutOfGrid) continue;
        action.CoordsList.Add(coords);
        turn.goals.TryAddGoalIfNeeded(action.GoalType);
    }
    // Applied and recorded even when no cell was suitable and the list is empty.
    action.Apply(turn.grid);
    turn.AddAction(action);
}

}  // namespace Zelk
