/*
 * Carries out recorded changes to counters and marks on a grid. Each Apply looks its cell up again
 * by coordinates, because an action holds no pointers and can be applied to whichever grid it is
 * given. A missing cell ends the action without a change; the TNT and TukTuk counts also log it.
 */
#include "match3/rules/actions/CounterActions.h"

#include "base/Log.h"

#include <algorithm>

namespace Zelk {

void ActionReduceTntCount::Apply(Grid& grid) const {
    Cell* cell = grid.GetCell(TntCoords);
    if (!cell) {
        base::LogError("Cell not found at {}", Coords(TntCoords).ToString());
        return;
    }
    // Above zero only the number changes, and the mark and size stay. A count of 2 goes to 1, then
    // to 0, and the next call goes on to clear the cell.
    if (cell->TntCount > 0) {
        --cell->TntCount;
        return;
    }
    cell->Remove(CellState::Tnt);
    cell->TntCount = 0;
    cell->SizeX = cell->SizeY = 0;
    // Comes after the size is set to zero, so that the marks are worked out without the area that
    // the TNT covered.
    grid.RefreshMultiSizeMarks();
}

void ActionReduceTntCount::AddAffectedCoords(CellSet& coords) const {
    coords.Add(SourceCoords);
    // A size of 0 counts as 1, so the cell at TntCoords is included in any case. A size of 2 by 3
    // adds six cells, up to an offset of (1, 2). The sizes come from the action itself, as no grid
    // is at hand here.
    for (int x = 0; x < std::max<int>(SizeX, 1); ++x)
        for (int y = 0; y < std::max<int>(SizeY, 1); ++y) coords.Add(Coords(TntCoords) + Coords(x, y));
}

void ActionDefineTnt::Apply(Grid& grid) const {
    if (Cell* cell = grid.GetCell(Coords)) cell->TntKind = TntKind;
}

void ActionReduceTukTukCount::Apply(Grid& grid) const {
    Cell* cell = grid.GetCell(TuktukCoords);
    // The speciality is checked so that another tile standing there by now does not get a TukTuk
    // count. The count stops at zero: 1 becomes 0, and 0 stays 0.
    if (!cell)
        base::LogError("Cell not found at {}", Coords(TuktukCoords).ToString());
    else if (cell->Tile.Speciality == TileSpeciality::TukTuk)
        cell->Tile.SetParam(TileParamEnum::TukTukCount,
                            std::max(cell->Tile.GetParam(TileParamEnum::TukTukCount) - 1, 0));
}

void ActionReduceTicking::Apply(Grid& grid) const {
    Cell* cell = grid.GetCell(Start);
    // Takes off Count in one step, so 5 with a Count of 2 leaves 3. A cell without a tile is
    // passed over.
    if (cell && cell->HasTile())
        cell->Tile.SetParam(TileParamEnum::TickingCount, cell->Tile.GetParam(TileParamEnum::TickingCount) - Count);
}

void ActionUpdateFireworksCellState::Apply(Grid& grid) const {
    Cell* cell = grid.GetCell(Coords);
    if (!cell) return;
    // The flag works both ways, so the same type of action can set the mark or take it back, and
    // applying it twice gives the same state as once.
    if (IsCracked)
        cell->Add(CellState::IsCracked);
    else
        cell->Remove(CellState::IsCracked);
}

}  // namespace Zelk
