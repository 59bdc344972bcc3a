/*
 * Gives colours to the open tiles of a board: those still undefined, or all shufflable ones for a
 * shuffle that keeps the number of each kind. Tiles are taken in board order; for each, a bag of
 * the kinds in use loses those that would make a match, and a draw picks from the rest. The kinds
 * stay in this object, where the tables for density and swaps follow each SetKind, until Apply
 * writes them to a grid.
 */
#include "match3/rules/assist/TileDefinition.h"

#include "match3/rules/TileMapper.h"

namespace Zelk {

TileDefinition::TileDefinition(const Grid& grid) : _grid(grid), _swaps(grid) {
    for (const Cell& cell : grid.Cells()) {
        if (IsColored(cell.Tile.Kind)) _colors[PlaceOf(cell.Coords())] = static_cast<uint8_t>(cell.Tile.Kind);
        if (!cell.IsShuffable()) continue;
        AddOpen(cell);
        _usedKinds.AddOnce(cell.Tile.Kind);
        ++_shuffled[static_cast<size_t>(cell.Tile.Kind)];
    }
}

TileDefinition::TileDefinition(const Grid& grid, const UsedKinds& usedKinds)
    : _grid(grid), _usedKinds(usedKinds), _swaps(grid) {
    for (const Cell& cell : grid.Cells()) {
        if (cell.Tile.Kind == TileKinds::Undefined)
            AddOpen(cell);
        else if (IsColored(cell.Tile.Kind))
            _colors[PlaceOf(cell.Coords())] = static_cast<uint8_t>(cell.Tile.Kind);
        // The count includes this cell's own tile if that is open. A TNT with two open tiles up to
        // here is drawn after tiles 0 and 1 and before tile 2. None is noted when there are no
        // kinds to draw from.
        if (cell.TntCount >= 1 && !IsColored(cell.TntKind) && !usedKinds.IsEmpty())
            _tnts.Add({cell.Coords(), _open.Count()});
    }
}

void TileDefinition::AddOpen(const Cell& cell) {
    _open.Add({cell.Coords(), cell.IsBaseCellMatchable() && cell.Tile.IsNoneOf(TileMapper::InTransitionNotMatchable),
               TileKinds::None});
}

void TileDefinition::SetKind(OpenTile& tile, TileKinds kind) {
    tile.kind = kind;
    _colors[PlaceOf(tile.coords)] = static_cast<uint8_t>(kind);
    // Tiles that can't match still count for density, but must stay out of the table that the
    // match and swap checks read.
    if (tile.isMatchable) _swaps.Kinds().Set(tile.coords, kind);
}

void TileDefinition::Reopen() {
    for (OpenTile& tile : _open) SetKind(tile, TileKinds::None);
}

void TileDefinition::Apply(Grid& grid) const {
    for (const OpenTile& tile : _open) grid.GetCell(tile.coords)->Tile.Kind = tile.kind;
}

bool TileDefinition::HasPossibleMove(bool leaveOutColorBomb) {
    return SearchMatchesSystem::HasSpecialMove(_grid, leaveOutColorBomb) ||
           SearchMatchesSystem::HasMatchingSwap(_grid, _swaps, leaveOutColorBomb);
}

void TileDefinition::RemoveTileKindsWithMatch(const OpenTile& tile) {
    const MatchableKinds& kinds = _swaps.Kinds();
    const Coords at = tile.coords;
    for (const Coords step : {Coords(1, 0), Coords(0, 1)}) {
        // Together the two steps find each run of three through this tile: with 3 3 on one side,
        // or a 3 on both, kind 3 leaves the bag.
        const uint8_t before = kinds.At(at - step), after = kinds.At(at + step);
        if (before == after || before == kinds.At(at - 2 * step)) _bag.Remove(before);
        if (after == kinds.At(at + 2 * step)) _bag.Remove(after);
    }
}

void TileDefinition::RemoveTileKindsWithMove(OpenTile& tile) {
    const Cell& cell = *_grid.GetCell(tile.coords);
    for (int place = _usedKinds.Count() - 1; place >= 0; --place) {
        if (!_bag.Contains(_usedKinds[place])) continue;
        // The kind is only on trial, for the swap checks to read. It is taken back after the loop,
        // and the caller sets the final one.
        SetKind(tile, _usedKinds[place]);
        for (const Coords step : {Coords(1, 0), Coords(0, -1), Coords(-1, 0), Coords(0, 1)})
            if (const Cell* other = _grid.GetCell(cell.Coords() + step); other && _swaps.Matches(cell, *other, true)) {
                _bag.Remove(static_cast<int>(_usedKinds[place]));
                break;
            }
    }
    SetKind(tile, TileKinds::None);
}

// Three columns wide, and down to two rows below.
KindCounts TileDefinition::CalculateDensity(Coords coords) const {
    KindCounts density{};
    for (int x = -1; x <= 1; ++x)
        for (int y = -2; y <= 0; ++y) ++density[_colors[PlaceOf(coords + Coords(x, y))]];
    // Place 0 gathers whatever has no colour, which must not weigh as a kind.
    density[0] = 0;
    return density;
}

template <class Choose>
void TileDefinition::DefineAll(RandomSystem& random, Choose choose) {
    const auto defineTnts = [&](int tilesBefore) {
        for (; _definedTnts < _tnts.Count() && _tnts[_definedTnts].tilesBefore == tilesBefore; ++_definedTnts)
            _tnts[_definedTnts].kind = _usedKinds[random.Next(_usedKinds.Count())];
    };
    Reopen();
    _bag.SetupUsed(_usedKinds);
    for (int place = 0; place < _open.Count(); ++place) {
        defineTnts(place);
        _bag.Reset();
        RemoveTileKindsWithMatch(_open[place]);
        SetKind(_open[place], choose(_open[place]));
    }
    defineTnts(_open.Count());
}

void TileDefinition::StandardDefine(RandomSystem& random, bool byDensity) {
    DefineAll(random, [&](const OpenTile& tile) {
        // When each kind would make a match, a match is accepted rather than leaving the bag with
        // nothing to draw.
        if (_bag.IsEmpty()) _bag.Reset();
        return byDensity ? _bag.GetRandomKindByDensity(random, CalculateDensity(tile.coords))
                         : _bag.GetRandomKind(random);
    });
}

void TileDefinition::MinimumDefine(RandomSystem& random) {
    DefineAll(random, [&](OpenTile& tile) {
        RemoveTileKindsWithMove(tile);
        // Avoiding moves is given up first: the bag is filled again without matches, and with
        // everything if that leaves nothing either.
        if (_bag.IsEmpty()) {
            _bag.Reset();
            RemoveTileKindsWithMatch(tile);
        }
        if (_bag.IsEmpty()) _bag.Reset();
        return _bag.GetRandomKindByDensity(random, CalculateDensity(tile.coords));
    });
}

void TileDefinition::ShuffleDefine(RandomSystem& random) {
    Reopen();
    KindCounts left = _shuffled;
    UsedKinds kinds = _usedKinds;
    _bag.SetupUsed(kinds);
    for (OpenTile& tile : _open) {
        _bag.Reset();
        RemoveTileKindsWithMatch(tile);
        if (_bag.IsEmpty()) _bag.Reset();
        const TileKinds kind = _bag.GetWeightedRandomKind(random, [](TileKinds) { return 1.0f; });
        SetKind(tile, kind);
        // These counts add up to the number of open tiles, so a kind can leave with its last tile
        // and the bag still has one for each tile to come.
        if (--left[static_cast<size_t>(kind)] > 0) continue;
        kinds.RemoveAt(kinds.IndexOf(kind));
        _bag.SetupUsed(kinds);
    }
}

}  // namespace Zelk
