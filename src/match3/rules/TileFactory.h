#pragma once

#include "match3/rules/Tile.h"

namespace Zelk {

// The one place where tiles are made.
namespace TileFactory {

// Undefined makes a simple tile; an asset without a kind of its own makes a plain tile that keeps the asset.
Tile CreateTileByAsset(int id, TileAsset asset, TileOrigin origin, TileKinds kind, const Tile::Params& params = {});

// With the flags given as a mask, each of which brings what goes with it.
Tile CreateUnspecifiedTile(int id, TileOrigin origin, TileAsset asset, TileState mods, TileKinds kind,
                           const Tile::Params& params = {});

// A tile of a level file, with the next id of the board.
Tile CreateLoadedTile(Grid& grid, TileAsset asset, TileKinds kind, TileState mods, const Tile::Params& params);

}  // namespace TileFactory

}  // namespace Zelk
