#pragma once

#include "match3/rules/Match.h"
#include "match3/rules/PlayerInput.h"

#include <vector>

namespace Zelk {

ENUM_OF(uint8_t, PossibleMoveType, Simple = 0, LineBreaker = 1, Bomb = 2, ColorBomb = 3, DoubleTap = 5, Propeller = 6)

// Something that the player can do. Two moves with the same cells are one move.
struct PossibleMove {
    SmallCoords FirstCell;   // the smaller of the two
    SmallCoords SecondCell;  // the same one for a double tap
    PossibleMoveType Type = PossibleMoveType::Simple;
    FixedList<Match, 12> Matches;  // of a simple move

    int GetLongestMatchLength() const;
    int GetMaxEqualMatchesLength() const;
    CellSet GetAllMatchedCoords() const;
    CellSet GetAllInvolvedCoords() const;
    bool HasCoord(SmallCoords coords) const { return coords == FirstCell || coords == SecondCell; }
    // Where the tile of one of the two cells goes. Throws BadCall for another cell, and for a double tap.
    CardinalDirections GetMoveDirectionForTile(Coords coords) const;
    friend bool operator==(const PossibleMove& a, const PossibleMove& b) {
        return a.FirstCell == b.FirstCell && a.SecondCell == b.SecondCell;
    }
};

// Matches and moves on a board, which stays as it is. Lists belong to the caller and keep their memory; what is found
// is added in the order of the search, each thing once.
namespace SearchMatchesSystem {

using Matches = std::vector<Match>;
using Moves = std::vector<PossibleMove>;

void FindAllMatches(const Grid& grid, Matches& matches);
void FindMatchForCell(const Grid& grid, Coords coords, Matches& matches);
void FindMatchesForCells(const Grid& grid, Coords first, Coords second, Matches& matches);
bool AreNoMatches(const Grid& grid);

void SearchForAllPossibleMoves(const Grid& grid, Moves& moves);
bool SearchForAnyPossibleMove(const Grid& grid, bool leaveOutColorBomb);
bool TryFindPossibleMoveBetweenCells(const Grid& grid, Coords first, Coords second, PossibleMove& move,
                                     bool leaveOutColorBomb);
// Whether a swap of two tiles sets off specials; either tile may be missing.
bool CheckForSpecialMove(const Tile& tile, const Tile& otherTile, PossibleMoveType& type);
bool AreAnyBoost(const Grid& grid);
PlayerInput ToPlayerInput(const PossibleMove& move);

}  // namespace SearchMatchesSystem

}  // namespace Zelk
