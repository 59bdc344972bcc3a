/*
 * Plays changes to layers, modifiers and hit points onto the grid it is given. Changes to a tile
 * look it up by id, so they still reach it after it has moved; changes to a cell go by coordinates
 * and do nothing where the grid has no such cell. The methods that report affected cells only add
 * to the caller's set.
 */
#include "match3/rules/actions/LayerActions.h"

#include "base/Log.h"

#include <algorithm>

namespace Zelk {

void ActionAddModifier::Apply(Grid& grid) const {
    Cell* cell = grid.FindCellByTileId(TileId);
    if (!cell)
        base::LogError("Trying to add mod to tile, but tile was not found. Mod={}, tile at {}, id=<{}>",
                       base::ToText(Mod), Coords(Target).ToString(), TileId);
    else if (cell->Tile.IsAnyOf(Mod))
        base::LogError("Trying to add mod to tile, which already have this mod. Mod={}, tile at {}, id=<{}>",
                       base::ToText(Mod), Coords(Target).ToString(), TileId);
    else
        cell->Tile.Add(Mod);
}

void ActionRemoveState::Apply(Grid& grid) const {
    Cell* cell = grid.FindCellByTileId(TileId);
    // The fallback takes whatever tile stands at Start, so the state may come off a tile with
    // another id.
    if (!cell) cell = grid.GetCell(Start);
    if (cell && cell->HasTile()) cell->Tile.Remove(State);
}

void ActionRemoveHp::Apply(Grid& grid) const {
    Cell* cell = grid.FindCellByTileId(TileId);
    if (!cell) return;
    cell->Tile.ReduceHitPoints();
    // Runs after the reduction, so that the reaction works on the lowered hit points.
    cell->Tile.OnBeforeDieReaction();
}

void ActionRemoveHp::AddAffectedCoords(CellSet& coords) const {
    coords.Add(Coords);
    // Only an adjacent hit adds the cell it came from; for other sources the tile's own cell is
    // enough.
    if (Hit && Hit->DamageSource == DamageSource::Adjacent) coords.Add(Hit->Coords);
}

void ActionRemoveBackgroundHp::Apply(Grid& grid) const {
    if (IsIvyHit) {
        // A copy, because the action is const and Start need not be among IvyCells.
        CellSet cells = IvyCells;
        cells.Add(Start);
        for (const Coords coords : cells)
            if (Cell* cell = grid.GetCell(coords)) {
                cell->IvyCount = 0;
                cell->UpdateCellBackgroundState();
            }
    } else if (Cell* cell = grid.GetCell(Start); cell && !IsWallOnly) {
        // A hit that took only a wall never gets here, so the layer count stays.
        --cell->BackgroundCount;
        cell->UpdateCellBackgroundState();
    }
}

void ActionRemoveBackgroundHp::AddAffectedCoords(CellSet& coords) const {
    coords = coords | IvyCells;
    coords.Add(Start);
}

void ActionRemoveCrackedState::Apply(Grid& grid) const {
    for (Cell& cell : grid.Cells()) cell.Remove(CellState::IsCracked);
}

void ActionRemoveAssistMarker::Apply(Grid& grid) const {
    if (Cell* cell = grid.GetCell(Start)) cell->Remove(CellState::AssistMarker);
}

void ActionFreeUpIceBarCells::Apply(Grid& grid) const {
    if (Cell* cell = grid.GetCell(SourceCoords)) {
        // The bar is noted twice, as a status and as a cell state; both go together.
        cell->IceBarStatus = false;
        cell->Remove(CellState::IceBar);
    }
}

void ActionFreeUpMetalBarCells::Apply(Grid& grid) const {
    if (Cell* cell = grid.GetCell(SourceCoords)) {
        cell->MetalBarStatus = false;
        cell->Remove(CellState::MetalBar);
    }
}

}  // namespace Zelk
