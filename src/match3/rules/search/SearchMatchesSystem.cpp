/*
 * Answers which matches lie on a board and which moves a player could make. Questions about
 * matches read the grid into a fresh MatchableKinds on each call, while swaps that would make a
 * match are judged by a Swaps object. Moves that set off specials are found separately, by looking
 * at the neighbours of a cell and letting CheckForSpecialMove name the combination. The searches
 * that fill a list append to it without clearing it, and those that only need a yes stop at the
 * first hit.
 */
#include "match3/rules/TileMapper.h"
#include "match3/rules/search/Swaps.h"

#include "base/Error.h"
#include <algorithm>

namespace Zelk {

// A square counts with its length of 4; a move without matches gives 0.
int PossibleMove::GetLongestMatchLength() const {
    int longest = 0;
    for (const Match& match : Matches) longest = std::max(longest, match.Length);
    return longest;
}

// Adds up lengths per colour, so a cell shared by two matches counts twice: a red row of 3
// crossing a red column of 3 gives 6, though only five cells match. Without coloured matches the
// result is 0.
int PossibleMove::GetMaxEqualMatchesLength() const {
    int lengths[static_cast<int>(TileKinds::COUNT)] = {};
    for (const Match& match : Matches)
        if (IsColored(match.Kind)) lengths[static_cast<int>(match.Kind)] += match.Length;
    return *std::max_element(std::begin(lengths), std::end(lengths));
}

CellSet PossibleMove::GetAllMatchedCoords() const {
    CellSet coords;
    for (const Match& match : Matches) coords = coords | match.GetCells();
    return coords;
}

// The two cells of the move are added even if no match covers them; for a double tap they are the
// same cell and count once.
CellSet PossibleMove::GetAllInvolvedCoords() const {
    CellSet coords = GetAllMatchedCoords();
    coords.Add(FirstCell);
    coords.Add(SecondCell);
    return coords;
}

// Throws for a cell that is not part of the move, and also for a double tap, since no step leads
// from a cell to itself.
CardinalDirections PossibleMove::GetMoveDirectionForTile(Coords coords) const {
    const Coords other = coords == Coords(FirstCell) ? SecondCell : FirstCell;
    for (const CardinalDirections direction : CardinalDirectionsHelper::AllStraight)
        if (HasCoord(coords) && CardinalDirectionsHelper::GoSingleCardinalDirection(coords, direction) == other)
            return direction;
    throw base::BadCall("GetMoveDirectionForTile: delta is wrong");
}

namespace SearchMatchesSystem {

// Every pair of neighbours is met once from its lower or left cell; specials look around.
static constexpr Coords UpAndRight[] = {{0, 1}, {1, 0}};
// With all four sides a pair is met from both its ends, so those who collect moves this way must
// drop duplicates.
static constexpr Coords Around[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};

// Both cells of a swap can lie in the same match, which would otherwise be listed twice.
static void AddOnce(Matches& matches, const Match& match) {
    if (std::find(matches.begin(), matches.end(), match) == matches.end()) matches.push_back(match);
}

void FindAllMatches(const Grid& grid, Matches& matches) { MatchableKinds(grid).FindAllMatches(matches); }

void FindMatchForCell(const Grid& grid, Coords coords, Matches& matches) {
    // The check comes first because MatchableKinds turns coordinates into an array index without
    // testing them.
    if (grid.Contains(coords))
        MatchableKinds(grid).FindMatchesThrough(coords, [&](const Match& match) { AddOnce(matches, match); });
}

void FindMatchesForCells(const Grid& grid, Coords first, Coords second, Matches& matches) {
    const MatchableKinds kinds(grid);
    for (const Coords coords : {first, second})
        if (grid.Contains(coords))
            kinds.FindMatchesThrough(coords, [&](const Match& match) { AddOnce(matches, match); });
}

bool AreNoMatches(const Grid& grid) { return !MatchableKinds(grid).HasAnyMatch(); }

// The smaller cell goes first, so a pair gives the same move from whichever end it is found.
// AddOnce depends on this.
static PossibleMove MakeMove(Coords first, Coords second, PossibleMoveType type) {
    return {.FirstCell = std::min(first, second), .SecondCell = std::max(first, second), .Type = type};
}

bool TryFindPossibleMoveBetweenCells(const Grid& grid, Coords first, Coords second, PossibleMove& move,
                                     bool leaveOutColorBomb) {
    const Cell* firstCell = grid.GetCell(first);
    const Cell* secondCell = grid.GetCell(second);
    Swaps swaps(grid);
    const bool matches = firstCell && secondCell && swaps.Matches(*firstCell, *secondCell, leaveOutColorBomb);
    // On failure the caller's move is overwritten with an empty one, so nothing from an earlier
    // call remains.
    move = matches ? swaps.MakeMove(first, second) : PossibleMove{};
    return matches;
}

// Tells whether swapping two tiles sets off a special, and which combination it is. The type is
// written in every case: it stays Simple when no combination fits, even if the answer is true
// because one of the tiles fires by itself.
bool CheckForSpecialMove(const Tile& tile, const Tile& otherTile, PossibleMoveType& type) {
    using enum TileSpeciality;
    type = PossibleMoveType::Simple;
    if (!tile.Exists() && !otherTile.Exists()) return false;
    const auto firesAlone = [](const Tile& lone) {
        return lone.IsAnyOf(TileState::TriggerByDTap) && lone.State != TileState::ColorBomb;
    };
    // One side is empty, so there is nothing to combine with and the remaining tile has to fire by
    // itself.
    if (!tile.Exists() || !otherTile.Exists()) {
        const Tile& lone = tile.Exists() ? tile : otherTile;
        return lone.IsAnyOf(TileState::TriggerByDTap) && lone.IsNoneOf(TileState::ArmorMod) &&
               !(tile.Exists() && tile.State == TileState::ColorBomb);
    }
    if (tile.IsAnyOf(TileState::NotSwappable) || otherTile.IsAnyOf(TileState::NotSwappable)) return false;

    // Putting the pair in a fixed order lets the switch describe each combination from one side
    // only.
    const bool isFirst = TileSpecialityHelper::TileSpecialityComparison(tile.Speciality, otherTile.Speciality);
    const TileSpeciality primary = isFirst ? tile.Speciality : otherTile.Speciality;
    const TileSpeciality secondary = isFirst ? otherTile.Speciality : tile.Speciality;
    const bool isPlain = secondary == None;
    const bool isLine = secondary == RowBreaker || secondary == ColumnBreaker;
    const auto is = [&](PossibleMoveType combination, bool fits) {
        if (fits) type = combination;
        return fits;
    };
    switch (primary) {
    case None:
        return false;
    case RowBreaker:
    case ColumnBreaker:
        // A row breaker with a column breaker ends here as LineBreaker. With a plain tile nothing
        // fits, the type stays Simple and the last line decides.
        if (is(PossibleMoveType::LineBreaker, isLine)) return true;
        break;
    case Bomb:
        if (is(PossibleMoveType::Bomb, isLine || secondary == Bomb)) return true;
        break;
    case ColorBomb:
        if (is(PossibleMoveType::ColorBomb, isPlain || TileSpecialityHelper::IsBoost(secondary))) return true;
        break;
    case Propeller:
        if (is(PossibleMoveType::Propeller, isPlain || TileSpecialityHelper::IsBoost(secondary))) return true;
        break;
    default:
        break;
    }
    // Reached when no combination fits: the swap still counts if either tile goes off by itself,
    // as a bomb swapped with a plain tile does when it has TriggerByDTap.
    return firesAlone(tile) || firesAlone(otherTile);
}

static bool CanTakePart(const Cell& cell) {
    return cell.IsBaseCellMatchable() && TileMapper::IsSpecialMatchable(cell.Tile);
}

static bool FiresWhenTapped(const Tile& tile) {
    return tile.IsAnyOf(TileState::TriggerByDTap) && tile.IsNoneOf(TileState::ArmorMod);
}

// Calls found(neighbour, type) for the swaps that set off specials, until it answers true.
template <class Function>
static bool ForSpecialSwaps(const Grid& grid, const Cell& cell, bool leaveOutColorBomb, Function found) {
    for (const Coords step : Around) {
        const Cell* other = grid.GetCell(cell.Coords() + step);
        // Two plain tiles set off nothing.
        if (!other || (cell.Tile.Speciality == TileSpeciality::None && other->Tile.Speciality == TileSpeciality::None))
            continue;
        // The neighbour must either be able to take the tile or hold one that can itself take
        // part.
        if (!other->IsBaseCellMatchable() || !cell.CanSwapWith(*other) ||
            (!other->CanAcceptTile() && !TileMapper::IsSpecialMatchable(other->Tile)))
            continue;
        // Only the neighbour is tested here; a caller that leaves out colour bombs has to skip
        // them as the starting cell itself.
        if (leaveOutColorBomb && other->Tile.Speciality == TileSpeciality::ColorBomb) continue;
        PossibleMoveType type;
        // The type is set by the check before found reads it.
        if (CheckForSpecialMove(cell.Tile, other->Tile, type) && found(*other, type)) return true;
    }
    return false;
}

static void AddOnce(Moves& moves, const PossibleMove& move) {
    if (std::find(moves.begin(), moves.end(), move) == moves.end()) moves.push_back(move);
}

void SearchForMatchingSwaps(const Grid& grid, Swaps& swaps, Moves& moves) {
    for (const Cell& cell : grid.Cells())
        for (const Coords step : UpAndRight) {
            const Cell* other = grid.GetCell(cell.Coords() + step);
            // No test for duplicates is needed, since the steps up and right meet each pair once.
            if (other && swaps.Matches(cell, *other, false))
                moves.push_back(swaps.MakeMove(cell.Coords(), other->Coords()));
        }
}

void SearchForSpecialMoves(const Grid& grid, Moves& moves) {
    for (const Cell& cell : grid.Cells()) {
        if (!CanTakePart(cell)) continue;
        ForSpecialSwaps(grid, cell, false, [&](const Cell& other, PossibleMoveType type) {
            AddOnce(moves, MakeMove(cell.Coords(), other.Coords(), type));
            // Answering false keeps the walk going, so all neighbours are collected and not just
            // the first.
            return false;
        });
        if (FiresWhenTapped(cell.Tile))
            AddOnce(moves, MakeMove(cell.Coords(), cell.Coords(), PossibleMoveType::DoubleTap));
    }
}

void SearchForAllPossibleMoves(const Grid& grid, Moves& moves) {
    Swaps swaps(grid);
    SearchForMatchingSwaps(grid, swaps, moves);
    SearchForSpecialMoves(grid, moves);
}

bool HasSpecialMove(const Grid& grid, bool leaveOutColorBomb) {
    for (const Cell& cell : grid.Cells()) {
        // This covers the cell itself, while ForSpecialSwaps covers its neighbours; together they
        // keep colour bombs out on both sides.
        if (!CanTakePart(cell) || (leaveOutColorBomb && cell.Tile.Speciality == TileSpeciality::ColorBomb)) continue;
        if (FiresWhenTapped(cell.Tile)) return true;
        // A special finds its neighbours itself.
        if (cell.Tile.Speciality != TileSpeciality::None &&
            ForSpecialSwaps(grid, cell, leaveOutColorBomb, [](const Cell&, PossibleMoveType) { return true; }))
            return true;
    }
    return false;
}

bool HasMatchingSwap(const Grid& grid, Swaps& swaps, bool leaveOutColorBomb) {
    for (const Cell& cell : grid.Cells()) {
        if (!cell.HasTile() || !cell.IsBaseCellMatchable()) continue;
        for (const Coords step : UpAndRight) {
            const Cell* other = grid.GetCell(cell.Coords() + step);
            if (other && swaps.Matches(cell, *other, leaveOutColorBomb)) return true;
        }
    }
    return false;
}

bool SearchForAnyPossibleMove(const Grid& grid, bool leaveOutColorBomb) {
    // Specials are tried first, so Swaps is set up only when none of them offers a move.
    if (HasSpecialMove(grid, leaveOutColorBomb)) return true;
    Swaps swaps(grid);
    return HasMatchingSwap(grid, swaps, leaveOutColorBomb);
}

bool AreAnyBoost(const Grid& grid) {
    // A booster counts only if its cell can be interacted with directly.
    for (const Cell& cell : grid.Cells())
        if (cell.HasTile() && cell.Tile.IsBoost() && cell.IsDirectlyInteractable()) return true;
    return false;
}

PlayerInput ToPlayerInput(const PossibleMove& move) {
    return move.Type == PossibleMoveType::DoubleTap ? PlayerInputDoubleTap(move.FirstCell)
                                                    : PlayerInputSwap(move.FirstCell, move.SecondCell);
}

}  // namespace SearchMatchesSystem

}  // namespace Zelk
