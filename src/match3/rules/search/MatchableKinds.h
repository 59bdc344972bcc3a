#pragma once

#include "match3/rules/search/SearchMatchesSystem.h"

namespace Zelk {

// The colours of a board as matches see them: None where nothing can match, and a rim of None around it, so that a look
// past the edge needs no test. A search reads the board once and then works on this.
class MatchableKinds {
public:
    explicit MatchableKinds(const Grid& grid);

    uint8_t At(Coords c) const { return _kinds[PlaceOf(c)]; }
    void Set(Coords c, TileKinds kind) { _kinds[PlaceOf(c)] = static_cast<uint8_t>(kind); }
    void Swap(Coords a, Coords b) { std::swap(_kinds[PlaceOf(a)], _kinds[PlaceOf(b)]); }

    bool HasAnyMatch() const;
    // Adds rows, columns and squares, each from the south-west.
    void FindAllMatches(SearchMatchesSystem::Matches& matches) const;

    bool HasMatchThrough(Coords coords) const { return HasMatchAt(PlaceOf(coords)); }
    // Calls add(match) for the row, the column and the squares of one cell.
    template <class Function>
    void FindMatchesThrough(Coords coords, Function add) const;

private:
    // Two rows and columns of rim: a look goes two cells far.
    static constexpr int Stride = MaxDimensionX + 2;
    static constexpr int East = 1, North = Stride;
    static constexpr int PlaceOf(Coords c) { return (c.Y + 2) * Stride + c.X + 2; }

    // How many cells go on with the colour of a place.
    int RunFrom(int place, int step) const {
        int length = 0;
        while (_kinds[place + (length + 1) * step] == _kinds[place]) ++length;
        return length;
    }
    bool HasMatchAt(int place) const;
    bool IsSquareAt(int place) const {
        const uint8_t kind = _kinds[place];
        return kind != 0 && _kinds[place + East] == kind && _kinds[place + North] == kind &&
               _kinds[place + North + East] == kind;
    }
    Match SquareAt(Coords c) const {
        return {c, CardinalDirections::None, 4, static_cast<TileKinds>(At(c)), MatchType::Square};
    }
    void FindMatchesInLine(SearchMatchesSystem::Matches& matches, Coords start, CardinalDirections direction,
                           int size) const;

    int _width, _height;
    uint8_t _kinds[Stride * (MaxDimensionY + 4) + 4] = {};
};

template <class Function>
void MatchableKinds::FindMatchesThrough(Coords coords, Function add) const {
    const int place = PlaceOf(coords);
    const auto kind = static_cast<TileKinds>(_kinds[place]);
    if (kind == TileKinds::None) return;
    if (const int before = RunFrom(place, -East), length = before + 1 + RunFrom(place, East); length >= 3)
        add(Match{coords - Coords(before, 0), CardinalDirections::E, length, kind, MatchType::Normal});
    if (const int before = RunFrom(place, -North), length = before + 1 + RunFrom(place, North); length >= 3)
        add(Match{coords - Coords(0, before), CardinalDirections::N, length, kind, MatchType::Normal});
    for (const Coords offset : {Coords(0, 0), Coords(1, 0), Coords(0, 1), Coords(1, 1)})
        if (IsSquareAt(PlaceOf(coords - offset))) add(SquareAt(coords - offset));
}

}  // namespace Zelk
