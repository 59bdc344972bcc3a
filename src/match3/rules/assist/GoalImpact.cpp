/*
 * Estimates which open-goal cells a move would hit, by tracing its matches and then its booster
 * over the board without playing it. What a hit reaches gathers in one set, which holds a cell
 * once however often it is hit. A hit that uses up a colour slot changes the lent board, so later
 * hits of the same move find it used; the old tiles are kept aside and put back before the answer
 * goes out. The free function at the end asks more simply whether a special could reach any goal
 * cell.
 */
#include "match3/rules/assist/GoalImpact.h"

#include "match3/rules/TileMapper.h"
#include "match3/rules/kinds/TileHit.h"

#include <cstdlib>

namespace Zelk {

static bool CanDamageCell(const Grid& grid, const Cell& cell, DamageSource source, TileKinds kind) {
    // A large tile is held by its main cell, so the other cells it covers are judged by that one.
    // On an empty cell the source plays no part: being open to either adjacent or direct damage is
    // enough.
    const Cell& main = grid.GetMainCellReference(cell, false);
    if (main.HasTile()) return main.Tile.CanBeDamagedBy(source, kind);
    return main.CanReceiveAdjacentDamageWhenCellIsEmpty() || main.CanReceiveDirectDamageWhenCellIsEmpty();
}

GoalImpact::GoalImpact(const Search& search, MechanicTargetingManager& targeting, const CellSet& goalCoords)
    : _search(search), _targeting(targeting), _goalCoords(goalCoords) {
    // The covered cells of a large tile are gathered too, because a match may touch one of them
    // without touching the main cell that goalCoords holds.
    for (const Cell& cell : search.grid.Cells())
        if (goalCoords.Contains(search.grid.GetMainCellReference(cell, false).Coords())) _goalCells.Add(cell.Coords());
}

CellSet GoalImpact::GetAffectedGoalCoords(const PossibleMove& move) {
    _affected = {};
    for (const Match& match : move.Matches) ApplyMatch(match);
    ApplyBooster(move);
    // Newest first, because one tile can be saved twice in a move: with slots A and B emptied in
    // turn, the second copy already lacks A, so the first copy has to be written last.
    for (auto changed = _changed.rbegin(); changed != _changed.rend(); ++changed)
        _search.grid.GetCell(changed->first)->Tile = changed->second;
    _changed.clear();
    return _affected;
}

// Its own cells, and those beside it.
void GoalImpact::ApplyMatch(const Match& match) {
    const CellSet cells = match.GetCells();
    for (const Coords coords : cells.Neighbors() & _goalCells) {
        Cell& main = _search.grid.GetMainCellReference(*_search.grid.GetCell(coords), false);
        if (cells.Contains(coords)) {
            // Under the match itself, a background is enough when a tile stands there; without one
            // the tile has to take match damage. An empty cell needs both the background and its
            // openness to direct damage.
            const bool hasBackground = main.BackgroundCount > 0;
            if (main.HasTile() ? hasBackground || main.Tile.CanBeDamagedBy(DamageSource::Match, match.Kind)
                               : hasBackground && main.CanReceiveDirectDamageWhenCellIsEmpty())
                _affected.Add(coords);
        } else if (main.HasTile() ? main.Tile.CanBeDamagedBy(DamageSource::Adjacent, match.Kind)
                                  : main.CanReceiveAdjacentDamageWhenCellIsEmpty()) {
            EmptySlot(main, match.Kind);
            _affected.Add(coords);
        }
    }
}

// Hits

bool GoalImpact::TryDamage(Coords coords, DamageSource source, TileKinds kind) {
    Cell* cell = _search.grid.GetCell(coords);
    // The null check lets callers pass coordinates beyond the edge, as ApplyCross does near a
    // border. The result tells ApplyColorBombMove whether to go on to the neighbours.
    if (!cell || !_goalCoords.Contains(coords) || !CanDamageCell(_search.grid, *cell, source, kind)) return false;
    EmptySlot(*cell, kind);
    _affected.Add(coords);
    return true;
}

// Some tiles take each colour only so many times.
void GoalImpact::EmptySlot(Cell& cell, TileKinds kind) {
    const bool isSoda = cell.Tile.Speciality == TileSpeciality::Soda;
    if (!isSoda && cell.Tile.Speciality != TileSpeciality::DynamiteBox) return;
    const TileParamEnum slots = isSoda ? TileParamEnum::SodaColors : TileParamEnum::DynamiteBoxColors;
    const TileParamEnum count = isSoda ? TileParamEnum::SodaBottlesCount : TileParamEnum::DynamiteSticksCount;
    const int colors = cell.Tile.GetParam(slots);
    for (int slot = 0; slot < (isSoda ? ColorSlots::SodaBottles : ColorSlots::DynamiteSticks); ++slot) {
        // One hit takes one slot, even if several hold the colour: from red, blue, red with a
        // count of 3, a red hit leaves empty, blue, red and a count of 2.
        if (ColorSlots::Get(colors, slot) != ColorSlots::Encode(kind)) continue;
        _changed.emplace_back(cell.Coords(), cell.Tile);
        cell.Tile.SetParam(slots, ColorSlots::Set(colors, slot, 0));
        cell.Tile.SetParam(count, cell.Tile.GetParam(count) - 1);
        return;
    }
}

void GoalImpact::ApplyPropeller(Coords center) {
    TryDamage(center, DamageSource::Propeller);
    for (const Cell* beside : _search.grid.GetAdjacentCells(center))
        TryDamage(beside->Coords(), DamageSource::Propeller);
}

// Reach 0 sweeps one row and one column, reach 1 three of each. On a 9 by 9 board with the centre
// off the edge, reach 1 makes 54 tries on 45 cells, as the nine in the middle are tried both ways.
void GoalImpact::ApplyCross(Coords center, int reach) {
    for (int x = 0; x < _search.grid.Width; ++x)
        for (int y = center.Y - reach; y <= center.Y + reach; ++y) TryDamage({x, y}, DamageSource::LineBreakerArrowHor);
    for (int x = center.X - reach; x <= center.X + reach; ++x)
        for (int y = 0; y < _search.grid.Height; ++y) TryDamage({x, y}, DamageSource::LineBreakerArrowVer);
}

void GoalImpact::ApplySquare(Coords center) {
    for (const Cell* cell : _search.grid.GetCellsInSquare(center, 5)) TryDamage(cell->Coords(), DamageSource::Bomb);
}

void GoalImpact::ApplyLine(TileSpeciality speciality, Coords coords) {
    if (speciality == TileSpeciality::RowBreaker)
        for (int x = 0; x < _search.grid.Width; ++x) TryDamage({x, coords.Y}, DamageSource::LineBreakerArrowHor);
    else
        for (int y = 0; y < _search.grid.Height; ++y) TryDamage({coords.X, y}, DamageSource::LineBreakerArrowVer);
}

void GoalImpact::ApplyFullGrid() {
    // TryDamage turns down cells outside the goals anyway, so walking the goal cells answers for
    // the whole board.
    for (const Coords coords : _goalCoords) TryDamage(coords, DamageSource::MultiBomb);
}

// No target gives OutOfGrid instead of null, so callers can pass the result straight to ApplyLine
// or ApplySquare.
Coords GoalImpact::GetComboTarget(TileSpeciality carried) {
    const Cell* target = _targeting.SelectComboTarget(_search, DamageSource::PropellerCombo, carried, {});
    return target ? target->Coords() : Coords::OutOfGrid;
}

// Boosters

static PossibleMoveType TypeOf(TileSpeciality speciality) {
    switch (speciality) {
    case TileSpeciality::RowBreaker:
    case TileSpeciality::ColumnBreaker:
        return PossibleMoveType::LineBreaker;
    case TileSpeciality::Bomb:
        return PossibleMoveType::Bomb;
    case TileSpeciality::ColorBomb:
        return PossibleMoveType::ColorBomb;
    case TileSpeciality::Propeller:
        return PossibleMoveType::Propeller;
    default:
        return PossibleMoveType::Simple;
    }
}

void GoalImpact::ApplyBooster(const PossibleMove& move) {
    Cell& first = *_search.grid.GetCell(move.FirstCell);
    Cell& second = *_search.grid.GetCell(move.SecondCell);
    const bool isTap = move.Type == PossibleMoveType::DoubleTap;
    const PossibleMoveType type = isTap ? TypeOf(first.Tile.Speciality) : move.Type;
    // The partner: what is not of the move's own type, or the same again.
    TileSpeciality with = TileSpeciality::None;
    // A LineBreaker move with a row breaker first gives Bomb when a bomb is second, and
    // ColumnBreaker when a column breaker is. A Bomb move with a plain tile first gives None, as
    // TypeOf makes that tile Simple.
    if (!isTap && first.HasTile() && second.HasTile())
        with = TypeOf(first.Tile.Speciality) == type ? second.Tile.Speciality : first.Tile.Speciality;
    switch (type) {
    case PossibleMoveType::LineBreaker:
        return ApplyLineBreakerMove(second, with);
    case PossibleMoveType::Bomb:
        return ApplyBombMove(second, with);
    case PossibleMoveType::ColorBomb:
        return isTap ? void() : ApplyColorBombMove(first, second, with);
    case PossibleMoveType::Propeller:
        return ApplyPropellerMove(first, second, with);
    case PossibleMoveType::Simple:
    case PossibleMoveType::DoubleTap:
        return;
    }
}

void GoalImpact::ApplyLineBreakerMove(Cell& second, TileSpeciality with) {
    if (IsLineBreaker(with)) return ApplyCross(second.Coords(), 0);
    if (with == TileSpeciality::Bomb) return ApplyCross(second.Coords(), 1);
    if (with == TileSpeciality::ColorBomb) return ApplyFullGrid();
    if (with != TileSpeciality::Propeller) return ApplyLine(second.Tile.Speciality, second.Coords());
    ApplyPropeller(second.Coords());
    ApplyLine(second.Tile.Speciality, GetComboTarget(TileSpeciality::Propeller));
}

void GoalImpact::ApplyBombMove(Cell& second, TileSpeciality with) {
    if (IsLineBreaker(with)) return ApplyCross(second.Coords(), 1);
    if (with == TileSpeciality::Bomb || with == TileSpeciality::ColorBomb) return ApplyFullGrid();
    if (with != TileSpeciality::Propeller) return ApplySquare(second.Coords());
    ApplyPropeller(second.Coords());
    ApplySquare(GetComboTarget(TileSpeciality::Propeller));
}

void GoalImpact::ApplyColorBombMove(Cell& first, Cell& second, TileSpeciality with) {
    TryDamage(first.Coords(), DamageSource::RemoveColorTiles);
    if (TileSpecialityHelper::IsBoost(with)) return ApplyFullGrid();
    const Tile& partner = second.Tile.Speciality == TileSpeciality::ColorBomb ? first.Tile : second.Tile;
    const TileKinds kind = partner.Kind;
    for (const Cell& cell : _search.grid.Cells())
        if (cell.IsTileKind(kind) && TryDamage(cell.Coords(), DamageSource::RemoveColorTiles, kind))
            for (const Cell* beside : _search.grid.GetAdjacentCells(cell.Coords()))
                TryDamage(beside->Coords(), DamageSource::AdjacentFromBoost, kind);
}

void GoalImpact::ApplyPropellerMove(Cell& first, Cell& second, TileSpeciality with) {
    const auto land = [&](const Cell& from, DamageSource source) {
        // The targeting is asked about a propeller in both cases; the given source decides how the
        // chosen cell is checked for damage.
        if (const Cell* target = _targeting.SelectTarget(_search, DamageSource::Propeller, from.Coords()))
            TryDamage(target->Coords(), source);
    };
    ApplyPropeller(first.Coords());
    if (IsLineBreaker(with)) return ApplyLine(second.Tile.Speciality, GetComboTarget(with));
    if (with == TileSpeciality::Bomb) return ApplySquare(GetComboTarget(with));
    if (with == TileSpeciality::ColorBomb) return ApplyFullGrid();
    if (with != TileSpeciality::Propeller) return land(first, DamageSource::Propeller);
    ApplyPropeller(second.Coords());
    // Each flight chooses after the slots that the one before emptied. Should two of them pick the
    // same cell, the set still holds it once.
    for (int flight = 0; flight < 3; ++flight) land(second, DamageSource::PropellerCombo);
}

// The reach of a special

bool CanAffectGoalCoords(const Match& match, TileSpeciality special, const Grid& grid, const CellSet& goalCoords) {
    const Coords spawn = match.GetSpawnCoord();
    const auto reaches = [&](DamageSource source, auto isInReach) {
        for (const Coords coords : goalCoords)
            if (const Cell* cell = grid.GetCell(coords);
                cell && isInReach(coords - spawn) && CanDamageCell(grid, *cell, source, match.Kind))
                return true;
        return false;
    };
    switch (special) {
    case TileSpeciality::RowBreaker:
        // One row to either side counts too: with the spawn in row 4, goals in rows 3 to 5 are in
        // reach.
        return reaches(DamageSource::LineBreakerArrowHor, [](Coords offset) { return std::abs(offset.Y) <= 1; });
    case TileSpeciality::ColumnBreaker:
        return reaches(DamageSource::LineBreakerArrowVer, [](Coords offset) { return std::abs(offset.X) <= 1; });
    case TileSpeciality::Bomb:
        return reaches(DamageSource::Bomb,
                       [](Coords offset) { return std::abs(offset.X) <= 3 && std::abs(offset.Y) <= 3; });
    case TileSpeciality::ColorBomb: {
        // It will be swapped with one of the colours around.
        uint32_t kinds = 0;
        // One bit for each kind seen, the spawn cell included: kinds 1 and 3 give 2 | 8 = 10, and
        // a goal tile of kind 3 passes because 10 >> 3 & 1 is 1. Kind values must stay below 32
        // for this.
        for (int x = -1; x <= 1; ++x)
            for (int y = -1; y <= 1; ++y)
                if (const Cell* cell = grid.GetCell(spawn + Coords(x, y)); cell && TileMapper::IsMatchable(cell->Tile))
                    kinds |= 1u << static_cast<int>(cell->Tile.Kind);
        for (const Coords coords : goalCoords)
            if (const Cell* cell = grid.GetCell(coords);
                cell && cell->HasTile() && IsColored(cell->Tile.Kind) &&
                (kinds >> static_cast<int>(cell->Tile.Kind) & 1) &&
                CanDamageCell(grid, *cell, DamageSource::RemoveColorTiles, cell->Tile.Kind))
                return true;
        return false;
    }
    // For other specials no reach is worked out, and the answer is yes even when goalCoords is
    // empty.
    default:
        return true;
    }
}

}  // namespace Zelk
