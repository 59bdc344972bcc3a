#pragma once

#include "match3/rules/search/MatchableKinds.h"

#include <algorithm>

namespace Zelk {

// Tries the swaps of a board without touching it. Whoever tries other colours on the same board sets them here.
class Swaps {
public:
    explicit Swaps(const Grid& grid) : _kinds(grid) {
        for (const Cell& cell : grid.Cells()) _parts[IndexOf(cell.Coords())] = PartOf(cell);
    }

    MatchableKinds& Kinds() { return _kinds; }
    const MatchableKinds& Kinds() const { return _kinds; }

    bool Matches(const Cell& first, const Cell& second, bool leaveOutColorBomb) {
        const uint8_t a = _parts[IndexOf(first.Coords())], b = _parts[IndexOf(second.Coords())];
        if (!(a & b & TakesPart) || !((a | b) & HasTile) || (leaveOutColorBomb && ((a | b) & IsColorBomb)))
            return false;
        if (((a | b) & HasWalls) && (first.HasWallTo(second.Coords()) || second.HasWallTo(first.Coords())))
            return false;
        _kinds.Swap(first.Coords(), second.Coords());
        const bool matches = _kinds.HasMatchThrough(first.Coords()) || _kinds.HasMatchThrough(second.Coords());
        _kinds.Swap(first.Coords(), second.Coords());
        return matches;
    }

    PossibleMove MakeMove(Coords first, Coords second) {
        PossibleMove move{.FirstCell = std::min(first, second), .SecondCell = std::max(first, second)};
        _kinds.Swap(first, second);
        for (const Coords coords : {first, second})
            _kinds.FindMatchesThrough(coords, [&](const Match& match) { move.Matches.AddOnce(match); });
        _kinds.Swap(first, second);
        return move;
    }

private:
    enum Part : uint8_t { TakesPart = 1, HasTile = 2, HasWalls = 4, IsColorBomb = 8 };

    static uint8_t PartOf(const Cell& cell) {
        if (!cell.IsBaseCellSwappable() || (cell.HasTile() && cell.Tile.IsAnyOf(TileState::NotSwappable))) return 0;
        int part = TakesPart;
        if (cell.HasTile()) part |= HasTile;
        if (cell.IsAnyOf(CellState::Wall | CellState::InvisibleWall | CellState::DestructibleWall)) part |= HasWalls;
        if (cell.Tile.Speciality == TileSpeciality::ColorBomb) part |= IsColorBomb;
        return static_cast<uint8_t>(part);
    }

    MatchableKinds _kinds;
    uint8_t _parts[MaxCells] = {};
};

// The parts of a search for moves, for those who try many colours on one board.
namespace SearchMatchesSystem {

// Adds to moves without a look at those that are there.
void SearchForMatchingSwaps(const Grid& grid, Swaps& swaps, Moves& moves);
bool HasMatchingSwap(const Grid& grid, Swaps& swaps, bool leaveOutColorBomb);
// Colours have no part in these.
void SearchForSpecialMoves(const Grid& grid, Moves& moves);
bool HasSpecialMove(const Grid& grid, bool leaveOutColorBomb);

}  // namespace SearchMatchesSystem

}  // namespace Zelk
