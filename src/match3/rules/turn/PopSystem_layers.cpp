/*
 * Wears down what lies on, under and beside a cell, and decides whether a hit is spent on that
 * instead of the tile. TryApplyDirectDamageToCell chooses which layers a hit may reach, and
 * TryApplyCellStateHit makes the change. The second is also called after a tile has died, for the
 * background that it covered. It makes all its checks before it touches goals, actions or counts,
 * so a refused hit leaves no trace.
 */
#include "match3/rules/turn/PopSystem.h"
#include "match3/rules/turn/Turn.h"

#include <algorithm>

// Grass, petals, ivy and walls that break.
namespace Zelk {

static constexpr CellState Grass = CellState::BackOne | CellState::BackDouble;
// Grass and petals share BackgroundCount, while ivy and walls have counts of their own.
static constexpr CellState Background = Grass | CellState::Petal;

// What reaches the layers under an item that nothing can destroy.
static constexpr DamageSource ThroughDropItem = DamageSource::PowerUp | DamageSource::Skunk | DamageSource::FireWorks |
                                                DamageSource::Whirlpool | DamageSource::UsableBoost;

// True when the hit is spent on the cell, which spares the tile.
bool PopSystem::TryApplyDirectDamageToCell(Turn& turn, Cell& cell, const HitWaitParams& hit) {
    Cell& mainCell = turn.grid.GetMainCellReference(cell, true);
    const bool isEmpty = !mainCell.HasTile();
    if (HasAny(hit.DamageSource, DamageSource::AdjacentGeneral) && isEmpty &&
        !mainCell.CanReceiveAdjacentDamageWhenCellIsEmpty())
        return false;
    if (mainCell.CanCellReceiveDirectDamage(hit.DamageSource, turn.grid, BoosterItem::Shovel)) {
        // The hit is spent here although no layer changes.
        if (mainCell.Is(CellState::Tnt)) return true;
        // Ivy is tried alone and first, so a hit that clears it leaves both the tile and the
        // background as they were.
        if (TryApplyCellStateHit(turn, mainCell, true, false, hit)) return true;
        // Under most tiles the background has to wait for the tile to die, so this gives false and
        // the hit goes on to the tile. An empty cell takes the hit directly unless it comes from
        // the side, and so does one with a color bomb.
        const bool isOpen = isEmpty ? !HasAny(hit.DamageSource, DamageSource::Adjacent)
                                    : mainCell.Tile.Speciality == TileSpeciality::ColorBomb;
        return isOpen && TryApplyCellStateHit(turn, mainCell, false, true, hit);
    }
    return mainCell.CanCellReceiveDropItemDamage() && HasAny(hit.DamageSource, ThroughDropItem) &&
           mainCell.IsAnyOf(Background | CellState::DestructibleWall) &&
           TryApplyCellStateHit(turn, mainCell, false, true, hit);
}

static bool CanDamageBackground(const Grid& grid, const Cell& cell, const OptionalHit& hit) {
    if (cell.BackgroundCount < 1) return false;
    const Tile& covering = grid.GetMainCellReference(cell, false).Tile;
    // A large tile shields the cells beneath it only while it lives. A dead one may still be in
    // place when its last hit reaches the background.
    if (grid.HasMultiSizeCellReferenceWithMultiSizeTile(cell) && covering.Exists() && !covering.IsDead()) return false;
    if (cell.Tile.GetParam(TileParamEnum::IceLayerCount) > 0 || cell.Tile.GetParam(TileParamEnum::ChainLayerCount) > 0)
        return false;
    return !hit || hit->DamageSource != DamageSource::Whirlpool ||
           cell.IsNoneOf(CellState::IceBar | CellState::MetalBar);
}

// One ivy may cover the cells of a large tile; it goes from all of them at once.
static CellSet GetIvyAround(Grid& grid, const Cell& cell) {
    CellSet ivy;
    ivy.Add(cell.Coords());
    // The struck cell is in the set in either case; a tile of one cell adds no others.
    if (!cell.HasMultiSizeCellReference()) return ivy;
    for (const Cell* covered : grid.ReferencedCells(grid.GetMainCellReference(cell, false)))
        if (covered->Is(CellState::Ivy)) ivy.Add(covered->Coords());
    return ivy;
}

// The goals see only the layer that is hit. Ivy goes at once, so this is its last layer however thick it was.
static GoalType ReduceGoal(Turn& turn, Cell seen, bool isIvyHit, bool isBackgroundHit) {
    // This changes a copy, not the grid. A hit on ivy of count 3 over grass of count 2 shows the
    // goals ivy 1 and background 0.
    seen.IvyCount = isIvyHit;
    if (!isBackgroundHit) seen.BackgroundCount = 0;
    return turn.goals.ReduceGoalOnCellBackgroundDamageIfNeeded(seen);
}

static void ClearIvy(Turn& turn, const CellSet& ivy, Coords hitCell, const OptionalHit& hit) {
    for (const Coords coords : ivy) {
        Cell& cell = *turn.grid.GetCell(coords);
        // TryApplyCellStateHit has already told the collectors and goals about the struck cell.
        // Doing it here as well would count that cell twice.
        if (coords != hitCell) {
            turn.reactions.NotifyCollectorsOnCellOverlayDie(turn, coords, CellState::Ivy, hit);
            ReduceGoal(turn, cell, true, false);
        }
        cell.IvyCount = 0;
        cell.UpdateCellBackgroundState();
        turn.goals.OnGoalsReceived(GoalActionBackgroundDamaged(coords, 0), turn);
    }
}

static void DamageBackground(Turn& turn, Cell& cell) {
    // CanDamageBackground has made sure that the count is at least 1, so it cannot drop below
    // zero.
    --cell.BackgroundCount;
    cell.UpdateCellBackgroundState();
    turn.goals.OnGoalsReceived(GoalActionBackgroundDamaged(cell.Coords(), cell.BackgroundCount), turn);
}

// From either side. One source hits a wall once, though it may strike both of its cells.
void PopSystem::DamageWalls(Turn& turn, const Cell& cell, const OptionalHit& hit) {
    const bool isAll = hit && HasAny(hit->DamageSource, DamageSource::TukTuk);
    for (const CardinalDirections side : CardinalDirectionsHelper::AllStraight) {
        const int hits = cell.DestructibleWalls.GetCount(side);
        if (hits < 1) continue;
        // The action holds the layers that remain: of 3, a TukTuk leaves 0 and any other hit
        // leaves 2.
        const ActionRemoveDestructibleWall action{cell.Coords(), side, isAll ? 0 : hits - 1, hit};
        // Hits without a source cannot be told apart, so they are not remembered and each one
        // takes effect.
        if (hit && hit->HitSourceUid != HitWaitParams::NoSource) {
            const StruckWall struck{hit->HitSourceUid, cell.Coords(), action.Beyond()};
            if (std::find(_struckWalls.begin(), _struckWalls.end(), struck) != _struckWalls.end()) continue;
            _struckWalls.push_back(struck);
        }
        action.Apply(turn.grid);
        // The goal counts walls, not layers, so it moves only when the last layer goes.
        if (action.WallCount == 0) turn.goals.TryReduceGoalIfNeeded(GoalType::DestructibleWall);
        turn.AddAction(action);
    }
}

bool PopSystem::TryApplyCellStateHit(Turn& turn, Cell& cell, bool allowIvyHit, bool allowBackgroundHit,
                                     const OptionalHit& hit) {
    if (turn.isInitialLoop || cell.HasMultiSizeCellReferenceWithCellOverlay()) return false;
    const bool isIvyHit = allowIvyHit && cell.Is(CellState::Ivy);
    const bool isWallHit = allowBackgroundHit && cell.Is(CellState::DestructibleWall);
    const bool isBackgroundHit = allowBackgroundHit && cell.IsAnyOf(Background);
    // A shielded background ends the whole hit, so the walls of that cell are spared too.
    if (isBackgroundHit && !CanDamageBackground(turn.grid, cell, hit)) return false;
    if (isIvyHit && cell.IvyCount < 1) return false;
    if (!isIvyHit && !isWallHit && !isBackgroundHit) return false;
    if (hit && HasAny(hit->DamageSource, DamageSource::TapOrSwap)) return false;

    const CellState layers = isIvyHit ? CellState::Ivy : isBackgroundHit ? cell.State & Background : CellState::None;
    turn.reactions.NotifyCollectorsOnCellOverlayDie(turn, cell.Coords(), layers, hit);
    // The action records the state and count from before the change, so it has to be filled before
    // the layers are reduced.
    ActionRemoveBackgroundHp action{.Start = cell.Coords(),
                                    .IsIvyHit = isIvyHit,
                                    .IsWallOnly = isWallHit && !isBackgroundHit,
                                    .State = cell.State,
                                    .BackgroundCount = cell.BackgroundCount,
                                    .Hit = hit};
    // The cells are collected while their ivy is still there, since ClearIvy wipes the flags that
    // this search relies on.
    if (isIvyHit) action.IvyCells = GetIvyAround(turn.grid, cell);
    // The goals must see the layer that is about to go, so this comes before DamageBackground
    // lowers the count.
    action.AffectedGoal = ReduceGoal(turn, cell, isIvyHit, isBackgroundHit);
    turn.AddAction(action);

    if (isBackgroundHit) DamageBackground(turn, cell);
    if (isWallHit) DamageWalls(turn, cell, hit);
    if (isIvyHit) ClearIvy(turn, action.IvyCells, cell.Coords(), hit);
    return true;
}

}  // namespace Zelk
