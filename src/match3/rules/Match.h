#pragma once

#include "match3/rules/Grid.h"

namespace Zelk {

ENUM_OF(uint8_t, MatchType, Normal, Square)

// The ids of the tiles that came to rest last. The newest decides where a match forms its special tile.
class LastSettledTiles {
public:
    static constexpr int Capacity = 50;

    void Enqueue(int tileId) { _ids[_total++ % Capacity] = tileId; }
    void Clear() { _total = 0; }
    int Count() const { return _total < Capacity ? _total : Capacity; }
    int Newest(int age) const { return _ids[(_total - 1 - age) % Capacity]; }

private:
    int _total = 0;
    int _ids[Capacity] = {};
};

// Tiles of one colour that go together: a line of three or more, or two by two. Its cells are Start and those after it
// in the order of GetCoords.
struct Match {
    Coords Start;  // west or bottom end of a line, south-west corner of a square
    CardinalDirections Direction = CardinalDirections::None;  // E or N for a line
    int Length = 0;
    TileKinds Kind = TileKinds::None;
    Zelk::MatchType MatchType = Zelk::MatchType::Normal;

    // A square ranks between a line of three and one of four.
    float DefaultPriority() const { return MatchType == Zelk::MatchType::Square ? 3.5f : static_cast<float>(Length); }
    Coords GetCoords(int offset) const;
    CoordsList GetAllCoords() const;
    CoordsList GetAllCoordsStartingInTheMiddle() const;
    CellSet GetCells() const;

    bool Contains(Coords coords) const;
    bool AnyOverlap(const Match& other) const;
    // Where two lines cross.
    bool EdgeIntersect(const Match& other, Coords& coords) const;
    SimplifiedDirections GetSimplifiedDirections() const {
        return CardinalDirectionsHelper::GetSimplifiedDirections(Direction);
    }
    // The straight directions in which the match does not go on from one of its cells.
    CardinalDirections GetMatchAdjacentShape(Coords coords) const;
    // Adds the straight neighbours of every cell, also those that belong to the match.
    void GetMatchAdjacentCoords(CellSet& coords) const;

    // Where the special tile of this match appears: on one of the preferred cells (drawn when there are several), else
    // on the tile that settled last, else near the middle.
    Coords GetSpawnCoord() const;
    Coords GetSpawnCoord(const CoordsList& preferredCoords, const LastSettledTiles* lastSettled, const Grid& grid,
                         RandomSystem& random) const;

    std::string ToString() const;
    // The colour does not count.
    friend bool operator==(const Match& a, const Match& b) {
        return a.Start == b.Start && a.Length == b.Length && a.Direction == b.Direction && a.MatchType == b.MatchType;
    }
};

namespace MatchHelper {

Coords SquareCoordsFromIndex(int index, Coords bottomLeft);
// The tile itself stays as it is.
bool WillTileDieIfHit(const Tile& tile);
// Counts a cell once for each match on it.
template <class Matches>
int CountAssistMarkers(const Grid& grid, const Matches& matches) {
    int count = 0;
    for (const Match& match : matches)
        for (const Coords coords : match.GetAllCoords())
            if (const Cell* cell = grid.GetCell(coords)) count += cell->Is(CellState::AssistMarker);
    return count;
}

}  // namespace MatchHelper

}  // namespace Zelk
