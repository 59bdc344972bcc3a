/*
 * Takes a dying tile off the board and starts what its death sets off. KillTile and
 * DamageEndTileAndCell kill a tile outright, while HandleTileDeath also serves tiles that ordinary
 * damage has brought down. Fire puts the blast of a special into a queue of its own, so that
 * KillTile can land what is due at once and hand the rest to the caller's queue. The actions reach
 * the turn in the order of the calls here, so moving a step reorders them.
 */
#include "match3/rules/M3Constants.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/turn/PopSystem.h"
#include "match3/rules/turn/SpecialTileSystem.h"
#include "match3/rules/turn/Turn.h"

// What the death of a tile brings.
namespace Zelk {

// What the special does as it goes off, with the cell that it leaves.
void PopSystem::Fire(Turn& turn, Queue& followUp, Cell& cell, int immuneTiles, const OptionalHit& hit) {
    const TileSpeciality speciality = cell.Tile.Speciality;
    switch (speciality) {
    case TileSpeciality::RowBreaker:
        SpecialTileSystem::PopRowBreaker(turn, followUp, immuneTiles, cell, hit);
        break;
    case TileSpeciality::ColumnBreaker:
        SpecialTileSystem::PopColumnBreaker(turn, followUp, immuneTiles, cell, hit);
        break;
    case TileSpeciality::Bomb:
        SpecialTileSystem::PopSquareClearer(turn, followUp, cell, nullptr, BombRadius, hit);
        break;
    case TileSpeciality::ColorBomb: {
        // With no usable kind on the board nothing is removed, but the bomb still leaves its cell
        // below.
        const FixedList<TileKinds, 8> kinds = turn.grid.GetTopTileKinds(true);
        if (!kinds.IsEmpty() && kinds[0] != TileKinds::None)
            SpecialTileSystem::RemoveAllColorTiles(turn, followUp, -1, cell, kinds);
        break;
    }
    case TileSpeciality::DynamiteBox:
        SpecialTileSystem::DynamiteBlastAllTiles(turn, followUp, cell);
        break;
    case TileSpeciality::Propeller: {
        const bool noRealDamage = cell.Tile.Origin.CreatorType == Creator::ColorBombCombo ||
                                  (hit && hit->DamageSource == DamageSource::RemoveColorTiles);
        SpecialTileSystem::PopSmallCross(turn, followUp, immuneTiles, cell, noRealDamage, {});
        SpecialTileSystem::RemoveWithPropellerAttack(turn, followUp, immuneTiles, cell.Tile.Id, cell.Coords(), hit, -1);
        break;
    }
    // A tile of any other speciality stays in its cell, and HandleTileDeath goes on with it.
    default:
        return;
    }
    // The cell of a row breaker does not remember what set it off, so the same source can hit it again.
    const OptionalHit remembered = speciality == TileSpeciality::RowBreaker ? OptionalHit{} : hit;
    SpecialTileSystem::ClearAndBusyCell(turn, followUp, cell, remembered, M3Constants::BusyTime, false);
}

void PopSystem::HandleTileDeath(Turn& turn, Queue& followUp, Cell& cell, int immuneTiles, int busyTime,
                                const OptionalHit& hit, bool forceSkipDestroyAnim) {
    const Coords coords = cell.Coords();
    const DamageSource source = hit ? hit->DamageSource : DamageSource::None;
    if (source == DamageSource::EndGame) turn.AddAction(ActionEndTurnCheckpoint{});
    if (!forceSkipDestroyAnim) {
        if (source == DamageSource::AutoMatch) turn.AddAction(ActionNotifyNearCellAboutMatch{coords, hit});
        turn.AddAction(ActionVisualizeTileDestroy{coords, cell.Tile.Id, hit});
    }
    if (cell.Tile.IsAnyOf(TileState::InTransition)) turn.FinalHandleMovementAction(cell.Tile, coords);

    // Fire may clear the cell, so the steps after it read this copy. The super boost action is
    // built before Fire for the same reason.
    const Tile tile = cell.Tile;
    const ActionTryIncrementSuperBoost superBoost{.First = ActionTryIncrementSuperBoost::UsedIn(&cell), .Hit = hit};
    Fire(turn, followUp, cell, immuneTiles, hit);
    if (forceSkipDestroyAnim && HasAny(source, DamageSource::LineBreakerArrow | DamageSource::TukTuk) &&
        TileMapper::IsSimple(tile))
        turn.AddAction(ActionPauseForCoord{coords, turn.params.Settings->PauseAfterRocketHit});
    turn.AddAction(ActionRemoveTile{coords, tile.Id, tile.State, hit});
    // A boost ends here, without HardRemoveTile and without the goal notice; its cell is left to
    // Fire.
    if (tile.IsBoost()) {
        turn.AddAction(superBoost);
        return;
    }
    cell.HardRemoveTile(busyTime, hit);
    turn.queue.AddBusyCell(coords);
    turn.goals.OnGoalsReceived(GoalActionRemovedTile(coords, tile, source), turn);
}

void PopSystem::KillTile(Turn& turn, Queue& cellsToDamage, Cell& cell, const OptionalHit& hit,
                         bool forceSkipDestroyAnim) {
    if (!cell.HasTile()) return;
    cell.Tile.MarkAsDead();
    // An Undefined kind has to be settled before HandleTileDeath copies the tile and tells the
    // goals.
    DefineTileKindOnDie(turn, cell.Tile);
    // A queue of its own keeps the hits of this death apart from those that already wait in
    // cellsToDamage. The -1 below names no group of immune tiles, since only indexes from 0 up are
    // looked up.
    Queue followUp(turn.hits);
    HandleTileDeath(turn, followUp, cell, -1, M3Constants::BusyTime, hit, forceSkipDestroyAnim);
    if (followUp.HasCellsToDamage()) {
        ApplyDamageToCells(turn, followUp);
        HandleAnimals(turn, followUp);
    }
    cellsToDamage.Append(followUp);
}

// Spends one end hit. True says that a hit was used, even if LandHit did no damage with it.
bool PopSystem::DamageEndTileAndCell(Turn& turn) {
    Hit hit;
    if (!turn.queue.TakeEndHit(turn.grid, hit)) return false;
    if (Cell* cell = turn.grid.FindCellByTileId(hit.TargetTileId)) {
        const TileKinds kind = cell->Tile.Kind;
        const bool skipDestroyAnim =
            turn.goals.GetLeftGoalCount(ToGoalType(kind)) > 0 || turn.goals.AreBeingCollectedByGameEvent(kind, turn) ||
            HasAny(hit.DamageSource, DamageSource::ForceSkipDestroyAnim) || cell->Tile.IsBoost();
        KillTile(turn, turn.queue, *cell, hit.GetHitParams(), skipDestroyAnim);
        return true;
    }
    Cell* cell = turn.grid.GetCell(hit.Target);
    if (!cell) return false;
    // An end hit does not go through PassesHitFilter, so an earlier hit of the same source cannot
    // stop it.
    LandHit(turn, turn.queue, *cell, hit, nullptr);
    return true;
}

}  // namespace Zelk
