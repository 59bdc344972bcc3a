#pragma once

#include "match3/rules/Cell.h"
#include "match3/rules/Random.h"

#include <array>

namespace Zelk {

// The board: a plain value without pointers, copied in one block.
//
// A copy is exact; Clone() is the copy on which a new turn starts. Pointers to cells are for the moment: nothing keeps
// one after the board has been copied or left; moves, hits and recorded actions hold Coords and tile ids.
//
// The order of Cells() is behaviour. It is row by row between turns (SortCells), changes with SortCellsForSettling, and
// every walk and random pick follows it.
class Grid {
public:
    static constexpr int MaxDimensionX = Zelk::MaxDimensionX;
    static constexpr int MaxDimensionY = Zelk::MaxDimensionY;
    static constexpr float MaxDistance = 15.556349f;  // the diagonal of the largest board
    using CellPointers = FixedList<Cell*, MaxCells>;

    Grid() = default;
    Grid(int width, int height, int tilesSpawnedCount = 0);

    // Cells. CreateCell and AddCell refuse a position off the board and one that is taken.
    Cell& CreateCell(Coords coords) { return AddCell(Cell(coords)); }
    Cell& AddCell(const Cell& cell);
    void RemoveCell(Coords coords);
    void SortCells();
    // By row, boosters first in each.
    void SortCellsForSettling();

    // The cell, or nothing outside the board and at a hole.
    Cell* GetCell(Coords c) { return Contains(c) ? &_table[IndexOf(c)] : nullptr; }
    const Cell* GetCell(Coords c) const { return Contains(c) ? &_table[IndexOf(c)] : nullptr; }
    bool Contains(Coords c) const { return _existing.Contains(c); }
    bool IsOutsideGridBounds(int x, int y) const { return x < 0 || y < 0 || x >= Width || y >= Height; }
    CellSet ExistingCells() const { return _existing; }

    // Cells in list order.
    template <class GridType, class CellType, int Step>
    class CellWalk;
    auto Cells();
    auto Cells() const;
    auto CellsReversed();
    auto CellsReversed() const;
    int CellCount() const { return _count; }
    Cell& CellAt(int place) { return _table[_order[place]]; }
    const Cell& CellAt(int place) const { return _table[_order[place]]; }

    // One shuffle over all cells.
    CellPointers GetCellsInRandomOrder(RandomSystem& random);
    // One draw among those that satisfy the condition; none when there are none.
    template <class Condition>
    Cell* GetRandomCellWithCustomCondition(RandomSystem& random, Condition condition);

    // Neighbours that exist.
    CellPointers GetAdjacentCells(Coords coords);  // E, S, W, N
    CellPointers GetCellsInRow(int y);
    CellPointers GetCellsInColl(int x);
    // Column by column; an even side counts as the next odd one.
    CellPointers GetCellsInSquare(Coords coords, int side);

    // Tiles
    Cell* FindCellByTileId(int tileId);
    const Cell* FindCellByTileId(int tileId) const;
    template <class Condition>
    bool IsAnyTile(Condition condition) const;
    template <class Condition>
    int CountAllTiles(Condition condition) const;
    bool HasAnyUndefinedTile() const;
    bool HasAnyDefinedTile() const;
    bool HasDropItems() const;
    bool HasSpecAt(Coords coords, TileSpeciality speciality) const;
    bool IsKindAt(Coords coords, TileKinds kind) const;
    bool HasStateAt(Coords coords, TileState state) const;
    bool IsSameKind(Coords first, Coords second, TileKinds& kind) const;
    // Colours by number of tiles, most first, then by colour.
    FixedList<TileKinds, 8> GetTopTileKinds(bool checkIfColorBombTargetable) const;

    // Walls and teleports
    bool AddWallBetween(Coords coords, CardinalDirections direction);
    bool RemoveWallBetween(Coords coords, CardinalDirections direction);
    // Also where there is no neighbour.
    bool AddInvisibleWallBetween(Coords coords, CardinalDirections direction);
    bool RemoveInvisibleWallBetween(Coords coords, CardinalDirections direction);
    bool HasWallBetween(Coords first, Coords second) const;
    // One that so many hits bring down; 0 takes it away.
    bool SetDestructibleWallBetween(Coords coords, CardinalDirections direction, int hits);
    bool CreateTeleportFromTo(Coords start, Coords end);
    void RemoveTeleport(Cell& cell);
    void RecalculateTeleportIds();

    // Objects that cover several cells. Their marks hold until one of them appears, changes or goes; then refresh.
    void RefreshMultiSizeMarks();
    // The main cell of the tile (or overlay) that covers a cell; the cell itself when there is none.
    Cell& GetMainCellReference(Cell& cell, bool isCellOverlay);
    const Cell& GetMainCellReference(const Cell& cell, bool isCellOverlay) const;
    bool HasMultiSizeCellReferenceWithMultiSizeTile(const Cell& cell) const;
    // What the tile of a main cell covers or has covered in this turn, from the main cell outwards.
    CellPointers ReferencedCells(const Cell& mainCell);

    int GetSlotMachineRewardCount(SlotMachineRewardType type) const { return _rewardCounts[static_cast<int>(type)]; }
    void UpdateSlotMachineRewardHolder(SlotMachineRewardType type) { ++_rewardCounts[static_cast<int>(type)]; }
    BoardPoint GetCenterVec2() const;

    // The copy for a new turn: kinds fill up missing counts again, and what belonged to the last turn is forgotten.
    // Refresh the multi-size marks before use.
    Grid Clone() const;
    // The same for this board itself.
    void ForgetLastTurn();
    // The copy for a shuffle: tiles that may move have no colour yet.
    Grid CloneIntoUndefinedShuffleable() const;

    // Equal for a player; the second form says where they differ.
    bool IsSameAs(const Grid& other) const { return FirstDifference(other).empty(); }
    std::string FirstDifference(const Grid& other) const;
    // Also when equal tiles have changed places.
    bool LooksLike(const Grid& other) const;

    int Width = 0, Height = 0;
    int TilesSpawnedCount = 0;     // the id of the next tile
    bool IsSandDestroyed = false;  // in this turn

private:
    void AddMultisizeCellReference(Cell& cell, const Cell& mainCell);
    void MarkFootprint(Cell& mainCell, int reachX, int reachY);
    void RefreshTile(Cell& mainCell);

    int _count = 0;
    CellSet _existing;
    std::array<int16_t, 5> _rewardCounts{};
    std::array<CellIndex, MaxCells> _order{};
    std::array<Cell, MaxCells> _table;
};

static_assert(std::is_trivially_copyable_v<Grid>);

template <class GridType, class CellType, int Step>
class Grid::CellWalk {
public:
    struct Iterator {
        GridType* grid;
        int place;
        CellType& operator*() const { return grid->CellAt(place); }
        Iterator& operator++() {
            place += Step;
            return *this;
        }
        friend bool operator==(const Iterator&, const Iterator&) = default;
    };

    explicit CellWalk(GridType& grid) : _grid(&grid) {}
    Iterator begin() const { return {_grid, Step > 0 ? 0 : _grid->CellCount() - 1}; }
    Iterator end() const { return {_grid, Step > 0 ? _grid->CellCount() : -1}; }

private:
    GridType* _grid;
};

inline auto Grid::Cells() { return CellWalk<Grid, Cell, 1>(*this); }
inline auto Grid::Cells() const { return CellWalk<const Grid, const Cell, 1>(*this); }
inline auto Grid::CellsReversed() { return CellWalk<Grid, Cell, -1>(*this); }
inline auto Grid::CellsReversed() const { return CellWalk<const Grid, const Cell, -1>(*this); }

template <class Condition>
Cell* Grid::GetRandomCellWithCustomCondition(RandomSystem& random, Condition condition) {
    CellPointers cells;
    for (Cell& cell : Cells())
        if (condition(cell)) cells.Add(&cell);
    return cells.IsEmpty() ? nullptr : cells[random.Next(cells.Count())];
}

template <class Condition>
bool Grid::IsAnyTile(Condition condition) const {
    for (const Cell& cell : Cells())
        if (cell.HasTile() && condition(cell.Tile)) return true;
    return false;
}

template <class Condition>
int Grid::CountAllTiles(Condition condition) const {
    int count = 0;
    for (const Cell& cell : Cells()) count += cell.HasTile() && condition(cell.Tile);
    return count;
}

}  // namespace Zelk
