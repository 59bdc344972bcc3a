/*
 * Queues the hits of small crosses, propellers, fireworks and skunks, each with the action that
 * shows it. A small cross strikes at once and a propeller combo flies to a cell its caller chose;
 * the others queue an open hit that bears the place it came from. What flies gets a delay, and
 * AddFreezeLock is given the same one, so the lock lasts until the hit is due.
 */
#include "match3/rules/M3Constants.h"
#include "match3/rules/turn/SpecialTileSystem.h"
#include "match3/rules/turn/Turn.h"

// Propellers, fireworks and skunks. Their hits have no cell yet: they find one when they land, and until then nothing
// falls.
namespace Zelk::SpecialTileSystem {

// With noRealDamage no hit is queued, but the action and the goal still go out. Neighbours without
// a tile are hit too; only CrossCoords is limited to those that have one.
void PopSmallCross(Turn& turn, Queue& queue, int immuneTiles, Cell& cell, bool noRealDamage, const OptionalHit& hit) {
    const auto append = [&](Coords target) {
        if (noRealDamage) return;
        Hit blast = CellHit(target, DamageSource::SmallCross, M3Constants::BusyTime);
        blast.ImmuneTiles = static_cast<int16_t>(immuneTiles);
        queue.AppendHit(0, blast);
    };
    const Coords center = cell.Coords();
    ActionSmallCrossExplosion action{.Coords = center, .DirsToInclude = CardinalDirections::None, .Hit = hit};
    append(center);
    for (const Cell* beside : turn.grid.GetAdjacentCells(center)) {
        action.DirsToInclude |= CardinalDirectionsHelper::GetCardinalDirectionFromCoords(center, beside->Coords());
        if (beside->HasTile()) action.CrossCoords.Add(beside->Coords());
        append(beside->Coords());
    }
    turn.AddAction(action);
    turn.goals.OnGoalsReceived(GoalActionSpecial(center, GoalActionType::SmallCross, TileKinds::None), turn);
}

static Hit OpenHit(Coords from, DamageSource source, const BoostInfo& info) {
    return {.Coords = from, .DamageSource = source, .BoostInfo = info, .BusyWait = M3Constants::BusyTime};
}

// It has to wait for what set it off to pass.
static int GetPropellerDelay(const OptionalHit& hit) {
    // No hit, a bolt or a power-up gives 2 steps; any other hit gives 1.
    return !hit || hit->BoostInfo.IsOf(BoostKind::Bolt) || HasAny(hit->DamageSource, DamageSource::PowerUp) ? 2 : 1;
}

void RemoveWithPropellerAttack(Turn& turn, Queue& queue, int immuneTiles, int sourceTileId, Coords sourceCoords,
                               const OptionalHit& hit, int propellerComboIndex) {
    const int id = turn.level.TakeEffectId();
    const int delay = GetPropellerDelay(hit);
    Hit landing = OpenHit(sourceCoords, DamageSource::Propeller, PropellerInfo(id));
    landing.ImmuneTiles = static_cast<int16_t>(immuneTiles);
    // Two locks: this one in turn.spawn bears the propeller's own id, while AddFreezeLock takes a
    // second id for turn.settle. The removal queued there is for the second alone.
    turn.spawn.AddFreezeLock(id);
    AddFreezeLock(turn, queue, delay);
    queue.AppendHit(delay, landing);
    turn.AddAction(ActionPropellerFlight{.SourceTileId = sourceTileId,
                                         .SourceCoords = sourceCoords,
                                         .PropellerId = id,
                                         .PropellerComboIndex = propellerComboIndex,
                                         .Hit = hit});
}

static AdditionalEffect EffectOf(TileSpeciality carried) {
    // Whatever is neither a row nor a column breaker counts as a square clearer.
    return carried == TileSpeciality::RowBreaker      ? AdditionalEffect::RowClearer
           : carried == TileSpeciality::ColumnBreaker ? AdditionalEffect::ColumnClearer
                                                      : AdditionalEffect::SquareClearer;
}

void AttackWithPropellerCombo(Turn& turn, Queue& queue, Coords propeller, Coords partner, Cell* targetCell,
                              TileSpeciality speciality) {
    static constexpr int Delay = 2;
    ActionPropellerComboFlight flight{turn.level.TakeEffectId(), propeller, partner, Coords::OutOfGrid, speciality};
    // Without a target the flight is still shown, with TargetCoords left at OutOfGrid, but it
    // queues no hit and takes no lock.
    if (!targetCell) {
        turn.AddAction(flight);
        return;
    }
    ++turn.grid.TilesSpawnedCount;  // for the special that goes off there
    flight.TargetCoords = targetCell->Coords();
    turn.AddActionWithDelay(flight, Delay);
    Hit hit = CellHit(targetCell->Coords(), DamageSource::PropellerCombo, M3Constants::BusyTime);
    hit.BoostInfo = PropellerInfo(flight.PropellerId);
    hit.AdditionalEffect = EffectOf(speciality);
    AddFreezeLock(turn, queue, Delay);
    queue.AppendHit(Delay, hit);
}

void RemoveWithFireWorks(Turn& turn, Queue& queue, Cell& cell) {
    // Each rocket has its own id, locks and hit, so rockets land independently. The action reads
    // the tile's id, so the cell must not be cleared before this call.
    for (int rocket = 0; rocket < turn.params.Settings->FireWorksNumberOfRockets; ++rocket) {
        const int id = turn.level.TakeEffectId();
        turn.spawn.AddFreezeLock(id);
        AddFreezeLock(turn, queue, 1);
        queue.AppendHit(1, OpenHit(cell.Coords(), DamageSource::FireWorks, FireWorksInfo(id)));
        turn.AddAction(ActionFireWorksFlight{
            .FireWorksIndex = rocket, .SourceTileId = cell.Tile.Id, .SourceCoords = cell.Coords(), .FireWorksId = id});
    }
}

void RemoveWithSkunkHit(Turn& turn, Queue& queue, const Tile& skunk, const Hit& hit, Cell& cell) {
    const int id = turn.level.TakeEffectId();
    Hit spray = OpenHit(cell.Coords(), DamageSource::Skunk, SkunkHitInfo(id));
    // Immunity and busy time come from the hit that struck the skunk. Unlike propellers and
    // fireworks, it takes no lock in turn.spawn.
    spray.ImmuneTiles = hit.ImmuneTiles;
    spray.BusyWait = hit.BusyWait;
    AddFreezeLock(turn, queue, 1);
    queue.AppendHit(1, spray);
    turn.AddAction(ActionPlaySkunkHit{
        .SkunkId = id, .SkunkPos = cell.Coords(), .Hit = hit.GetHitParams(), .SourceTileId = skunk.Id});
}

}  // namespace Zelk::SpecialTileSystem
