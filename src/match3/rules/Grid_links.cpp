/*
 * Keeps both ends of every link between cells in step. A wall is stored on each of its two sides
 * and a teleport end holds the position of its partner, so changes go through the board and not
 * through a single cell. Objects of several cells leave the index of their main cell in each cell
 * they cover; RefreshMultiSizeMarks rebuilds these marks from the tiles and overlays, and the
 * lookups at the end read them.
 */
#include "match3/rules/Grid.h"

#include "base/Log.h"

#include <algorithm>
#include <utility>

// What ties cells together: walls, teleports, and objects that cover several cells.
namespace Zelk {

using CardinalDirectionsHelper::GoSingleCardinalDirection;
using CardinalDirectionsHelper::Reversed;

bool Grid::AddWallBetween(Coords coords, CardinalDirections direction) {
    Cell* cell = GetCell(coords);
    Cell* neighbour = GetCell(GoSingleCardinalDirection(coords, direction));
    // Both cells are checked before either is changed, so a refusal never leaves a wall with one
    // side.
    if (!cell || !neighbour) return false;
    cell->AddWall(direction);
    neighbour->AddWall(Reversed(direction));
    return true;
}

bool Grid::RemoveWallBetween(Coords coords, CardinalDirections direction) {
    Cell* cell = GetCell(coords);
    Cell* neighbour = GetCell(GoSingleCardinalDirection(coords, direction));
    if (!cell || !neighbour) return false;
    cell->RemoveWall(direction);
    neighbour->RemoveWall(Reversed(direction));
    return true;
}

bool Grid::AddInvisibleWallBetween(Coords coords, CardinalDirections direction) {
    Cell* cell = GetCell(coords);
    if (!cell) return false;
    cell->AddInvisibleWall(direction);
    // The neighbour is optional here, so at a hole or the edge the wall is kept on one side only.
    if (Cell* neighbour = GetCell(GoSingleCardinalDirection(coords, direction)))
        neighbour->AddInvisibleWall(Reversed(direction));
    return true;
}

bool Grid::RemoveInvisibleWallBetween(Coords coords, CardinalDirections direction) {
    Cell* cell = GetCell(coords);
    if (!cell) return false;
    cell->RemoveInvisibleWall(direction);
    if (Cell* neighbour = GetCell(GoSingleCardinalDirection(coords, direction)))
        neighbour->RemoveInvisibleWall(Reversed(direction));
    return true;
}

bool Grid::SetDestructibleWallBetween(Coords coords, CardinalDirections direction, int hits) {
    Cell* cell = GetCell(coords);
    Cell* neighbour = GetCell(GoSingleCardinalDirection(coords, direction));
    if (!cell || !neighbour) return false;
    cell->SetDestructibleWall(direction, hits);
    neighbour->SetDestructibleWall(Reversed(direction), hits);
    return true;
}

bool Grid::HasWallBetween(Coords first, Coords second) const {
    const Cell* from = GetCell(first);
    const Cell* to = GetCell(second);
    // Either side is enough, which also finds a wall whose other side has no cell.
    return (from && from->HasWallTo(second)) || (to && to->HasWallTo(first));
}

bool Grid::CreateTeleportFromTo(Coords start, Coords end) {
    Cell* from = GetCell(start);
    Cell* to = GetCell(end);
    if (!from || !to) return false;
    from->Add(CellState::TeleportStart);
    // Each end fills in only its partner; OutOfGrid marks the direction that it doesn't serve.
    from->Teleport = {Coords::OutOfGrid, end};
    to->Add(CellState::TeleportEnd);
    to->Teleport = {start, Coords::OutOfGrid};
    return true;
}

// Works from either end, and a cell that is no end is left alone. Only the state flags go; the
// stored positions stay.
void Grid::RemoveTeleport(Cell& cell) {
    if (cell.IsNoneOf(CellState::TeleportStart | CellState::TeleportEnd)) return;
    const bool isStart = cell.Is(CellState::TeleportStart);
    const Coords partnerCoords = isStart ? cell.Teleport.EndCoords : cell.Teleport.StartCoords;
    cell.Remove(isStart ? CellState::TeleportStart : CellState::TeleportEnd);
    if (Cell* partner = GetCell(partnerCoords))
        partner->Remove(isStart ? CellState::TeleportEnd : CellState::TeleportStart);
    else
        base::LogError("Cell is null in RemoveTeleport on coords: {}", partnerCoords.ToString());
}

// Numbers the starts 0, 1, 2 in list order and gives each end the number of its start, so another
// order of the cells gives other numbers.
void Grid::RecalculateTeleportIds() {
    int8_t id = 0;
    for (Cell& cell : Cells()) {
        if (!cell.Is(CellState::TeleportStart)) continue;
        cell.Teleport.ColorId = id;
        if (Cell* end = GetCell(cell.Teleport.EndCoords)) end->Teleport.ColorId = id;
        ++id;
    }
}

void Grid::AddMultisizeCellReference(Cell& cell, const Cell& mainCell) {
    const CellIndex index = IndexOf(mainCell.Coords());
    // Slots fill from the front. A main cell that is already known stops the search at its own
    // slot, so marking twice takes no second one; when other objects hold all slots, the mark is
    // dropped with a log entry.
    for (CellIndex& known : cell._mainCells) {
        if (known == NoCell) known = index;
        if (known != index) continue;
        cell._isUnderOverlay |= mainCell.Is(CellState::Tnt);
        return;
    }
    base::LogError("Too many objects cover {}", cell.Coords().ToString());
}

// Marks the rectangle from the main cell to the far corner, columns first.
void Grid::MarkFootprint(Cell& mainCell, int reachX, int reachY) {
    const Coords from = mainCell.Coords();
    const int stepX = reachX < 0 ? -1 : 1;
    const int stepY = reachY < 0 ? -1 : 1;
    // The loops stop one step past the reach, so the far corner is included: a reach of 2 visits
    // 0, 1, 2, one of -1 visits 0, -1, and one of 0 marks the main cell alone.
    for (int x = 0; x != reachX + stepX; x += stepX)
        for (int y = 0; y != reachY + stepY; y += stepY)
            if (Cell* cell = GetCell(from + Coords(x, y))) AddMultisizeCellReference(*cell, mainCell);
}

void Grid::RefreshTile(Cell& mainCell) {
    const Tile& tile = mainCell.Tile;
    if (tile.GetParam(TileParamEnum::SizeX) < 1 || tile.GetParam(TileParamEnum::SizeY) < 1) return;
    const Coords reach = tile.Reach();
    MarkFootprint(mainCell, reach.X, reach.Y);
    // The reach is also stored on the main cell, where ReferencedCells reads it.
    mainCell.AddReach(reach.X, reach.Y);
}

void Grid::RefreshMultiSizeMarks() {
    // Clearing needs a pass of its own: an object marks cells anywhere around it, and a later
    // clear would wipe marks just made.
    for (Cell& cell : Cells())
        if (cell.HasMultiSizeCellReference()) cell.ClearMultiSizeCellsReferences();
    for (Cell& cell : Cells()) {
        if (cell.Is(CellState::Tnt))
            MarkFootprint(cell, std::max<int>(cell.SizeX, 1) - 1, std::max<int>(cell.SizeY, 1) - 1);
        if (!cell.Tile.HasParams()) continue;
        RefreshTile(cell);
        if (cell.Tile.Speciality == TileSpeciality::IceBar) {
            cell.Add(CellState::IceBar);
            cell.IceBarStatus = true;
        }
        if (cell.Tile.Speciality == TileSpeciality::MetalBar) {
            cell.Add(CellState::MetalBar);
            cell.MetalBarStatus = true;
        }
    }
}

const Cell& Grid::GetMainCellReference(const Cell& cell, bool isCellOverlay) const {
    if (!cell.HasMultiSizeCellReference()) return cell;
    // With no overlay around, the first slot can only belong to a tile. Under an overlay the slots
    // may hold both sorts, so TntCount tells them apart.
    if (!cell._isUnderOverlay) return isCellOverlay ? cell : _table[cell._mainCells[0]];
    for (const CellIndex index : cell._mainCells)
        if (index != NoCell && (_table[index].TntCount >= 1) == isCellOverlay) return _table[index];
    return cell;
}

Cell& Grid::GetMainCellReference(Cell& cell, bool isCellOverlay) {
    return const_cast<Cell&>(std::as_const(*this).GetMainCellReference(std::as_const(cell), isCellOverlay));
}

bool Grid::HasMultiSizeCellReferenceWithMultiSizeTile(const Cell& cell) const {
    if (!cell._isUnderOverlay) return cell.HasMultiSizeCellReference();
    for (const CellIndex index : cell._mainCells)
        if (index != NoCell && !_table[index].Is(CellState::Tnt)) return true;
    return false;
}

Grid::CellPointers Grid::ReferencedCells(const Cell& mainCell) {
    CellPointers cells;
    // ForgetLastTurn drops the reach, so the list is empty until the marks are refreshed.
    if (!mainCell._hasReach) return cells;
    const int stepX = mainCell._reachX < 0 ? -1 : 1;
    const int stepY = mainCell._reachY < 0 ? -1 : 1;
    for (int x = 0; x != mainCell._reachX + stepX; x += stepX)
        for (int y = 0; y != mainCell._reachY + stepY; y += stepY)
            if (Cell* cell = GetCell(mainCell.Coords() + Coords(x, y))) cells.Add(cell);
    return cells;
}

}  // namespace Zelk
