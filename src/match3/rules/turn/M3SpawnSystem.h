#pragma once

#include "match3/rules/turn/SpawnerSettings.h"
#include "match3/rules/turn/SpecialTileCalculation.h"

namespace Zelk {

class RandomSystem;
struct Turn;

// Makes the tiles that spawners and matches bring onto the board. A value: how far each spawner has come with its fixed
// tiles, and the locks that hold spawners back.
class M3SpawnSystem {
public:
    // At the start of a turn. Also drops locks that a broken turn has left.
    void UpdateSpawnerCache(Turn& turn);
    // True when a tile came. Each spawner makes one at most; after the win only plain ones.
    bool TrySpawnNewTilesFromSpawners(Turn& turn, bool tweakSpecificSpawnersOnWin);
    bool SpawnPendingSpecialTiles(Turn& turn, const SpecialTileCalculationResult& specials, bool inputMatches);

    // While any lock is held, nothing comes from above.
    void AddFreezeLock(int lockId);
    void RemoveFreezeLock(int lockId);

    // So many plain tiles get an event's label, each with that chance.
    void PlanEventLabels(int count, float chance) { _eventLabels = {count, chance}; }
    void OfferEventLabel(Tile& tile, RandomSystem& random);

private:
    struct Spawner {
        SmallCoords coords;
        int16_t record;  // its place in the settings
    };

    // None: the spawner has nothing to make.
    Tile MakeTile(Turn& turn, const Spawner& spawner, bool tweakSpecificSpawnersOnWin);
    const PreSpawnedTile* TakeFixedTile(const SpawnerSettings& settings, Coords coords);

    FixedList<int16_t, MaxCells> _records;  // in the order in which the level met them, which is that of spawning
    FixedList<Spawner, MaxCells> _spawners;
    std::array<int16_t, MaxCells> _fixedTilesMade{};
    std::vector<int> _freezeLocks;
    struct {
        int left = 0;
        float chance = 0;
    } _eventLabels;
};

}  // namespace Zelk
