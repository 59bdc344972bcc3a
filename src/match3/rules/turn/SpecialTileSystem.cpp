/*
 * Turns a special that goes off into hits in the queue and actions for the screen, and tells the
 * goals. Rockets, crosses and triple crosses all end in PopLineBreaker, which walks its arms
 * outwards; PopSquareClearer builds its own square. Hits are only queued, so a special's tile
 * stays on the board until ClearAndBusyCell takes it off, and code that needs its kind must read
 * or copy it before that call.
 */
#include "match3/rules/turn/SpecialTileSystem.h"

#include "match3/rules/M3Constants.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/turn/Turn.h"

// Lines, bombs and crosses: all that they hit, they hit in the step in which they go off. How far a rocket has come is
// in the distance of its hits.
namespace Zelk::SpecialTileSystem {

using enum CardinalDirections;

// The lock in turn.settle and its removal in the queue share one id. Callers pass the delay of the
// hits they append; a shorter one would free the board before those hits are due.
void AddFreezeLock(Turn& turn, Queue& queue, int delay) {
    const int lockId = turn.level.TakeEffectId();
    turn.settle.AddFreezeLock(lockId);
    queue.AddFreezeLockRemoval(delay, lockId);
}

// HardRemoveTile comes last because the reaction record, the remove action and the hit on the
// cell's state all read the tile that is about to go. A dead tile gets no record and no remove
// action, but is still taken off. An empty cell skips straight to the busy time.
void ClearAndBusyCell(Turn& turn, Queue& queue, Cell& cell, const OptionalHit& hit, int busyTime,
                      bool applyCellStateHit) {
    if (cell.HasTile() && !cell.Tile.IsDead()) {
        turn.reactions.RegisterTileShouldReactOnDie(turn, {.TileCoords = cell.Coords(), .Tile = cell.Tile});
        if (cell.Tile.IsAnyOf(TileState::InTransition)) turn.FinalHandleMovementAction(cell.Tile, cell.Coords());
        turn.AddAction(ActionRemoveTile{cell.Coords(), cell.Tile.Id, cell.Tile.State, hit});
    }
    if (cell.HasTile() && hit && applyCellStateHit && cell.Tile.IsAffectingCellState(hit->DamageSource, false))
        turn.pop.TryApplyCellStateHit(turn, cell, false, true, hit);
    if (busyTime > 0) queue.AddBusyCell(cell.Coords());
    cell.HardRemoveTile(busyTime, hit);
}

// Rockets fly over holes to the edge of the board. What they hit at the same distance comes in the order of their
// directions.
static void PopLineBreaker(Turn& turn, Queue& queue, int immuneTiles, Coords origin, CardinalDirections directions,
                           const OptionalHit& hit) {
    if (turn.grid.IsOutsideGridBounds(origin.X, origin.Y)) return;
    const int id = turn.level.TakeEffectId();
    // A cross has E and W among its directions, so all its arms count as horizontal here; the real
    // direction of each arrow is in its LineBreakerInfo.
    const bool isHorizontal = CardinalDirectionsHelper::IsAnyOf(directions, E_W);
    const auto append = [&](Coords target, CardinalDirections direction, int distance) {
        Hit arrow =
            CellHit(target, isHorizontal ? DamageSource::LineBreakerArrowHor : DamageSource::LineBreakerArrowVer,
                    M3Constants::BusyTime);
        arrow.ImmuneTiles = static_cast<int16_t>(immuneTiles);
        arrow.BoostInfo = LineBreakerInfo(id, direction, origin);
        arrow.HitSourceUid = id;
        arrow.HitDistance = distance;
        queue.AppendHit(0, arrow);
    };

    const Cell* cell = turn.grid.GetCell(origin);
    // The origin may be a hole, hence the null check. It is hit only if it holds something, so
    // PopCross must call this before it clears its target.
    if (cell && (cell->HasTile() || cell->HasMultiSizeCellReference() || cell->Is(CellState::Ivy)))
        append(origin, isHorizontal ? E : N, 0);

    ActionLinebreakers action{.Coords = origin, .RocketId = id, .Hit = hit};
    // A rocket set off by a hit at distance 3 gives its first cell distance 4; without a hit the
    // count starts at 0.
    const int flown = hit ? hit->HitDistance : 0;
    DirectionList arms = CardinalDirectionsHelper::SplitIntoSingleDirections(directions);
    // Distance is the outer loop, so the arms advance together until each steps out of bounds.
    // Distances records that outside step: an arm with two steps left before the edge hits at most
    // 2 cells and records 3, whatever was flown before.
    for (int distance = 1; !arms.IsEmpty(); ++distance)
        for (int arm = 0; arm < arms.Count(); ++arm) {
            const Coords coords = CardinalDirectionsHelper::GoSingleCardinalDirection(origin, arms[arm], distance);
            if (turn.grid.Contains(coords)) append(coords, arms[arm], flown + distance);
            if (!turn.grid.IsOutsideGridBounds(coords.X, coords.Y)) continue;
            action.Distances.Add({arms[arm], distance});
            // The next arm moves into the freed place; stepping back keeps it from being skipped.
            arms.RemoveAt(arm--);
        }
    turn.AddAction(action);
}

void PopRowBreaker(Turn& turn, Queue& queue, int immuneTiles, Cell& cell, const OptionalHit& hit) {
    PopLineBreaker(turn, queue, immuneTiles, cell.Coords(), E_W, hit);
    turn.goals.OnGoalsReceived(GoalActionSpecial(cell.Coords(), GoalActionType::Rowbreaker, cell.Tile.Kind), turn);
}

void PopColumnBreaker(Turn& turn, Queue& queue, int immuneTiles, Cell& cell, const OptionalHit& hit) {
    PopLineBreaker(turn, queue, immuneTiles, cell.Coords(), N_S, hit);
    turn.goals.OnGoalsReceived(GoalActionSpecial(cell.Coords(), GoalActionType::Columnbreaker, cell.Tile.Kind), turn);
}

// The colour of the special that joined the other one counts, too.
static void BookPartner(Turn& turn, Coords coords, const Tile& partner) {
    if (partner.Exists() && IsColored(partner.Kind))
        turn.goals.OnGoalsReceived(GoalActionRemovedTile(coords, partner, DamageSource::None), turn);
}

void PopCross(Turn& turn, Queue& queue, int immuneTiles, Cell& targetCell, Cell& otherCell) {
    const Tile target = targetCell.Tile, other = otherCell.Tile;
    const Coords coords = targetCell.Coords();
    PopLineBreaker(turn, queue, immuneTiles, coords, N_E_S_W, {});
    ClearAndBusyCell(turn, queue, targetCell, {}, M3Constants::BusyTime, false);
    ClearAndBusyCell(turn, queue, otherCell, {}, M3Constants::BusyTime, false);
    turn.goals.OnGoalsReceived(GoalActionSpecial(coords, GoalActionType::Cross, target.Kind), turn);
    BookPartner(turn, coords, other);
}

// Everything in the square, ring by ring and within a ring column by column; holes do not stop the blast.
void PopSquareClearer(Turn& turn, Queue& queue, Cell& targetCell, Cell* otherCell, int radius, const OptionalHit& hit) {
    // A bomb set off by a bolt passes on the HitSourceUid of the hit that fired it, so bombs with
    // the same source share it; any other bomb uses its own id.
    const bool isFromBolt =
        hit && (hit->DamageSource == DamageSource::RemoveColorTiles || hit->DamageSource == DamageSource::MultiBomb);
    const int id = turn.level.TakeEffectId();
    const Coords center = targetCell.Coords();
    const TileKinds kind = targetCell.Tile.Kind;
    // The outer columns of a ring are walked in full; between them y jumps by 2 * ring from edge
    // to edge. Radius 1 covers 1 + 8 = 9 places, radius 2 covers 25. In ring 0 the jump would be 0
    // and never end, but x == -ring holds there and makes the step 1.
    for (int ring = 0; ring <= radius; ++ring)
        for (int x = -ring; x <= ring; ++x)
            for (int y = -ring; y <= ring; y += x == -ring || x == ring ? 1 : 2 * ring) {
                const Coords coords = center + Coords(x, y);
                if (!turn.grid.Contains(coords)) continue;
                Hit blast =
                    CellHit(coords, isFromBolt ? DamageSource::MultiBomb : DamageSource::Bomb, M3Constants::BusyTime);
                blast.BoostInfo = BombInfo(id, isFromBolt);
                blast.HitSourceUid = isFromBolt ? hit->HitSourceUid : id;
                queue.AppendHit(0, blast);
            }
    turn.AddAction(ActionBomb{id, center, radius, kind, hit});
    if (radius < 1) return;
    const GoalActionType type = radius == 1 ? GoalActionType::Bomb : GoalActionType::BombAndBomb;
    turn.goals.OnGoalsReceived(GoalActionSpecial(center, type, kind), turn);
    if (radius > 1 && otherCell) BookPartner(turn, otherCell->Coords(), otherCell->Tile);
}

// Three lines side by side, the first through the target.
static void CreateTripleLineBreaker(Turn& turn, Queue& queue, int immuneTiles, Cell& cell,
                                    CardinalDirections direction) {
    // The caller has already cleared the target, so PopLineBreaker may find nothing to hit at the
    // origin; this hit covers the centre.
    Hit hit = CellHit(cell.Coords(), DamageSource::BoostClear, M3Constants::BusyTime);
    hit.ImmuneTiles = static_cast<int16_t>(immuneTiles);
    queue.AppendHit(0, hit);
    const Coords side = direction == N_S ? Coords(-1, 0) : Coords(0, 1);
    for (const Coords origin : {cell.Coords(), cell.Coords() + side, cell.Coords() - side})
        PopLineBreaker(turn, queue, immuneTiles, origin, direction, {});
}

void PopTripleCross(Turn& turn, Queue& queue, int immuneTiles, Cell& targetCell, Cell& otherCell) {
    const Coords target = targetCell.Coords();
    const Tile other = otherCell.Tile;
    const TileKinds targetKind = targetCell.Tile.Kind;
    const TileKinds otherKind = other.Exists() ? other.Kind : TileKinds::Blue;
    const bool isBombInTarget = targetCell.Tile.Speciality == TileSpeciality::Bomb;
    for (Cell* cell : turn.grid.GetCellsInSquare(target, 3)) {
        if (!cell->HasTile()) continue;
        cell->IsBusy = M3Constants::BusyTime;
        queue.AddBusyCell(cell->Coords());
    }
    ClearAndBusyCell(turn, queue, targetCell, {}, 0, false);
    ClearAndBusyCell(turn, queue, otherCell, {}, 0, false);
    // The kind of the tile that is not the bomb goes first: a red bomb and a blue rocket give
    // {Blue, Red}, whichever of them is the target.
    turn.AddAction(
        ActionTripleCross{target, isBombInTarget ? otherKind : targetKind, isBombInTarget ? targetKind : otherKind});
    CreateTripleLineBreaker(turn, queue, immuneTiles, targetCell, E_W);
    CreateTripleLineBreaker(turn, queue, immuneTiles, targetCell, N_S);
    turn.goals.OnGoalsReceived(GoalActionSpecial(target, GoalActionType::TripleCross, targetKind), turn);
    BookPartner(turn, otherCell.Coords(), other);
}

}  // namespace Zelk::SpecialTileSystem
