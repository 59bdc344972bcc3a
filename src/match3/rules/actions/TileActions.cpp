/*
 * Adds, replaces, removes and alters single tiles on the grid. Except for adding, each looks the
 * tile up by id, so it finds one that has moved since the action was made. Where sizes may have
 * changed, the marks of multi-cell tiles are rebuilt last.
 */
#include "match3/rules/actions/TileActions.h"

#include "base/Log.h"

#include <algorithm>

namespace Zelk {

void ActionAddTile::Apply(Grid& grid) const {
    Cell* cell = grid.GetCell(Start);
    // An occupied cell keeps its tile, and the id counter stays as it was too.
    if (!cell || cell->HasTile()) return;
    cell->AddTile(Tile);
    grid.TilesSpawnedCount = std::max(grid.TilesSpawnedCount, Tile.Id + 1);
}

void ActionReplace::Apply(Grid& grid) const {
    Cell* cell = grid.FindCellByTileId(Tile.Id);
    if (!cell) cell = grid.GetCell(Start);
    if (!cell)
        base::LogError("Cell {} not found during replace", Coords(Start).ToString());
    else
        cell->ReplaceTile(Tile);
}

void ActionRemoveTile::Apply(Grid& grid) const {
    Cell* cell = grid.FindCellByTileId(TileId);
    if (!cell) return;
    // Read before the removal, while the tile is still there to ask.
    const bool isMultiSize = cell->HasMultiSizeCellReference();
    cell->HardRemoveTile(0, Hit);
    if (isMultiSize) grid.RefreshMultiSizeMarks();
}

void ActionChangeTileParam::Apply(Grid& grid) const {
    Cell* cell = grid.GetCell(Coords);
    // The stored cell is tried first; the search by id is for a tile that has moved.
    if (!cell || cell->Tile.Id != TileId) cell = grid.FindCellByTileId(TileId);
    if (!cell) return;
    const bool hasRiddenOn = cell->Tile.Speciality == TileSpeciality::Gondola && cell->Coords() != Zelk::Coords(Coords);
    if (hasRiddenOn) return;  // the whole ride is one action, and has turned it for its end
    for (const auto& [param, value] : TileParam)
        if (param != TileParamEnum::None) cell->Tile.SetParam(param, value);
    // The parameters can include SizeX and SizeY, which decide the cells a tile covers.
    grid.RefreshMultiSizeMarks();
}

void ActionChangeTileParam::AddAffectedCoords(CellSet& coords) const {
    coords.Add(Coords);
    if (Hit && !HasAny(Hit->DamageSource, DamageSource::TargetingMechanicsWithGondola)) coords.Add(Hit->Coords);
}

}  // namespace Zelk
