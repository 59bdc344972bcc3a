/*
 * Builds tiles in steps: the caller's params first, then the speciality of the asset, the state
 * from its rules and last the mandatory params, which can so build on what the caller gave. The
 * other two makers start from CreateTileByAsset and add flags on top of those of the kind.
 */
#include "match3/rules/TileFactory.h"

#include "match3/rules/Grid.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/TileRules.h"

namespace Zelk::TileFactory {

Tile CreateTileByAsset(int id, TileAsset asset, TileOrigin origin, TileKinds kind, const Tile::Params& params) {
    if (asset == TileAsset::Undefined) asset = TileAsset::Simple;
    Tile tile(id, asset, origin, kind);
    // When a param is repeated, its first value wins.
    for (const auto& [param, value] : params)
        if (!tile.HasParam(param)) tile.SetParam(param, value);
    tile.Speciality = TileMapper::GetAssetDefaultSpeciality(asset);
    const TileRules& rules = RulesOf(tile.Speciality);
    tile.State = rules.State;
    if (rules.SpawnPriority > 0) tile.Kind = TileKinds::None;
    tile.AddMandatoryParamsTile();
    return tile;
}

Tile CreateUnspecifiedTile(int id, TileOrigin origin, TileAsset asset, TileState mods, TileKinds kind,
                           const Tile::Params& params) {
    Tile tile = CreateTileByAsset(id, asset, origin, kind, params);
    for (uint64_t bit = 1; bit != 0; bit <<= 1)
        if (HasAny(mods, static_cast<TileState>(bit))) tile.Add(static_cast<TileState>(bit));
    tile.AddMandatoryParamsTile();
    return tile;
}

Tile CreateLoadedTile(Grid& grid, TileAsset asset, TileKinds kind, TileState mods, const Tile::Params& params) {
    Tile tile = CreateTileByAsset(grid.TilesSpawnedCount++, asset, {}, kind, params);
    // Unwrapping drops MoneyBagMod, bare marks and flags that are no mark.
    tile.Add(TileMapper::UnwrapMods(mods, true));
    return tile;
}

}  // namespace Zelk::TileFactory
