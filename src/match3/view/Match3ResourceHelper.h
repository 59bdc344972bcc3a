#pragma once

#include "match3/rules/Grid.h"
#include "match3/rules/turn/SpawnerSettings.h"
#include "match3/view/FxType.h"
#include "match3/view/looks/TileLayerState.h"

// Works out what a level can come to show, so that it is ready before the first move.
namespace Zelk::Match3ResourceHelper {

// What a spawner makes of it.
Tile SampleOf(const TileSpawnSettings& settings);
// What stands on the board, what its spawners bring, what comes out of those, and what any level may get.
TileLayerState GetUsedLayers(const Grid& grid, std::span<const SpawnerSettings> globalSpawners);
// Each once.
std::vector<FxType> GetUsedFxTypes(const Grid& grid, std::span<const SpawnerSettings> globalSpawners);

}  // namespace Zelk::Match3ResourceHelper
