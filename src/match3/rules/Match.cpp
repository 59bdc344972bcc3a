/*
 * Works out which cells a match covers and where its special tile appears. GetCoords turns an
 * offset into a cell, along Direction for a line and by index for a square, and the lists, the
 * overlap test and the spawn cell are built on it. A square ignores Direction, and its Length must
 * not exceed 4, as SquareCoordsFromIndex throws beyond index 3. Nothing here changes the match or
 * the grid, but the longer GetSpawnCoord may take a draw from the random system.
 */
#include "match3/rules/Match.h"

#include "base/Error.h"

namespace Zelk {

using CardinalDirectionsHelper::AllStraight;
using CardinalDirectionsHelper::GoSingleCardinalDirection;

Coords Match::GetCoords(int offset) const {
    if (MatchType == Zelk::MatchType::Square) return MatchHelper::SquareCoordsFromIndex(offset, Start);
    return GoSingleCardinalDirection(Start, Direction, offset);
}

CoordsList Match::GetAllCoords() const {
    CoordsList coords;
    for (int i = 0; i < Length; ++i) coords.Add(GetCoords(i));
    return coords;
}

CoordsList Match::GetAllCoordsStartingInTheMiddle() const {
    if (MatchType == Zelk::MatchType::Square) return GetAllCoords();
    CoordsList coords;
    // Begins at offset Length - 3 and wraps round: 0 1 2 for a length of 3, 1 2 3 0 for 4, and 2 3
    // 4 0 1 for 5.
    for (int i = 0; i < Length; ++i) coords.Add(GetCoords((Length - 3 + i) % Length));
    return coords;
}

CellSet Match::GetCells() const {
    CellSet cells;
    if (MatchType == Zelk::MatchType::Square) {
        for (int i = 0; i < Length; ++i) cells.Add(GetCoords(i));
        return cells;
    }
    const Coords step = CardinalDirectionsHelper::ToXY(Direction);
    for (int i = 0; i < Length; ++i) cells.Add(Start + i * step);
    return cells;
}

bool Match::Contains(Coords coords) const {
    if (MatchType == Zelk::MatchType::Square) {
        const Coords offset = coords - Start;
        return offset.X >= 0 && offset.X <= 1 && offset.Y >= 0 && offset.Y <= 1;
    }
    for (int i = 0; i < Length; ++i)
        if (GetCoords(i) == coords) return true;
    return false;
}

bool Match::AnyOverlap(const Match& other) const {
    for (int i = 0; i < other.Length; ++i)
        if (Contains(other.GetCoords(i))) return true;
    return false;
}

bool Match::EdgeIntersect(const Match& other, Coords& coords) const {
    // An upright and a level line can only cross at the column of one and the row of the other. An
    // upright line from (4,0) and a level one from (2,1) meet at (4,1) if both are long enough.
    // The result is written even on failure, when it ends as zero.
    for (const Coords corner : {Coords(Start.X, other.Start.Y), Coords(other.Start.X, Start.Y)}) {
        coords = corner;
        if (Contains(corner) && other.Contains(corner)) return true;
    }
    coords = Coords::Zero;
    return false;
}

CardinalDirections Match::GetMatchAdjacentShape(Coords coords) const {
    // Starts with all four sides and strikes out those where the match goes on: the middle cell of
    // a level line keeps north and south.
    CardinalDirections shape = CardinalDirections::N_E_S_W;
    for (const CardinalDirections direction : AllStraight)
        if (Contains(GoSingleCardinalDirection(coords, direction))) shape &= ~direction;
    return shape;
}

void Match::GetMatchAdjacentCoords(CellSet& coords) const { coords = coords | GetCells().Neighbors(); }

Coords Match::GetSpawnCoord() const {
    if (MatchType == Zelk::MatchType::Square || Length > 5) return Start;
    // The middle of three, and the third cell of four or five.
    return GetCoords(Length == 3 ? 1 : 2);
}

Coords Match::GetSpawnCoord(const CoordsList& preferredCoords, const LastSettledTiles* lastSettled, const Grid& grid,
                            RandomSystem& random) const {
    CoordsList preferred;
    for (const Coords coords : preferredCoords)
        if (Contains(coords)) preferred.Add(coords);
    // A single candidate costs no draw, so the random sequence moves on only when there is a real
    // choice.
    if (preferred.Count() == 1) return preferred[0];
    if (preferred.Count() > 1) return preferred[random.Next(preferred.Count())];

    // The age is the outer loop, so the newest settled tile wins wherever it lies in the match.
    // Without a list this step is skipped.
    for (int age = 0; lastSettled && age < lastSettled->Count(); ++age)
        for (int i = 0; i < Length; ++i) {
            const Cell* cell = grid.GetCell(GetCoords(i));
            if (cell && cell->HasTile() && cell->Tile.Id == lastSettled->Newest(age)) return cell->Coords();
        }
    return GetSpawnCoord();
}

std::string Match::ToString() const {
    std::string text = "Match: ";
    for (const Coords coords : GetAllCoords()) text += coords.ToString() + ",";
    return text + " of kind " + base::ToText(Kind) + " of type " + base::ToText(MatchType);
}

namespace MatchHelper {

Coords SquareCoordsFromIndex(int index, Coords bottomLeft) {
    if (index < 0 || index > 3)
        throw base::BadCall("SquareCoordsFromIndex only supports [0,3] not " + std::to_string(index));
    // The low bit is the column and the high bit the row: 1 gives the cell to the east, 2 the one
    // above, 3 the one across.
    return bottomLeft + Coords(index & 1, index >> 1);
}

bool WillTileDieIfHit(const Tile& tile) {
    if (!tile.Exists()) return false;
    Tile probe = tile;
    probe.ReduceHitPoints();
    return probe.IsDead();
}

}  // namespace MatchHelper

}  // namespace Zelk
