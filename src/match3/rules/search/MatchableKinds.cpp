/*
 * Finds rows, columns and squares of one colour on a flat copy of the board. The constructor fills
 * that copy from the grid, and the searches then read nothing else, so Set and Swap can try out a
 * change without touching the grid. The full search first asks the quick yes-or-no scan and gives
 * up at once on a board without matches.
 */
#include "match3/rules/search/MatchableKinds.h"

#include "match3/rules/M3Constants.h"
#include "match3/rules/TileMapper.h"

namespace Zelk {

MatchableKinds::MatchableKinds(const Grid& grid) : _width(grid.Width), _height(grid.Height) {
    for (const Cell& cell : grid.Cells())
        if (TileMapper::IsMatchable(cell.Tile) && cell.IsBaseCellMatchable())
            _kinds[PlaceOf(cell.Coords())] = static_cast<uint8_t>(cell.Tile.Kind);
}

bool MatchableKinds::HasAnyMatch() const {
    // The scan also runs over the rim between two rows, where the kind is 0 and is skipped.
    // Looking only east and north is enough, since a run or square is met at its south-west cell.
    for (int place = PlaceOf({0, 0}); place <= PlaceOf({_width - 1, _height - 1}); ++place) {
        const uint8_t kind = _kinds[place];
        if (kind == 0) continue;
        const bool goesEast = _kinds[place + East] == kind;
        const bool goesNorth = _kinds[place + North] == kind;
        if ((goesEast && _kinds[place + 2 * East] == kind) || (goesNorth && _kinds[place + 2 * North] == kind) ||
            (goesEast && goesNorth && _kinds[place + North + East] == kind))
            return true;
    }
    return false;
}

void MatchableKinds::FindMatchesInLine(SearchMatchesSystem::Matches& matches, Coords start,
                                       CardinalDirections direction, int size) const {
    const Coords step = CardinalDirectionsHelper::ToXY(direction);
    for (int i = 0; i < size;) {
        const Coords first = start + i * step;
        // An empty place counts as a step of one, because RunFrom would run on through the zeros
        // of the rim. Kinds 0 5 5 5 2 give steps of 1, 3 and 1, with one match of length 3 from
        // index 1.
        const int length = 1 + (At(first) == 0 ? 0 : RunFrom(PlaceOf(first), step.X * East + step.Y * North));
        if (length >= M3Constants::MinMatchLength)
            matches.push_back({first, direction, length, static_cast<TileKinds>(At(first)), MatchType::Normal});
        i += length;
    }
}

void MatchableKinds::FindAllMatches(SearchMatchesSystem::Matches& matches) const {
    if (!HasAnyMatch()) return;
    for (int y = 0; y < _height; ++y) FindMatchesInLine(matches, {0, y}, CardinalDirections::E, _width);
    for (int x = 0; x < _width; ++x) FindMatchesInLine(matches, {x, 0}, CardinalDirections::N, _height);
    for (int x = 0; x < _width; ++x)
        for (int y = 0; y < _height; ++y)
            if (IsSquareAt(PlaceOf({x, y}))) matches.push_back(SquareAt({x, y}));
}

bool MatchableKinds::HasMatchAt(int place) const {
    const uint8_t kind = _kinds[place];
    if (kind == 0) return false;
    const auto is = [&](int step) { return _kinds[place + step] == kind; };
    const bool east = is(East), west = is(-East), north = is(North), south = is(-North);
    // The place may be the end or the middle of a run, or any corner of a square, so every side is
    // tried.
    return (east && (west || is(2 * East))) || (west && is(-2 * East)) || (north && (south || is(2 * North))) ||
           (south && is(-2 * North)) || (north && ((east && is(North + East)) || (west && is(North - East)))) ||
           (south && ((east && is(East - North)) || (west && is(-East - North))));
}

}  // namespace Zelk
