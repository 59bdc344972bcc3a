#pragma once

#include "match3/rules/GoalType.h"
#include "match3/rules/Tile.h"

#include <span>
#include <string>
#include <vector>

namespace Zelk {

// One sort of tile that a spawner may make.
struct TileSpawnSettings {
    TileAsset Asset = TileAsset::Simple;
    TileState Mods = TileState::None;
    Tile::Params Params;
    TileKinds Kind = TileKinds::None;  // Undefined: the assist chooses
    bool SpawnUntilGoalReached = false;
    int MaxAllowedItemsOnGrid = 0;  // a cap from 1 to 100
    float ProbabilityWeight = 1;

    bool IsCapped() const { return MaxAllowedItemsOnGrid >= 1 && MaxAllowedItemsOnGrid <= 100; }
    bool IsTileCorrespondingSpawnSetting(const Tile& tile) const;
    GoalType GetCorrespondingTileAssetGoalType() const;
    GoalType GetCorrespondingModGoalType() const;
    bool IsSpawnedTileRelatedToGoal(GoalType goal) const;
};

struct PreSpawnedTile {
    TileSpeciality Speciality = TileSpeciality::None;  // None or DropItem
    TileKinds TileKind = TileKinds::None;
    int Count = 0;
};

struct SpawnerSettings {
    int Uid = 0;
    std::string Name;
    std::vector<TileSpawnSettings> TilesSettings;
    std::vector<PreSpawnedTile> FixedTilesToPreSpawn;

    // The first record where none has the uid.
    static const SpawnerSettings* FindSpawnerByUid(std::span<const SpawnerSettings> settings, int uid);
    bool IsSpawningAnyTileRelatedToGoal(GoalType goal) const;
};

}  // namespace Zelk
