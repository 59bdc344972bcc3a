/*
 * Chooses the cells on which boosters are put before play and makes the inputs that create them.
 * GetInputForAutoBoost takes a list from GetAppropriateCells and uses up one cell after the other.
 * When the list is to be ordered, cells apart from all matching moves come first, then the cells
 * of moves, which PriorityTable sorts by how much would be lost there. Two random generators are
 * kept apart: order shuffles lists, random picks cells and directions.
 */
#include "match3/rules/search/AutoBoosterInputFactory.h"

#include "base/Error.h"
#include "base/Log.h"
#include "match3/rules/TileMapper.h"

#include <algorithm>

namespace Zelk::AutoBoosterInputFactory {

using enum AutoBoosterSettlePriorityType;

namespace {

// How much a booster on a cell would spoil, for the cells of possible moves.
class PriorityTable {
public:
    PriorityTable(const Grid& grid, const SimulationSettings& settings) : _grid(grid), _settings(settings) {}

    void AddMove(const PossibleMove& move);
    void LowerStrangers(const Match& match);
    // The least spoilt first.
    CoordsList GetCells(RandomSystem& order) const;

private:
    struct Entry {
        SmallCoords coords;
        int priority;
    };

    // A type without a setting counts 0, and Raise then makes no entry for it.
    int PriorityOf(AutoBoosterSettlePriorityType type) const {
        const int* priority = _settings.AutoBoosterPriorities.Find(type);
        return priority ? *priority : 0;
    }
    // Gives end() and not null when there is no entry, so compare with _entries.end().
    Entry* Find(Coords coords) {
        return std::find_if(_entries.begin(), _entries.end(),
                            [&](const Entry& entry) { return Coords(entry.coords) == coords; });
    }
    bool IsAppropriate(Coords coords) const {
        const Cell* cell = _grid.GetCell(coords);
        return cell && IsAppropriateCell(*cell);
    }
    void Raise(Coords coords, int priority);

    const Grid& _grid;
    const SimulationSettings& _settings;
    // One entry per cell at most, since Find is asked before each Add; so MaxCells is enough room.
    FixedList<Entry, MaxCells> _entries;
};

// The first rule that fits wins, so five in a row count as a colour bomb even where they cross
// another match. Only earlier matches are compared: of two crossing threes the first is a simple
// match and the second a bomb, and Raise keeps the higher priority for the cells they share.
AutoBoosterSettlePriorityType TypeOf(const PossibleMove& move, int place) {
    const Match& match = move.Matches[place];
    if (match.Length >= 5) return ColorBombFormationPriority;
    if (match.MatchType == MatchType::Square) return PropellerFormationPriority;
    for (int before = 0; before < place; ++before)
        if (match.AnyOverlap(move.Matches[before])) return BombFormationPriority;
    return match.Length == 3 ? SimpleMatchPriority : LineBreakerFormationPriority;
}

void PriorityTable::AddMove(const PossibleMove& move) {
    // A move without matches works by its power-ups. Its cells are entered even with priority 0,
    // and a cell that has an entry keeps it.
    if (move.Matches.IsEmpty())
        for (const Coords coords : move.GetAllInvolvedCoords())
            if (IsAppropriate(coords) && Find(coords) == _entries.end())
                _entries.Add({coords, PriorityOf(PowerUpMatchesPriority)});
    for (int place = 0; place < move.Matches.Count(); ++place) {
        const int priority = PriorityOf(TypeOf(move, place));
        // Both swapped cells count, though one of them may lie outside the match: a booster on
        // either would spoil the move.
        Raise(move.FirstCell, priority);
        Raise(move.SecondCell, priority);
        for (const Coords coords : move.Matches[place].GetAllCoords()) Raise(coords, priority);
    }
}

void PriorityTable::Raise(Coords coords, int priority) {
    if (priority <= 0 || !IsAppropriate(coords)) return;
    Entry* entry = Find(coords);
    if (entry == _entries.end())
        _entries.Add({coords, priority});
    else
        entry->priority = std::max(entry->priority, priority);
}

// Tiles that stand where a long match would come are no loss to it.
void PriorityTable::LowerStrangers(const Match& match) {
    // The swap brings the missing tile, so one cell of the match still holds another kind now. A
    // cell in several such matches is lowered for each, and may fall below zero.
    if (match.Length < 4) return;
    for (const Coords coords : match.GetAllCoords())
        if (Entry* entry = Find(coords); entry != _entries.end() && !_grid.IsKindAt(coords, match.Kind))
            entry->priority -= PriorityOf(SimpleTileWithinMatchPriority);
}

template <class List>
void Shuffle(List& list, RandomSystem& order) {
    // Goes from the back and swaps each place with one at or before it. Takes one number less from
    // order than there are elements, so the length of the list decides how far the generator moves
    // on.
    for (int count = list.Count(); count > 1; --count) std::swap(list[count - 1], list[order.Next(count)]);
}

CoordsList PriorityTable::GetCells(RandomSystem& order) const {
    // Works on a copy, so the table stays as it is. Shuffling first and then sorting stably leaves
    // cells of equal priority in random order.
    FixedList<Entry, MaxCells> entries = _entries;
    Shuffle(entries, order);
    std::stable_sort(entries.begin(), entries.end(),
                     [](const Entry& a, const Entry& b) { return a.priority < b.priority; });
    CoordsList cells;
    for (const Entry& entry : entries) cells.Add(entry.coords);
    return cells;
}

CoordsList GetCellsOfMoves(const Grid& grid, const SimulationSettings& settings, RandomSystem& order,
                           const SearchMatchesSystem::Moves& moves) {
    PriorityTable table(grid, settings);
    // All moves are added before anything is lowered; otherwise a later Raise could lift a lowered
    // cell again.
    for (const PossibleMove& move : moves) table.AddMove(move);
    for (const PossibleMove& move : moves)
        for (const Match& match : move.Matches) table.LowerStrangers(match);
    return table.GetCells(order);
}

}  // namespace

bool IsAppropriateCell(const Cell& cell) {
    return cell.HasTile() && cell.IsBaseCellMatchable() && TileMapper::IsMatchable(cell.Tile) &&
           cell.Tile.IsNoneOf(TileState::NotShufflable) && !cell.Tile.IsBoost() &&
           cell.Tile.Speciality != TileSpeciality::ColorCrate;
}

bool CanPlaceAllExtraBoosters(const Grid& grid, int count) {
    // Each cell that fits takes 1 off: 3 boosters and 5 such cells leave -2, which is enough. A
    // count of 0 always fits.
    for (const Cell& cell : grid.Cells()) count -= IsAppropriateCell(cell);
    return count <= 0;
}

CoordsList GetAppropriateCells(const Grid& grid, const SimulationSettings& settings, RandomSystem& order,
                               bool useSpecialCheck, bool ordered) {
    CoordsList appropriate, free;
    for (const Cell& cell : grid.Cells())
        if (IsAppropriateCell(cell)) appropriate.Add(cell.Coords());
    // Without either wish the cells come in the order of the grid, and the search for moves is
    // saved.
    if (!useSpecialCheck && !ordered) return appropriate;

    SearchMatchesSystem::Moves moves;
    SearchMatchesSystem::SearchForAllPossibleMoves(grid, moves);
    CellSet ofMoves;
    // Moves without matches are not counted here, so their cells may be among the free ones.
    for (const PossibleMove& move : moves)
        if (!move.Matches.IsEmpty()) ofMoves = ofMoves | move.GetAllInvolvedCoords();
    for (const Coords coords : appropriate)
        if (!ofMoves.Contains(coords)) free.Add(coords);
    // If every cell belongs to a move, all of them are offered rather than none.
    if (!ordered) return free.IsEmpty() ? appropriate : free;
    Shuffle(free, order);
    // AddOnce, because cells of moves without matches may be in the list already; they keep their
    // earlier place. With ordered set, useSpecialCheck changes nothing.
    for (const Coords coords : GetCellsOfMoves(grid, settings, order, moves)) free.AddOnce(coords);
    return free;
}

static PlayerInput CreateInput(const PendingBooster& booster, Coords coords, RandomSystem& random) {
    static constexpr BoosterItem LineBreaker = BoosterItem::CreateLineBreaker | BoosterItem::CreateLineBreakerButler;
    static constexpr BoosterItem Placeable = LineBreaker | BoosterItem::CreateBomb | BoosterItem::CreateColorBomb |
                                             BoosterItem::CreatePropeller | BoosterItem::CreateBombButler |
                                             BoosterItem::CreateColorBombButler | BoosterItem::CreatePropellerButler;
    if (!HasAny(booster.Item, Placeable))
        throw base::BadCall(base::ToText(booster.Item) + " boost can not be used as autoboost");
    PlayerInput input = PlayerInputItemSingleCell(booster.Item, coords);
    // Only line breakers get a direction: their own if they have one, else a random one. A number
    // is drawn only in that last case, so any change here shifts what random gives to the boosters
    // after it.
    if (HasAny(booster.Item, LineBreaker))
        input.Direction = booster.Direction      ? *booster.Direction
                          : random.Next() > 0.5f ? SimplifiedDirections::Horizontal
                                                 : SimplifiedDirections::Vertical;
    return input;
}

AutoBoostInputs GetInputForAutoBoost(std::span<const PendingBooster> boosters, const Grid& grid,
                                     const SimulationSettings& settings, RandomSystem& random, RandomSystem& order,
                                     bool useSpecialCheck, bool ordered) {
    AutoBoostInputs inputs;
    CoordsList cells = GetAppropriateCells(grid, settings, order, useSpecialCheck, ordered);
    if (cells.IsEmpty()) base::LogError("No enough cells found to put auto-boosters");
    // Ends when the cells run out, so there may be fewer inputs than boosters. Each input carries
    // the index of its booster, as skipped ones leave gaps.
    for (int index = 0; index < static_cast<int>(boosters.size()) && !cells.IsEmpty(); ++index) {
        Coords coords = boosters[index].Position;
        // A booster without a place gets the first cell of an ordered list, the one with the least
        // to lose, or else a random one.
        if (coords == Coords::OutOfGrid) coords = cells[ordered ? 0 : random.Next(cells.Count())];
        if (!grid.Contains(coords)) continue;
        // Taken off the list so that no later booster is given the same cell. A place that the
        // booster brings along only has to be in the grid and may be missing from the list.
        if (const int place = cells.IndexOf(coords); place >= 0) cells.RemoveAt(place);
        inputs.Add({index, CreateInput(boosters[index], coords, random)});
    }
    return inputs;
}

}  // namespace Zelk::AutoBoosterInputFactory
