/*
 * Makes chosen tiles stand out by moving the board's glass behind their cells, and remembers the
 * cells it touched so that Reset can bring the glass back to the front there. LeaveOnly and
 * Highlight raise the flag without which Reset does nothing, so a second Reset is harmless. The
 * outline goes straight to the board and shares none of this state.
 */
#include "match3/view/HighlightSystem.h"

#include "match3/view/GridController.h"

namespace Zelk {

void HighlightSystem::LeaveOnly(const CellSet& cells) {
    if (!_board.Floor().grid) return;
    _waitingForReset = true;
    _highlightedCoords = _board.Floor().grid->ExistingCells();
    for (const Coords cell : _highlightedCoords)
        cells.Contains(cell) ? _board.MoveGlassBehind(cell) : _board.MoveGlassToFront(cell);
}

void HighlightSystem::Highlight(const CellSet& targetCoords, float cycleTime, int cyclesCount) {
    const Grid* grid = _board.Floor().grid;
    if (!grid) return;
    _waitingForReset = true;
    // A union, since cells lit by an earlier call must also get their glass back in Reset.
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
