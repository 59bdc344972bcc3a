/*
 * Turns the JSON of the spawners into the settings that the rules use. ReadSpawnerSettings first
 * fills records shaped like the file and then copies them over, one by one and in the same order.
 * The detour is needed because a tile's numbers are written as a map by name, while the rules want
 * a list of pairs with a matching bit in Mods for each; ToSettings makes both from the map.
 */
#include "match3/rules/levels/SpawnerSettingsText.h"

#include "match3/rules/TileMapper.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

// The records as people write them: numbers of a tile by name, layers following from them.
struct SpawnedTile {
    DESCRIBED;
    TileAsset Asset = TileAsset::Simple;
    TileState Mods = TileState::None;
    base::OrderedMap<TileParamEnum, int> Params;
    TileKinds Kind = TileKinds::None;
    bool SpawnUntilGoalReached = false;
    int MaxAllowedItemsOnGrid = 0;
    float ProbabilityWeight = 1;
};
DESCRIBE(SpawnedTile, FIELD(Asset), FIELD(Mods), FIELD(Params), FIELD(Kind), FIELD(SpawnUntilGoalReached),
         FIELD(MaxAllowedItemsOnGrid), FIELD(ProbabilityWeight));

struct FixedTile {
    DESCRIBED;
    TileSpeciality Speciality = TileSpeciality::None;
    TileKinds TileKind = TileKinds::None;
    int Count = 1;
};
DESCRIBE(FixedTile, FIELD(Speciality), FIELD(TileKind), FIELD(Count));

struct Spawner {
    DESCRIBED;
    int Uid = 0;
    std::string Name;
    std::vector<SpawnedTile> TilesSettings;
    std::vector<FixedTile> FixedTilesToPreSpawn;
};
DESCRIBE(Spawner, FIELD(Uid), FIELD(Name), FIELD(TilesSettings), FIELD(FixedTilesToPreSpawn));

// Copies field by field, so a field added to SpawnedTile has to be added here too, or it is read
// and then lost.
TileSpawnSettings ToSettings(const SpawnedTile& tile) {
    TileSpawnSettings settings{.Asset = tile.Asset,
                               .Mods = tile.Mods,
                               .Params = {},
                               .Kind = tile.Kind,
                               .SpawnUntilGoalReached = tile.SpawnUntilGoalReached,
                               .MaxAllowedItemsOnGrid = tile.MaxAllowedItemsOnGrid,
                               .ProbabilityWeight = tile.ProbabilityWeight};
    for (const auto& [param, value] : tile.Params) {
        settings.Params.Add({param, value});
        // Added to the Mods that are written, never replacing them: a tile with a number in Params
        // need not name the state that goes with it.
        settings.Mods |= TileMapper::ParamToModState(param);
    }
    return settings;
}

}  // namespace

std::vector<SpawnerSettings> ReadSpawnerSettings(const base::Json& json) {
    std::vector<Spawner> spawners;
    base::FromJson(json, spawners);
    std::vector<SpawnerSettings> settings;
    for (const auto& spawner : spawners) {
        // The reference holds for this round only, as the next emplace_back may move the whole
        // list.
        auto& made = settings.emplace_back();
        made.Uid = spawner.Uid;
        made.Name = spawner.Name;
        for (const auto& tile : spawner.TilesSettings) made.TilesSettings.push_back(ToSettings(tile));
        for (const auto& tile : spawner.FixedTilesToPreSpawn) {
            // Filled by position: the three values must keep the order of the fields.
            made.FixedTilesToPreSpawn.push_back({tile.Speciality, tile.TileKind, tile.Count});
        }
    }
    return settings;
}

}  // namespace Zelk
