/*
 * Puts new tiles and layers on the grid, with both kinds of tile spawn sharing one helper that
 * also keeps the id counter ahead.
 */
#include "match3/rules/actions/SpawnActions.h"

#include "match3/rules/GameSimulation.h"

#include <algorithm>

namespace Zelk {

static void PutTile(Grid& grid, Coords coords, const Tile& tile) {
    Cell* cell = grid.GetCell(coords);
    if (!cell) return;
    cell->AddTile(tile);
    // A tile with id 41 raises a count of 30 to 42; a lower id leaves it alone.
    grid.TilesSpawnedCount = std::max(grid.TilesSpawnedCount, tile.Id + 1);
}

void ActionSpawn::Apply(Grid& grid) const { PutTile(grid, Start, Tile); }

void ActionSpawnFromSpawner::Apply(Grid& grid, const GameSimulation& turn) const {
    Zelk::Tile tile = Tile;
    // None means the turn has no later choice, and the stored kind stands.
    const TileKinds defined = turn.GetDefinedTileKind(tile.Id);
    if (defined != TileKinds::None) tile.Kind = defined;
    PutTile(grid, Coords, tile);
}

void ActionSpawnInCells::Apply(Grid& grid) const {
    for (const Coords coords : CoordsList)
        if (Cell* cell = grid.GetCell(coords)) {
            // Set, not added, so a cell listed twice still has one layer.
            cell->BackgroundCount = 1;
            cell->Add(CellState);
        }
}

void ActionSpawnInCells::AddAffectedCoords(CellSet& coords) const {
    coords.Add(SourceCoords);
    for (const Coords cell : CoordsList) coords.Add(cell);
}

}  // namespace Zelk
