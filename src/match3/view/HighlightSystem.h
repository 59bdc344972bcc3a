#pragma once

#include "match3/rules/CellSet.h"

namespace Zelk {

class GridController;

// Singles out cells of the board: their tiles stay bright while the rest lies in the dark, or a line runs around them.
class HighlightSystem {
public:
    explicit HighlightSystem(GridController& board) : _board(board) {}

    // It is for the caller to dim the board.
    void LeaveOnly(const CellSet& cells);
    // These pulse, and the board is dimmed.
    void Highlight(const CellSet& targetCoords, float cycleTime, int cyclesCount);
    // Undoes both.
    void Reset();

    // The line has a life of its own. No cells leave it as it is.
    void HighlightCells(const CellSet& targetCoords);
    void ResetHighlightCells();

private:
    GridController& _board;
    CellSet _highlightedCoords;
    bool _waitingForReset = false;
};

}  // namespace Zelk
