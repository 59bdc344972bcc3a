#include "match3/view/HighlightSystem.h"

#include "match3/view/GridController.h"

namespace Zelk {

// What can be dug up counts for every booster.
static bool IsAvailable(const Grid& grid, const Cell& cell, BoosterItem item) {
    const auto takes = [&](const Cell& holder) {
        return !holder.HasMultiSizeCellReferenceWithCellOverlay() &&
               ((holder.HasTile() && holder.Tile.CheckApplicability(item, cell, grid)) ||
                holder.CanCellReceiveDirectDamage(DamageSource::UsableBoost, grid, BoosterItem::Shovel));
    };
    return takes(cell) || takes(grid.GetMainCellReference(cell, false));
}

void HighlightSystem::LeaveOnlyAvailableTo(BoosterItem boosterItem) {
    if (!_board.Floor().grid) return;
    Grid grid = *_board.Floor().grid;
    grid.RefrehsAllCellsMultisizeCaches();
    _waitingForReset = true;
    _highlightedCoords = grid.ExistingCells();
    for (const Cell& cell : grid.Cells()) {
        if (IsAvailable(grid, cell, boosterItem))
            _board.MoveGlassBehind(cell.Coords());
        else
            _board.MoveGlassToFront(cell.Coords());
    }
}

void HighlightSystem::Highlight(const CellSet& targetCoords, float cycleTime, int cyclesCount) {
    const Grid* grid = _board.Floor().grid;
    if (!grid) return;
    _waitingForReset = true;
    _highlightedCoords = _highlightedCoords | targetCoords;
    for (const Coords cell : targetCoords) {
        _board.MoveGlassBehind(cell);
        if (TileView* view = _board.Tiles().GetTileViewByCoord(*grid, cell))
            view->Animator.Play(TileGesture::Yoyo, {.seconds = cycleTime, .rounds = cyclesCount});
    }
    _board.DimBoard(true);
}

void HighlightSystem::Reset() {
    if (!std::exchange(_waitingForReset, false)) return;
    _board.DimBoard(false);
    for (const Coords cell : std::exchange(_highlightedCoords, {})) _board.MoveGlassToFront(cell);
    // They may have left their cells meanwhile.
    for (TileView* view : _board.Tiles().GetAllTileViews()) view->Animator.Stop(TileGesture::Yoyo);
}

void HighlightSystem::HighlightCells(const CellSet& targetCoords) {
    if (!targetCoords.IsEmpty()) _board.Outline(targetCoords);
}

void HighlightSystem::ResetHighlightCells() { _board.Outline({}); }

}  // namespace Zelk
