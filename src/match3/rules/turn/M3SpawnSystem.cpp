/*
 * Fills spawner cells with new tiles and places the specials that matches form. UpdateSpawnerCache
 * has to run first: it groups the spawners by settings record, and TrySpawnNewTilesFromSpawners
 * walks that list, asking MakeTile for a tile wherever a cell can accept one. Draws come from the
 * turn's random system, so changing their number or order changes what follows. What lands on the
 * board is also recorded as an action of the turn.
 */
#include "match3/rules/turn/M3SpawnSystem.h"

#include "base/Log.h"
#include "match3/rules/TileFactory.h"
#include "match3/rules/turn/Turn.h"

#include <algorithm>
#include <span>
#include <utility>

namespace Zelk {

void M3SpawnSystem::AddFreezeLock(int lockId) {
    // An id is held once however often it is added, so a single removal releases it.
    if (std::find(_freezeLocks.begin(), _freezeLocks.end(), lockId) == _freezeLocks.end())
        _freezeLocks.push_back(lockId);
}

void M3SpawnSystem::RemoveFreezeLock(int lockId) { std::erase(_freezeLocks, lockId); }

void M3SpawnSystem::OfferEventLabel(Tile& tile, RandomSystem& random) {
    if (_eventLabels.left < 1 || !tile.Exists()) return;
    if (tile.Speciality != TileSpeciality::None || tile.State != TileState::None) return;
    // Drawn only after the checks above, so a tile that cannot carry a label uses up no random
    // number.
    if (random.Range(0, 1) >= _eventLabels.chance) return;
    tile.State = TileState::GameEventLabel;
    _eventLabels.left--;
}

void M3SpawnSystem::UpdateSpawnerCache(Turn& turn) {
    // Locks do not outlast a refresh of the cache, whereas the counts of fixed tiles restart only
    // in the initial loop and otherwise carry on from turn to turn.
    _freezeLocks.clear();
    if (turn.isInitialLoop) _fixedTilesMade = {};
    const std::vector<SpawnerSettings>& all = turn.params.Settings->Spawners;
    FixedList<Spawner, MaxCells> found;
    int reportedUid = -1;
    for (const Cell& cell : turn.grid.Cells()) {
        if (!cell.Is(CellState::Spawner)) continue;
        const SpawnerSettings* settings = SpawnerSettings::FindSpawnerByUid(all, cell.SpawnerUid);
        // Once in a level is enough.
        if (settings && settings->Uid != cell.SpawnerUid && turn.isInitialLoop &&
            std::exchange(reportedUid, cell.SpawnerUid) != cell.SpawnerUid)
            base::LogError("Spawner couldn't find spawn config with index {}. Performed fallback to default spawner "
                           "config. LevelUid = '{}', cell: {}, max spawner id = {}",
                           cell.SpawnerUid, turn.params.LevelUid, cell.Coords().ToString(), all.size());
        // The index into Spawners, or -1 when no settings were found; MakeTile then makes a simple
        // tile of undefined colour.
        const auto record = static_cast<int16_t>(settings ? settings - all.data() : -1);
        found.Add({cell.Coords(), record});
        _records.AddOnce(record);
    }
    _spawners.Clear();
    // Spawners are shuffled only within their record. If cells A, B and C have records 0, 1 and 0,
    // then A and C come first in random order, followed by B.
    for (const int16_t record : _records) {
        const int first = _spawners.Count();
        for (const Spawner& spawner : found)
            if (spawner.record == record) _spawners.Add(spawner);
        std::span group(_spawners.begin() + first, _spawners.end());
        turn.random.ShuffleRandomSystem(group, static_cast<int>(group.size()));
    }
}

bool M3SpawnSystem::TrySpawnNewTilesFromSpawners(Turn& turn, bool tweakSpecificSpawnersOnWin) {
    // A single lock holds back all spawners.
    if (!_freezeLocks.empty()) return false;
    bool hasSpawned = false;
    for (const Spawner& spawner : _spawners) {
        Cell& cell = *turn.grid.GetCell(spawner.coords);
        if (!cell.CanAcceptTile()) continue;
        Tile tile = MakeTile(turn, spawner, tweakSpecificSpawnersOnWin);
        // MakeTile found nothing allowed; the cell stays empty and can be tried again by a later
        // call.
        if (!tile.Exists()) continue;
        // The label must be on before the tile is copied to the cell and into the action, or board
        // and record would differ.
        OfferEventLabel(tile, turn.random);
        cell.AddTile(tile);
        turn.AddAction(ActionSpawnFromSpawner{cell.Coords(), tile});
        turn.HandleMovementAction(cell.Tile, cell.Coords(), 0);
        hasSpawned = true;
    }
    return hasSpawned;
}

// Which tile

const PreSpawnedTile* M3SpawnSystem::TakeFixedTile(const SpawnerSettings& settings, Coords coords) {
    // Counted by cell, so two spawners with the same settings each give out the full list. With
    // counts 2 and 3 and three tiles made, place 3 passes the first entry, becomes 1 and falls
    // into the second. After five tiles the answer is null. Entries of other specialities take up
    // no places.
    int16_t& made = _fixedTilesMade[IndexOf(coords)];
    int place = made;
    for (const PreSpawnedTile& tile : settings.FixedTilesToPreSpawn) {
        if (tile.Speciality != TileSpeciality::DropItem && tile.Speciality != TileSpeciality::None) continue;
        if (place < tile.Count) {
            ++made;
            return &tile;
        }
        place -= tile.Count;
    }
    return nullptr;
}

// Whether what stands on the board, or is about to be collected, still leaves something of the goal open.
static bool IsWantedByGoals(const Turn& turn, const TileSpawnSettings& tile, int onBoard) {
    // With 5 left, 3 on the board and 1 about to be collected, 4 < 5 leaves room for one more; a
    // second pending one closes the goal.
    const auto isOpen = [&](GoalType goal) {
        const int left = turn.goals.GetLeftGoalCount(goal);
        return left > 0 && onBoard + turn.reactions.GetPendingGoalCollectionReactionsForGoal(goal) < left;
    };
    const GoalType asset = tile.GetCorrespondingTileAssetGoalType(), mod = tile.GetCorrespondingModGoalType();
    // Without an open asset goal the mod alone decides. When both are open, both must still have
    // room.
    if (turn.goals.GetLeftGoalCount(asset) < 1) return isOpen(mod);
    return isOpen(asset) && (turn.goals.GetLeftGoalCount(mod) < 1 || onBoard < turn.goals.GetLeftGoalCount(mod));
}

static bool IsAllowed(const Turn& turn, const TileSpawnSettings& tile) {
    if (tile.Asset == TileAsset::Simple && tile.Kind != TileKinds::Undefined &&
        !turn.params.UsedKinds.Contains(tile.Kind))
        return false;
    const bool isCapped = tile.IsCapped();
    // Returns early, since counting walks the whole board and only caps and goals need the number.
    if (!isCapped && !tile.SpawnUntilGoalReached) return true;
    const int onBoard =
        turn.grid.CountAllTiles([&](const Tile& other) { return tile.IsTileCorrespondingSpawnSetting(other); });
    return (!isCapped || onBoard < tile.MaxAllowedItemsOnGrid) &&
           (!tile.SpawnUntilGoalReached || IsWantedByGoals(turn, tile, onBoard));
}

// By weight; no draw when only one is allowed.
static const TileSpawnSettings* ChooseTile(Turn& turn, const SpawnerSettings& settings) {
    FixedList<const TileSpawnSettings*, 64> allowed;
    float total = 0;
    // The list holds 64 entries; further allowed ones take no part in the draw.
    for (const TileSpawnSettings& tile : settings.TilesSettings)
        if (!allowed.IsFull() && IsAllowed(turn, tile)) {
            allowed.Add(&tile);
            total += tile.ProbabilityWeight;
        }
    if (allowed.Count() < 2) return allowed.IsEmpty() ? nullptr : allowed[0];
    // Weights that add up to nothing would give the draw no range, so the choice is even.
    if (total <= 0) return allowed[turn.random.Next(allowed.Count())];
    // With weights 1 and 3, a draw of 0.5 takes the first tile and a draw of 2 the second, as the
    // sum goes 1, then 4.
    const float drawn = turn.random.Next(total);
    float sum = 0;
    for (const TileSpawnSettings* tile : allowed) {
        sum += tile->ProbabilityWeight;
        if (sum >= drawn) return tile;
    }
    // Reached only if rounding leaves the sum just below the draw.
    return allowed[allowed.Count() - 1];
}

// The order of the cases is the priority: initial loop or no settings, fixed tiles, an empty list,
// the win tweak, then the weighted choice. Each tile made takes the next number from
// TilesSpawnedCount as its id.
Tile M3SpawnSystem::MakeTile(Turn& turn, const Spawner& spawner, bool tweakSpecificSpawnersOnWin) {
    static constexpr TileKinds afterWin[] = {TileKinds::Green, TileKinds::Yellow, TileKinds::Blue,
                                             TileKinds::Red,   TileKinds::Purple, TileKinds::White};
    const TileOrigin origin{Creator::Spawner, spawner.coords};
    const auto make = [&](TileAsset asset, TileKinds kind) {
        return TileFactory::CreateTileByAsset(turn.grid.TilesSpawnedCount++, asset, origin, kind);
    };
    // Returns before TakeFixedTile, so the initial loop uses up no fixed tiles.
    if (turn.isInitialLoop || spawner.record < 0) return make(TileAsset::Simple, TileKinds::Undefined);
    const SpawnerSettings& settings = turn.params.Settings->Spawners[spawner.record];
    if (const PreSpawnedTile* fixed = TakeFixedTile(settings, spawner.coords))
        return fixed->Speciality == TileSpeciality::DropItem ? make(TileAsset::DropItem, TileKinds::None)
                                                             : make(TileAsset::Simple, fixed->TileKind);
    if (settings.TilesSettings.empty()) return make(TileAsset::Simple, TileKinds::Undefined);
    // Only simple coloured tiles come here, without asking for weights, caps or goals.
    if (tweakSpecificSpawnersOnWin)
        return make(TileAsset::Simple, afterWin[turn.random.Next(static_cast<int>(std::size(afterWin)))]);
    const TileSpawnSettings* tile = ChooseTile(turn, settings);
    if (!tile) {
        base::LogError("Failed to find tile for spawning! SpawnerId={}, coord={}", settings.Uid,
                       Coords(spawner.coords).ToString());
        return {};
    }
    return TileFactory::CreateUnspecifiedTile(turn.grid.TilesSpawnedCount++, origin, tile->Asset, tile->Mods,
                                              tile->Kind, tile->Params);
}

// The specials that matches form

// A tile that has survived its match makes room for the special.
static void MakeRoom(Turn& turn, Cell& cell, const HitWaitParams& hit) {
    // Copied before the removal, because the reaction and the actions below still need its id and
    // state.
    const Tile old = cell.Tile;
    cell.HardRemoveTile(0, hit);
    turn.reactions.RegisterTileShouldReactOnDie(turn, {.Hit = hit, .TileCoords = cell.Coords(), .Tile = old});
    turn.AddAction(ActionNotifyNearCellAboutMatch{cell.Coords(), hit});
    turn.AddAction(ActionVisualizeTileDestroy{cell.Coords(), old.Id, hit});
    // The movement is closed on a second copy, so that the removal below reports the state as it
    // was.
    if (Tile moved = old; moved.IsAnyOf(TileState::InTransition)) turn.FinalHandleMovementAction(moved, cell.Coords());
    turn.AddAction(ActionRemoveTile{cell.Coords(), old.Id, old.State, hit});
}

bool M3SpawnSystem::SpawnPendingSpecialTiles(Turn& turn, const SpecialTileCalculationResult& specials,
                                             bool inputMatches) {
    for (const auto& formation : specials) {
        Cell* cell = turn.grid.GetCell(formation.Coords);
        // A formation whose coordinates have no cell is skipped.
        if (!cell) continue;
        const HitWaitParams hit{.Coords = formation.Coords,
                                .DamageSource = inputMatches ? DamageSource::InputMatch : DamageSource::AutoMatch};
        // The old tile must leave first, so that its removal is recorded ahead of the spawn in the
        // same cell.
        if (cell->HasTile()) MakeRoom(turn, *cell, hit);
        cell->AddTile(formation.Tile);
        turn.AddAction(ActionSpawn{.Start = formation.Coords, .Tile = formation.Tile, .Hit = hit});
    }
    return !specials.IsEmpty();
}

}  // namespace Zelk
