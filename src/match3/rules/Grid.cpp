/*
 * Keeps a board in three parts that must agree: _table holds the cells by position, _existing says
 * which positions are in use, and _order with _count lists their indices in the order that walks
 * follow. AddCell and RemoveCell change all three together, while the two sorts rebuild only the
 * list from _existing. Queries go through GetCell or Cells(), so they skip holes. The copies for a
 * new turn or a shuffle begin as exact ones and then drop what the last turn left.
 */
#include "match3/rules/Grid.h"

#include "base/Error.h"
#include "match3/rules/TileMapper.h"

#include <algorithm>
#include <utility>

namespace Zelk {

// Sizes above the maximum are cut down to it, as the storage is fixed. No cell exists until
// AddCell puts one in.
Grid::Grid(int width, int height, int tilesSpawnedCount)
    : Width(std::min(width, MaxDimensionX)),
      Height(std::min(height, MaxDimensionY)),
      TilesSpawnedCount(tilesSpawnedCount) {}

Cell& Grid::AddCell(const Cell& cell) {
    const Coords coords = cell.Coords();
    // Both checks come before the first write, so a refused cell leaves the board as it was.
    if (!IsOnTable(coords)) throw base::BadData("Cell off the board: " + coords.ToString());
    if (Contains(coords)) throw base::BadData("Two cells at " + coords.ToString());
    const CellIndex index = IndexOf(coords);
    _existing.Add(coords);
    // The new cell goes to the end of the list whatever its position; SortCells brings back the
    // row order.
    _order[_count++] = index;
    return _table[index] = cell;
}

void Grid::RemoveCell(Coords coords) {
    if (!Contains(coords)) return;
    // The end uses the old count, which then drops by one. Closing the gap keeps the order of the
    // rest: removing 7 from 4, 7, 9 leaves 4, 9.
    const auto end = _order.begin() + _count--;
    std::copy(std::find(_order.begin(), end, IndexOf(coords)) + 1, end,
              std::find(_order.begin(), end, IndexOf(coords)));
    _existing.Remove(coords);
    _table[IndexOf(coords)] = {};
}

void Grid::SortCells() {
    int place = 0;
    for (const Coords coords : _existing) _order[place++] = IndexOf(coords);
}

// Cells with a SpecialOrder of 0 go straight into the list; the others wait and are appended when
// the row changes. If only B of A, B, C has order 0, the row becomes B, A, C.
void Grid::SortCellsForSettling() {
    CellIndex others[MaxDimensionX];
    int place = 0;
    int waiting = 0;
    int row = 0;
    const auto endRow = [&] {
        place = static_cast<int>(std::copy(others, others + waiting, _order.begin() + place) - _order.begin());
        waiting = 0;
    };
    for (const Coords coords : _existing) {
        if (coords.Y != row) endRow();
        row = coords.Y;
        const CellIndex index = IndexOf(coords);
        (_table[index].SpecialOrder() == 0 ? _order[place++] : others[waiting++]) = index;
    }
    // No row change follows the last row, so its waiting cells are written here.
    endRow();
}

Grid::CellPointers Grid::GetCellsInRandomOrder(RandomSystem& random) {
    CellPointers cells;
    for (Cell& cell : Cells()) cells.Add(&cell);
    random.DeterministicShuffle(cells, cells.Count());
    return cells;
}

Grid::CellPointers Grid::GetAdjacentCells(Coords coords) {
    CellPointers cells;
    Coords step(1, 0);
    for (int i = 0; i < 4; ++i, step = step.Perp())
        if (Cell* cell = GetCell(coords + step)) cells.Add(cell);
    return cells;
}

Grid::CellPointers Grid::GetCellsInRow(int y) {
    CellPointers cells;
    for (int x = 0; x < Width; ++x)
        if (Cell* cell = GetCell({x, y})) cells.Add(cell);
    return cells;
}

Grid::CellPointers Grid::GetCellsInColl(int x) {
    CellPointers cells;
    for (int y = 0; y < Height; ++y)
        if (Cell* cell = GetCell({x, y})) cells.Add(cell);
    return cells;
}

Grid::CellPointers Grid::GetCellsInSquare(Coords coords, int side) {
    CellPointers cells;
    const int half = side / 2;
    for (int x = coords.X - half; x <= coords.X + half; ++x)
        for (int y = coords.Y - half; y <= coords.Y + half; ++y)
            if (Cell* cell = GetCell({x, y})) cells.Add(cell);
    return cells;
}

const Cell* Grid::FindCellByTileId(int tileId) const {
    for (const Cell& cell : Cells())
        if (cell.HasTile() && cell.Tile.Id == tileId) return &cell;
    return nullptr;
}

Cell* Grid::FindCellByTileId(int tileId) { return const_cast<Cell*>(std::as_const(*this).FindCellByTileId(tileId)); }

bool Grid::HasAnyUndefinedTile() const {
    return IsAnyTile([](const Tile& tile) { return tile.Kind == TileKinds::Undefined; });
}

bool Grid::HasAnyDefinedTile() const {
    return IsAnyTile([](const Tile& tile) { return tile.Kind != TileKinds::Undefined; });
}

bool Grid::HasDropItems() const {
    for (const Cell& cell : Cells())
        if (cell.Is(CellState::Despawner) || cell.Tile.Speciality == TileSpeciality::DropItem) return true;
    return false;
}

bool Grid::HasSpecAt(Coords coords, TileSpeciality speciality) const {
    const Cell* cell = GetCell(coords);
    return cell && cell->HasTile() && cell->Tile.Speciality == speciality;
}

bool Grid::IsKindAt(Coords coords, TileKinds kind) const {
    const Cell* cell = GetCell(coords);
    return cell && cell->IsTileKind(kind);
}

bool Grid::HasStateAt(Coords coords, TileState state) const {
    const Cell* cell = GetCell(coords);
    return cell && cell->HasTile() && cell->Tile.IsAnyOf(state);
}

bool Grid::IsSameKind(Coords first, Coords second, TileKinds& kind) const {
    const Cell* cell = GetCell(first);
    const bool same = cell && cell->HasTile() && IsKindAt(second, cell->Tile.Kind);
    // The output is written on failure too, so an older value never survives.
    kind = same ? cell->Tile.Kind : TileKinds::None;
    return same;
}

FixedList<TileKinds, 8> Grid::GetTopTileKinds(bool checkIfColorBombTargetable) const {
    // Kinds numbered above COUNT share the last slot, which keeps the index inside the array.
    int counts[static_cast<int>(TileKinds::COUNT) + 1] = {};
    for (const Cell& cell : Cells())
        if (checkIfColorBombTargetable ? cell.IsColorBombTargetable() : TileMapper::IsSimple(cell.Tile))
            ++counts[std::min(static_cast<int>(cell.Tile.Kind), static_cast<int>(TileKinds::COUNT))];
    FixedList<TileKinds, 8> kinds;
    for (;;) {
        // The first of equal counts wins, so the lower kind comes first; zeroing it lets the next
        // round find the runner-up. Counts of 3, 5 and 3 for kinds 1, 2 and 4 give 2, 1, 4.
        const auto most = std::max_element(std::begin(counts), std::end(counts));
        if (*most == 0) return kinds;
        kinds.Add(static_cast<TileKinds>(most - counts));
        *most = 0;
    }
}

BoardPoint Grid::GetCenterVec2() const {
    // Halfway between the first and last cells of the list, so it depends on the current order and
    // needs at least one cell. From (0, 0) and (8, 7) comes (4, 3.5).
    const Coords both = CellAt(0).Coords() + CellAt(_count - 1).Coords();
    return {static_cast<float>(both.X) / 2, static_cast<float>(both.Y) / 2};
}

Grid Grid::Clone() const {
    Grid copy = *this;
    copy.ForgetLastTurn();
    return copy;
}

void Grid::ForgetLastTurn() {
    IsSandDestroyed = false;
    for (Cell& cell : Cells()) {
        if (cell.Tile.Speciality != TileSpeciality::None) cell.Tile.RefillParams();
        cell.HitSourceUid = Cell::NoHitSource;
        cell.CellDir = CellDir::SE;
        cell._hasReach = false;
        if (cell.HasMultiSizeCellReference()) cell.ClearMultiSizeCellsReferences();
    }
}

Grid Grid::CloneIntoUndefinedShuffleable() const {
    Grid copy = Clone();
    // Both boards have the same list, so a place means the same cell in each. The test and the
    // tile come from this board; in the copy, Clone has already cleared marks and refilled
    // parameters.
    for (int place = 0; place < _count; ++place)
        if (CellAt(place).IsShuffable()) copy.CellAt(place).Tile = CellAt(place).Tile.CloneIntoUndefined();
    copy._rewardCounts = {};
    copy.RefreshMultiSizeMarks();
    return copy;
}

bool Grid::LooksLike(const Grid& other) const {
    if (_existing != other._existing) return false;
    for (const Coords coords : _existing)
        if (!GetCell(coords)->LooksLike(*other.GetCell(coords))) return false;
    return true;
}

std::string Grid::FirstDifference(const Grid& other) const {
    if (Width != other.Width || Height != other.Height) return "the size";
    if (_existing != other._existing) return "the shape";
    if (_rewardCounts != other._rewardCounts) return "the counts of slot machine rewards";
    // The shapes are equal by now, so neither pointer can be null. List order and IsSandDestroyed
    // are not compared.
    for (const Coords coords : _existing)
        if (const Cell &mine = *GetCell(coords), &its = *other.GetCell(coords); !mine.IsSameAs(its))
            return mine.ToString() + " and " + its.ToString();
    if (TilesSpawnedCount != other.TilesSpawnedCount) return "the number of tiles made";
    return {};
}

}  // namespace Zelk
