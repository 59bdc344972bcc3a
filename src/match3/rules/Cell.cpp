/*
 * Keeps the rules of one cell: how tiles, walls and layers come and go, whether a tile may enter,
 * be swapped or be shuffled, and which damage gets through to the layers. Many state flags have
 * data beside them, such as wall directions or counts, and the two must agree. Remove therefore
 * clears the data of a flag with it, and UpdateCellBackgroundState brings the flags in line once
 * counts have changed. A cell that refers to the main cell of something larger takes no tile and
 * no swap.
 */
#include "match3/rules/Cell.h"

#include "base/Log.h"
#include "match3/rules/Grid.h"
#include "match3/rules/TileMapper.h"

#include <algorithm>
#include <bit>
#include <cstdlib>

namespace Zelk {

void Cell::Remove(CellState state) {
    State &= ~state;
    switch (state) {
    case CellState::TeleportStart:
    case CellState::TeleportEnd:
        // Either end clears the whole teleport entry.
        Teleport = {};
        break;
    case CellState::Wall:
        Walls = CardinalDirections::None;
        break;
    case CellState::InvisibleWall:
        InvisibleWalls = CardinalDirections::None;
        break;
    case CellState::DestructibleWall:
        DestructibleWalls = {};
        break;
    default:
        // The cases above match single states only. Several at once would lose their flags but
        // keep their data, for instance the directions of two kinds of walls, so remove them one
        // by one.
        if (std::popcount(static_cast<uint32_t>(state)) > 1 || base::NameOf(state).empty())
            base::LogError("Not expected cell state removed: {}", base::ToText(state));
    }
}

void Cell::ClearState(bool excludeSpecialStates) {
    constexpr CellState special = CellState::Spawner | CellState::Despawner | CellState::BackOne |
                                  CellState::BackDouble | CellState::Petal | CellState::DestructibleWall |
                                  CellState::Water | CellState::FlagEnd;
    // All or nothing: with the argument set, a single special flag keeps the entire state, the
    // other flags included. Counts and walls are not touched either way.
    if (!excludeSpecialStates || IsNoneOf(special)) State = CellState::None;
}

void Cell::AddTile(const Zelk::Tile& tile) {
    // Only logs; the new tile still takes the place of the old one.
    if (HasTile()) base::LogError("Trying to add tile where it already exists");
    Tile = tile;
}

void Cell::ReplaceTile(const Zelk::Tile& tile) {
    // The tile that stands here hands its id on, so whoever knows it by id finds the new one under
    // the same id. An empty cell takes the id that comes with the tile.
    const int id = HasTile() ? Tile.Id : tile.Id;
    Tile = tile;
    Tile.Id = id;
}

void Cell::HardRemoveTile(int busyTime, const OptionalHit& hit) {
    if (!HasTile()) return;
    // Has to be asked before the tile is emptied in the next line. Without a hit, the source is
    // reset.
    HitSourceUid = hit && !Tile.IsAffectingCellState(hit->DamageSource, true) ? hit->HitSourceUid : NoHitSource;
    Tile = {};
    // The time never gets shorter: a cell busy for 5 stays at 5 when 3 is asked for. While it is
    // above 0, CanAcceptTile says no.
    IsBusy = static_cast<int16_t>(std::max({busyTime, static_cast<int>(IsBusy), 0}));
}

void Cell::AddWall(CardinalDirections direction) {
    Walls |= direction;
    Add(CellState::Wall);
}

void Cell::RemoveWall(CardinalDirections direction) {
    if (Walls == CardinalDirections::None) return;
    Walls &= ~direction;
    // The flag stays as long as any side has a wall: with N and E, removing N keeps it and
    // removing E then drops it.
    if (Walls == CardinalDirections::None) Remove(CellState::Wall);
}

void Cell::AddInvisibleWall(CardinalDirections direction) {
    InvisibleWalls |= direction;
    Add(CellState::InvisibleWall);
}

void Cell::RemoveInvisibleWall(CardinalDirections direction) {
    if (InvisibleWalls == CardinalDirections::None) return;
    InvisibleWalls &= ~direction;
    if (InvisibleWalls == CardinalDirections::None) Remove(CellState::InvisibleWall);
}

void Cell::SetDestructibleWall(CardinalDirections direction, int hits) {
    DestructibleWalls.SetCount(direction, hits);
    // Asked after the new count is in, so that setting the last side to 0 takes the flag away too.
    HasDestructibleWall() ? Add(CellState::DestructibleWall) : Remove(CellState::DestructibleWall);
}

bool Cell::HasAnyWall(CardinalDirections direction) const {
    return (Is(CellState::Wall) && HasAny(Walls, direction)) ||
           (Is(CellState::InvisibleWall) && HasAny(InvisibleWalls, direction)) ||
           (Is(CellState::DestructibleWall) && DestructibleWalls.GetCount(direction) > 0);
}

bool Cell::HasWallTo(Zelk::Coords coords) const {
    // Only the signs of the offset count, so a distant cell is treated like the neighbour on that
    // side. This sees the walls of this cell alone; CanSwapWith therefore asks both cells.
    return HasAnyWall(CardinalDirectionsHelper::GetCardinalDirectionFromCoords(Coords(), coords));
}

bool Cell::CanAcceptTile() const {
    return !HasTile() && IsBusy <= 0 && IsNoneOf(CellState::NotAcceptingTiles) && !HasMultiSizeCellReference();
}

bool Cell::IsBaseCellSwappable() const {
    return IsNoneOf(CellState::IsCracked | CellState::NotShuffable | CellState::Ivy | CellState::Water |
                    CellState::FlagEnd) &&
           !HasMultiSizeCellReference();
}

// One of the two may be empty, which makes the swap a plain move.
bool Cell::CanSwapWith(const Cell& other) const {
    return IsBaseCellSwappable() && other.IsBaseCellSwappable() && (HasTile() || other.HasTile()) &&
           Tile.IsNoneOf(TileState::NotSwappable) && other.Tile.IsNoneOf(TileState::NotSwappable) &&
           !HasWallTo(other.Coords()) && !other.HasWallTo(Coords());
}

bool Cell::IsShuffable() const {
    return IsNoneOf(CellState::NotShuffable | CellState::Ivy) && !HasMultiSizeCellReference() && HasTile() &&
           Tile.IsNoneOf(TileState::NotShufflable) && IsColored(Tile.Kind);
}

bool Cell::IsColorBombTargetable() const {
    return IsNoneOf(CellState::Ivy) && !HasMultiSizeCellReference() && TileMapper::IsSimple(Tile);
}

// What reaches a cell's own layers past a colour bomb, and what clears ivy and TNT.
static constexpr DamageSource ThroughColorBomb =
    DamageSource::PowerUp | DamageSource::FireWorks | DamageSource::Whirlpool;
static constexpr DamageSource OnIvy = ThroughColorBomb | DamageSource::Skunk | DamageSource::UsableBoost |
                                      DamageSource::SuperBoost | DamageSource::AdjacentGeneral;
static constexpr CellState Layered =
    CellState::BackOne | CellState::BackDouble | CellState::Petal | CellState::DestructibleWall;

bool Cell::CanCellReceiveDirectDamage(DamageSource damage, const Grid& grid, BoosterItem boosterItem) const {
    if (Is(CellState::InvinvibleWhileBusy)) return false;
    const Cell& mainCell = grid.GetMainCellReference(*this, false);
    const TileSpeciality speciality = mainCell.Tile.Speciality;
    // For these two the tile of the main cell decides alone, whatever layers this cell has.
    if (speciality == TileSpeciality::Gondola || speciality == TileSpeciality::TukTuk)
        return mainCell.Tile.CheckApplicability(boosterItem, mainCell, grid);
    // With no tile, and no ivy that counts, everything gets in except damage from the side.
    if (!HasTile() && (IsNoneOf(CellState::Ivy) || _isUnderOverlay)) return !HasAny(damage, DamageSource::Adjacent);
    if (damage == DamageSource::PropellerCombo || _isUnderOverlay) return false;
    // From here on a tile or ivy is in the way, so the damage must have a layer to work on and be
    // of a kind that reaches it.
    if (BackgroundCount <= 0 && TntCount <= 0 && IvyCount <= 0 && !HasDestructibleWall()) return false;
    return HasAny(damage, ApplicableDamageSource());
}

DamageSource Cell::ApplicableDamageSource() const {
    // Comes first, so a colour bomb under ivy is open to the wider set, a skunk's hit included.
    if (IsAnyOf(CellState::Ivy | CellState::Tnt)) return OnIvy;
    return Tile.Speciality == TileSpeciality::ColorBomb && IsAnyOf(Layered) ? ThroughColorBomb : DamageSource::None;
}

void Cell::UpdateCellBackgroundState() {
    const bool wasUnderIvy = Is(CellState::Ivy);
    // Ivy that still has a count shields what lies below. Once it is used up, the same call
    // removes it and goes on to the layers underneath.
    if (wasUnderIvy && IvyCount > 0) return;
    if (wasUnderIvy) Remove(CellState::Ivy);
    if (Is(CellState::Petal)) {
        if (BackgroundCount == 0) Remove(CellState::Petal);
    } else if (IsBackState()) {
        // Both flags go directly, since Remove would log two at once as an error. Then the count
        // picks one: 2 is BackDouble, 1 is BackOne, and 0 leaves the cell bare.
        State &= ~(CellState::BackOne | CellState::BackDouble);
        if (BackgroundCount == 2) Add(CellState::BackDouble);
        // The end flag below this survives the call that removes the ivy and goes only with a
        // later one.
        if (BackgroundCount == 1) Add(CellState::BackOne);
    } else if (!wasUnderIvy && Is(CellState::FlagEnd)) {
        Remove(CellState::FlagEnd);
    }
}

void Cell::AddAssistState(AssistPairs& pairs) const {
    if (Is(CellState::Petal)) pairs.Add({GoalType::Petal, 1});
    // The wall below counts for the cell below, and that at the left for the cell there.
    if (Is(CellState::DestructibleWall))
        pairs.Add({GoalType::Backgrounds, DestructibleWalls.GetCount(CardinalDirections::N) +
                                              DestructibleWalls.GetCount(CardinalDirections::E)});
    if (Is(CellState::BackOne)) pairs.Add({GoalType::Backgrounds, 1});
    if (Is(CellState::BackDouble)) pairs.Add({GoalType::Backgrounds, 2});
}

std::string Cell::ToString() const {
    return "{" + Coords().ToString() + " CellState=" + base::ToText(State) + " " + Tile.ToString() + "}";
}

bool Cell::IsSameAs(const Cell& other) const { return Tile.IsSameAs(other.Tile) && LooksLike(other); }

// Compares what makes up the cell on the board, and leaves out IsBusy, HitSourceUid and the reach.
// A new field that matters to the look must be added here, or two differing cells pass as equal.
bool Cell::LooksLike(const Cell& other) const {
    return _coords == other._coords && Tile.LooksLike(other.Tile) && State == other.State &&
           SpawnerUid == other.SpawnerUid && TntCount == other.TntCount && TntKind == other.TntKind &&
           TntTarget == other.TntTarget && SizeX == other.SizeX && SizeY == other.SizeY &&
           BackgroundCount == other.BackgroundCount && IvyCount == other.IvyCount &&
           ShelfMugCount == other.ShelfMugCount && IceBarStatus == other.IceBarStatus &&
           MetalBarStatus == other.MetalBarStatus && Walls == other.Walls && InvisibleWalls == other.InvisibleWalls &&
           DestructibleWalls == other.DestructibleWalls && Teleport == other.Teleport;
}

void Cell::ClearMultiSizeCellsReferences() {
    for (CellIndex& mainCell : _mainCells) mainCell = NoCell;
    _isUnderOverlay = false;
}

void Cell::AddReach(int x, int y) {
    // Decided before either axis is written, as both lines below need the old values. A zero on an
    // axis fits both ways.
    const bool isSameWay = _hasReach && _reachX * x >= 0 && _reachY * y >= 0;
    // Going the same way, each axis keeps the longer reach: (2, 0) and then (1, 1) gives (2, 1).
    // If one axis turns round, both are replaced: (2, 1) and then (-1, 0) gives (-1, 0).
    _reachX = static_cast<int8_t>(isSameWay && std::abs(_reachX) > std::abs(x) ? _reachX : x);
    _reachY = static_cast<int8_t>(isSameWay && std::abs(_reachY) > std::abs(y) ? _reachY : y);
    _hasReach = true;
}

}  // namespace Zelk
