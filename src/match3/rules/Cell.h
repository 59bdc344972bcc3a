#pragma once

#include "match3/rules/AssistPairs.h"
#include "match3/rules/CellSet.h"
#include "match3/rules/CellTypes.h"
#include "match3/rules/HitWaitParams.h"
#include "match3/rules/Tile.h"

namespace Zelk {

// One position of the board with its layers and its tile, as a plain value.
//
// An object that covers several cells lies in its main cell. Every covered cell knows its main cells, and the main cell
// knows how far its object reaches; Grid writes both (RefreshMultiSizeMarks) and answers what needs a look at
// the main cell.
class Cell {
public:
    static constexpr int MaxMainCells = 4;
    static constexpr int NoHitSource = -1;

    Cell() = default;
    explicit Cell(Zelk::Coords coords) : _coords(coords) {}

    Zelk::Coords Coords() const { return _coords; }

    // Removing a wall, a teleport end or a destructible wall drops what belongs to it.
    void Add(CellState state) { State |= state; }
    void Remove(CellState state);
    // Without special states: nothing is cleared while the cell has one of them.
    void ClearState(bool excludeSpecialStates);
    bool Is(CellState state) const { return Has(State, state); }
    bool IsAnyOf(CellState state) const { return HasAny(State, state); }
    bool IsNoneOf(CellState state) const { return !HasAny(State, state); }
    bool IsBackState() const { return IsAnyOf(CellState::BackOne | CellState::BackDouble); }
    bool IsPetal() const { return IsAnyOf(CellState::Petal); }

    bool HasTile() const { return Tile.Exists(); }
    bool IsTileKind(TileKinds kind) const { return HasTile() && Tile.Kind == kind; }
    // Logs when there is a tile already, and replaces it.
    void AddTile(const Zelk::Tile& tile);
    // The new tile takes over the id of the old one.
    void ReplaceTile(const Zelk::Tile& tile);
    // With the hit that did it, the cell remembers whose hit left its layers alone.
    void HardRemoveTile(int busyTime, const OptionalHit& hit = {});
    void SwapTileWith(Cell& other) { std::swap(Tile, other.Tile); }
    // Boosters come first in their row when the board is sorted for settling.
    int SpecialOrder() const { return HasTile() && Tile.IsBoost() ? 0 : 1; }

    void AddWall(CardinalDirections direction);
    void RemoveWall(CardinalDirections direction);
    void AddInvisibleWall(CardinalDirections direction);
    void RemoveInvisibleWall(CardinalDirections direction);
    void SetDestructibleWall(CardinalDirections direction, int hits);
    bool HasAnyWall(CardinalDirections direction) const;
    bool HasWallTo(Zelk::Coords coords) const;
    bool HasDestructibleWall() const { return GetDestructibleWallCount() > 0; }
    int GetDestructibleWallCount() const { return DestructibleWalls.GetTotalCount(); }
    void SwitchCellDir() { CellDir = Opposite(CellDir); }

    bool HasMultiSizeCellReference() const { return _mainCells[0] != NoCell; }
    bool HasMultiSizeCellReferenceWithCellOverlay() const { return _isUnderOverlay; }

    bool CanAcceptTile() const;
    bool IsBaseCellSwappable() const;
    // As far as both cells and what holds their tiles allow it.
    bool CanSwapWith(const Cell& other) const;
    bool IsBaseCellMatchable() const { return IsNoneOf(CellState::Ivy) && !HasMultiSizeCellReference(); }
    bool IsShuffable() const;
    bool IsSuperBoostable() const { return IsColorBombTargetable(); }
    bool IsColorBombTargetable() const;
    bool IsStopsLineBreaker() const { return HasTile() && Tile.IsAnyOf(TileState::StopsLineBreaker); }
    // Only for a cell with a tile.
    bool IsDirectlyInteractable() const { return !Tile.HasAnyArmor() && IvyCount < 1; }
    bool CanReceiveDirectDamageWhenCellIsEmpty() const { return IsAnyOf(CellState::HammerTarget); }
    bool CanReceiveAdjacentDamageWhenCellIsEmpty() const { return IsAnyOf(CellState::Ivy) && !_isUnderOverlay; }
    bool CanCellReceiveDropItemDamage() const { return Tile.Speciality == TileSpeciality::DropItem; }
    // Whether a hit is for the cell itself rather than for its tile.
    bool CanCellReceiveDirectDamage(DamageSource damage, const Grid& grid, BoosterItem boosterItem) const;
    DamageSource ApplicableDamageSource() const;

    // After a layer count has changed.
    void UpdateCellBackgroundState();
    // What the cell's own layers count for.
    void AddAssistState(AssistPairs& pairs) const;

    std::string ToString() const;
    // Equal for a player: all but what one turn keeps for itself.
    bool IsSameAs(const Cell& other) const;
    bool LooksLike(const Cell& other) const;

    Zelk::Tile Tile;
    CellState State = CellState::None;
    int HitSourceUid = NoHitSource;  // the hit that emptied the cell and left its layers alone
    int SpawnerUid = 0;
    int16_t IsBusy = 0;  // steps for which an effect keeps tiles out
    int16_t TntCount = 0;
    TileKinds TntKind = TileKinds::None;
    TntTargetType TntTarget = TntTargetType::Simple;
    int8_t SizeX = 0, SizeY = 0;  // of a TNT overlay that starts here
    int8_t BackgroundCount = 0;
    int8_t IvyCount = 0;
    int8_t ShelfMugCount = 0;
    bool IceBarStatus = false;
    bool MetalBarStatus = false;
    Zelk::CellDir CellDir = Zelk::CellDir::SE;
    CardinalDirections Walls = CardinalDirections::None;
    CardinalDirections InvisibleWalls = CardinalDirections::None;
    Zelk::DestructibleWalls DestructibleWalls;
    CellTeleport Teleport;

private:
    friend class Grid;

    void ClearMultiSizeCellsReferences();
    void AddReach(int x, int y);

    SmallCoords _coords = Zelk::Coords::OutOfGrid;
    CellIndex _mainCells[MaxMainCells] = {NoCell, NoCell, NoCell, NoCell};  // in the order in which they came
    // The far corner of what the tile here covers, seen from here. It stays when the tile shrinks.
    int8_t _reachX = 0, _reachY = 0;
    bool _hasReach = false;
    bool _isUnderOverlay = false;
};

static_assert(std::is_trivially_copyable_v<Cell>);

}  // namespace Zelk
