/*
 * Finds ways to colour open tiles so that they match at once, and carries out the best few. Stage
 * goes over the tiles whose Kind is Undefined, and DetectLine and DetectSquare hand each possible
 * colouring to AddPut, which tries it on the real grid, notes what would match and takes the
 * colours back. The collected puts are then sorted, chosen greedily and coloured for good by
 * Apply. Undefined is what marks a tile as open throughout, so each trial must leave it behind.
 */
#include "match3/rules/assist/Automatches.h"

#include "match3/rules/TileMapper.h"
#include "match3/rules/search/MatchableKinds.h"
#include "match3/rules/turn/Turn.h"

#include <algorithm>

namespace Zelk {

CellSet Automatches::Stage(Turn& turn, int limit) {
    _puts.clear();
    if (limit < 1) return {};
    for (const Cell& cell : turn.grid.Cells())
        if (cell.Tile.Kind == TileKinds::Undefined) DetectPuts(turn, cell.Coords());
    // Puts that clear more of the assist's marks go first, and among equals those with the longer
    // matches.
    InsertionSort(_puts.begin(), _puts.end(), [](const Put& a, const Put& b) {
        return a.assistMarkers != b.assistMarkers ? a.assistMarkers > b.assistMarkers : a.totalLength > b.totalLength;
    });
    // Points into _puts, which therefore must not grow or be sorted from here on. AddPut stops at
    // MaxPuts, so this list has room for all of them.
    FixedList<const Put*, MaxPuts> chosen;
    for (const Put& put : _puts) {
        if (chosen.Count() == limit) break;
        // Greedy: a put that clashes with an earlier choice is passed over for good. With a limit
        // of 2 and B clashing with A, the order A, B, C gives A and C.
        if (std::all_of(chosen.begin(), chosen.end(), [&](const Put* other) { return put.CanStandBeside(*other); }))
            chosen.Add(&put);
    }
    CellSet colored;
    for (const Put* put : chosen) {
        Apply(turn, *put);
        for (const Coords coords : put->tiles) colored.Add(coords);
    }
    return colored;
}

bool Automatches::Put::CanStandBeside(const Put& other) const {
    // A shared open tile cannot take the colours of both puts.
    for (const Coords tile : tiles)
        if (other.tiles.Contains(tile)) return false;
    for (const Match& mine : matches)
        for (const Match& its : other.matches) {
            const Coords apart = mine.GetSpawnCoord() - its.GetSpawnCoord();
            // Diagonal neighbours count too: specials at (3, 4) and (4, 5) clash, those at (3, 4)
            // and (5, 4) do not. Matches of three are exempt.
            if (mine.Length != 3 && its.Length != 3 && std::abs(apart.X) <= 1 && std::abs(apart.Y) <= 1) return false;
        }
    return true;
}

void Automatches::DetectPuts(Turn& turn, Coords coords) {
    // The vertical pairs have to stay in front, because the top row leaves the loop at the first
    // horizontal one.
    static constexpr Coords ends[][2] = {{{0, -2}, {0, -1}}, {{0, 2}, {0, 1}}, {{0, -1}, {0, 1}},
                                         {{-2, 0}, {-1, 0}}, {{2, 0}, {1, 0}}, {{-1, 0}, {1, 0}}};
    for (const auto& [first, second] : ends) {
        // In the top row tiles are still on their way.
        if (first.X != 0 && coords.Y == turn.grid.Height - 1) break;
        DetectLine(turn, coords + first, coords + second, coords);
    }
    DetectSquare(turn, coords);
}

// Two others make a line with the tile; one of them may be open too.
void Automatches::DetectLine(Turn& turn, Coords first, Coords second, Coords coords) {
    const Cell* a = turn.grid.GetCell(first);
    const Cell* b = turn.grid.GetCell(second);
    if (!a || !b || !a->HasTile() || !b->HasTile()) return;
    const auto isOpen = [](const Cell* cell) { return cell->Tile.Kind == TileKinds::Undefined; };
    const auto isPlain = [](const Cell* cell) {
        return IsColored(cell->Tile.Kind) && cell->Tile.Speciality == TileSpeciality::None;
    };
    // The colour comes from a plain neighbour, so two open ones give no line, nor do two of
    // different colours.
    if (a->Tile.Kind == b->Tile.Kind && isPlain(a) && isPlain(b))
        AddPut(turn, {coords}, a->Tile.Kind);
    else if (isOpen(a) && isPlain(b))
        AddPut(turn, {coords, first}, b->Tile.Kind);
    else if (isOpen(b) && isPlain(a))
        AddPut(turn, {coords, second}, a->Tile.Kind);
}

// The first square around the tile that can get one colour.
void Automatches::DetectSquare(Turn& turn, Coords coords) {
    for (int corner = 0; corner < 4; ++corner) {
        // The tile is taken as each corner in turn. For corner 2 the other three are 3, 0 and 1,
        // counted from the bottom left.
        const Coords bottomLeft = coords - MatchHelper::SquareCoordsFromIndex(corner, Coords::Zero);
        FixedList<SmallCoords, 4> tiles{coords};
        TileKinds kind = TileKinds::Undefined;
        bool fits = true;
        for (int next = 1; next < 4 && fits; ++next) {
            const Cell* cell = turn.grid.GetCell(MatchHelper::SquareCoordsFromIndex((corner + next) % 4, bottomLeft));
            if (!cell || !cell->HasTile() || !cell->IsBaseCellMatchable())
                fits = false;
            else if (cell->Tile.Kind == TileKinds::Undefined)
                tiles.Add(cell->Coords());
            else if (!TileMapper::IsMatchable(cell->Tile) || (kind != TileKinds::Undefined && cell->Tile.Kind != kind))
                fits = false;
            else
                kind = cell->Tile.Kind;
        }
        if (!fits) continue;
        // All four are open, so the colour is drawn. The draw is spent even if AddPut then drops
        // the square as known, so the order of detection affects later random results.
        if (kind == TileKinds::Undefined) {
            const int place = turn.random.PlaceIn(turn.params.UsedKinds.Count());
            if (place < 0) return;
            kind = turn.params.UsedKinds[place];
        }
        return AddPut(turn, tiles, kind);
    }
}

void Automatches::AddPut(Turn& turn, const FixedList<SmallCoords, 4>& tiles, TileKinds kind) {
    if (_puts.size() == MaxPuts) return;
    const auto color = [&](TileKinds with) {
        for (const Coords coords : tiles) turn.grid.GetCell(coords)->Tile.Kind = with;
    };
    color(kind);
    Put put{.tiles = tiles, .kind = kind};
    // The search starts at tiles[0], which both callers fill with the tile under examination.
    MatchableKinds(turn.grid).FindMatchesThrough(tiles[0], [&](const Match& match) {
        put.matches.AddOnce(match);
        put.cells = put.cells | match.GetCells();
        put.totalLength += match.Length;
    });
    color(TileKinds::Undefined);
    put.assistMarkers = MatchHelper::CountAssistMarkers(turn.grid, put.matches);
    // The same cells turn up again from each open tile among them. The first put stays, even if a
    // later one has another colour.
    const bool isKnown =
        std::any_of(_puts.begin(), _puts.end(), [&](const Put& other) { return other.cells == put.cells; });
    if (!put.matches.IsEmpty() && !isKnown) _puts.push_back(put);
}

void Automatches::Apply(Turn& turn, const Put& put) {
    for (const Coords coords : put.tiles) {
        Tile& tile = turn.grid.GetCell(coords)->Tile;
        tile.Kind = put.kind;
        turn.OnTileKindDefined(tile.Id, tile.Kind);
    }
    // By this mark a match takes the assist's own marks off the board.
    for (const Coords coords : put.cells) {
        Tile& tile = turn.grid.GetCell(coords)->Tile;
        // Puts may share cells that were already coloured; the test keeps such a tile from getting
        // a second action.
        if (put.tiles.Contains(coords) || tile.IsAnyOf(TileState::AutomatchProduct)) continue;
        tile.Add(TileState::AutomatchProduct);
        turn.AddAction(ActionAddModifier{coords, Coords::OutOfGrid, tile.Id, TileState::AutomatchProduct});
    }
}

}  // namespace Zelk
