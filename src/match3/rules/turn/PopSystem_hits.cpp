/*
 * Lands queued hits and works out the damage to the tile in each target cell. ApplyDamageToCells
 * takes the due hits, finds a cell for each, asks the hit filter and passes the hit to LandHit,
 * which offers it to the layers of the cell before the tile. A tile that dies goes through
 * ApplyTileDeath, which may call ApplyDamageToCells again for the hits that it caused. The hit
 * filter, the blocked line breakers and the landing buffers are members, so nested calls share
 * them.
 */
#include "match3/rules/TileMapper.h"
#include "match3/rules/kinds/TileHit.h"
#include "match3/rules/search/RoutingCellSystem.h"
#include "match3/rules/turn/PopSystem.h"
#include "match3/rules/turn/SpecialTileSystem.h"

#include <algorithm>

// How a hit finds its cell and what it does to the tile there.
namespace Zelk {

// Whoever chooses targets weighs again what was hit.
bool PopSystem::LandHit(Turn& turn, Queue& cellsToDamage, Cell& cell, const Hit& hit,
                        const SpecialTileCalculationResult* specials) {
    // The main cell is looked up before the damage, which may take the tile away. A large tile
    // changes as a whole, so all cells it covers are reported, and this happens even when the
    // damage was refused.
    const Cell& mainCell = turn.grid.GetMainCellReference(cell, false);
    const bool isApplied = TryApplySingleCellDamage(turn, cellsToDamage, cell, hit, specials);
    const Grid::CellPointers covered = turn.grid.ReferencedCells(mainCell);
    for (const Cell* part : covered) turn.targeting.OnHitToCell(turn.TargetSearch(), *part);
    if (covered.IsEmpty()) turn.targeting.OnHitToCell(turn.TargetSearch(), cell);
    return isApplied;
}

bool PopSystem::ApplyDamageToCells(Turn& turn, Queue& cellsToDamage, const SpecialTileCalculationResult* specials) {
    // Lock removals are taken once, before any hit lands. One that a landing hit adds to this
    // queue waits for a later call, even with no delay.
    cellsToDamage.TakeCurrentFreezeLockRemovals(_lockIds);
    for (const int lockId : _lockIds) turn.settle.RemoveFreezeLock(lockId);

    // Landing a hit can lead back into this method, so each depth fills its own buffer: the outer
    // call uses _landing[0], a nested one _landing[1]. The outer reference stays in use meanwhile,
    // so the container has to keep its elements in place as it grows.
    if (_landing.size() == _depth) _landing.emplace_back();
    std::vector<Hit>& hits = _landing[_depth++];
    bool isApplied = false;
    TargetPicks picks;
    // Landing may queue more hits for the same step, so the queue is asked again until nothing is
    // due. The picks are shared by all these rounds.
    for (cellsToDamage.TakeCurrentHits(hits); !hits.empty(); cellsToDamage.TakeCurrentHits(hits))
        for (const Hit& hit : hits) {
            Cell* cell = FindTarget(turn, hit, picks);
            // Whatever found no target keeps no spawner waiting.
            if (!cell) turn.spawn.RemoveFreezeLock(hit.BoostInfo.Id);
            // The filter comes first and remembers the hit, so a hit that LandHit then refuses
            // still counts as used for its source.
            if (cell && PassesHitFilter(turn.grid, *cell, hit))
                isApplied |= LandHit(turn, cellsToDamage, *cell, hit, specials);
        }
    --_depth;
    return isApplied;
}

Cell* PopSystem::FindTarget(Turn& turn, const Hit& hit, TargetPicks& picks) {
    // A fixed cell wins over a tile id. An id follows the tile to wherever it is now, and gives
    // null once the tile is gone. Without either, only targeting mechanics choose a cell, and they
    // do so at the moment of landing.
    if (hit.HasTarget()) return turn.grid.GetCell(hit.Target);
    if (hit.TargetTileId != Tile::NoId) return turn.grid.FindCellByTileId(hit.TargetTileId);
    return HasAny(hit.DamageSource, DamageSource::TargetingMechanics) ? SelectTarget(turn, hit, picks) : nullptr;
}

// Where a skunk, a propeller or a firework lands. Several in one step share out what can only take so many.
Cell* PopSystem::SelectTarget(Turn& turn, const Hit& hit, TargetPicks& picks) {
    const auto select = [&](TileSpeciality skip) {
        return turn.targeting.SelectTarget(turn.TargetSearch(), hit.DamageSource, hit.Coords, skip);
    };
    const auto holds = [](const Cell* cell, TileSpeciality speciality) {
        return cell && cell->HasTile() && cell->Tile.Speciality == speciality;
    };

    // Each check looks at the current target, so one chosen in place of a gondola is still counted
    // if it turns out to be a hive.
    Cell* target = select(TileSpeciality::None);
    // A path of 6 cells gives a limit of 4: the first four picks see counts 0 to 3 and keep the
    // gondola, the fifth sees 4 and looks elsewhere. The count rises only when a gondola was
    // chosen.
    if (holds(target, TileSpeciality::Gondola) &&
        picks.gondolas++ >= PathFactory::GetGondolaPath(turn.grid, target->Coords()).Count() - 2)
        target = select(TileSpeciality::Gondola);
    if (holds(target, TileSpeciality::Hive) && picks.beehives++ >= turn.reactions.CanHitBeehive(turn, target->Coords()))
        target = select(TileSpeciality::Hive);
    if (holds(target, TileSpeciality::MagicHat) && picks.magicHats++ >= turn.goals.GetLeftGoalCount(GoalType::MagicHat))
        target = select(TileSpeciality::MagicHat);
    // Two skunks that weigh most would spray each other for ever.
    static constexpr int MostSkunksSprayed = 8;
    // This counter is a member and not part of picks, so it runs on from one call of
    // ApplyDamageToCells to the next. The ninth skunk aimed at a skunk is sent elsewhere.
    if (hit.DamageSource == DamageSource::Skunk && holds(target, TileSpeciality::Skunk) &&
        _skunksSprayed++ >= MostSkunksSprayed)
        target = select(TileSpeciality::Skunk);

    if (target && hit.BoostInfo) turn.DeferredTargetSelected(hit.BoostInfo.Id, target->Coords());
    return target;
}

// For which part of its tile a hit counts once: nothing means all of it.
static std::optional<SmallCoords> GetFilterCoords(const Cell& mainCell, const Cell& cell) {
    switch (mainCell.Tile.Speciality) {
    case TileSpeciality::Gondola:
        return {};
    case TileSpeciality::Toad:
        if (cell.Is(CellState::Ivy)) return {};
        // Giving the struck cell lets one source hit several parts of the same tile, once each.
        return cell.Coords();
    case TileSpeciality::Bowling:
        if (mainCell.Tile.GetParam(TileParamEnum::BowlingOpened) == 0) return {};
        return cell.Coords();
    case TileSpeciality::Shelf:
        return cell.Coords();
    default:
        // Every part gives the same key. If a tile has its main cell at (3,3) and one source
        // strikes (3,3) and then (4,3), both hits are filed under (3,3) and the second is refused.
        return mainCell.Coords();
    }
}

// Asking has an effect: a hit that passes is usually stored, so the same question asked again gets
// false. Hits marked NeverFiltered pass without being stored.
bool PopSystem::PassesHitFilter(const Grid& grid, const Cell& cell, const Hit& hit) {
    if (hit.HitSourceUid == Hit::NeverFiltered) return true;
    const Cell& mainCell = grid.GetMainCellReference(cell, false);
    HitIdentifier identifier{hit.DamageSource, hit.HitSourceUid, Tile::NoId, cell.Coords()};
    if (mainCell.HasTile()) {
        identifier.TileId = mainCell.Tile.Id;
        identifier.TargetCoords = GetFilterCoords(mainCell, cell);
    } else {
        if (hit.DamageSource == DamageSource::TukTuk) return true;
        // This source has just emptied the cell.
        if (mainCell.IsNoneOf(CellState::Ivy) && mainCell.HitSourceUid == hit.HitSourceUid) return false;
        // The hit passes unless this source already has an entry for the whole tile or for its
        // main cell. Nothing is stored on this way out.
        if (grid.HasMultiSizeCellReferenceWithMultiSizeTile(cell))
            return std::none_of(_hitFilter.begin(), _hitFilter.end(), [&](const HitIdentifier& known) {
                return known.HitSourceUid == hit.HitSourceUid && known.DamageSource == hit.DamageSource &&
                       (!known.TargetCoords || *known.TargetCoords == SmallCoords(mainCell.Coords()));
            });
    }
    if (std::find(_hitFilter.begin(), _hitFilter.end(), identifier) != _hitFilter.end()) return false;
    _hitFilter.push_back(identifier);
    return true;
}

static bool IsArrow(const Hit& hit) {
    return HasAny(hit.DamageSource, DamageSource::LineBreakerArrow) && hit.BoostInfo.IsOf(BoostKind::LineBreaker);
}

void PopSystem::BlockLineBreaker(const Hit& hit) {
    // Other kinds of hit are ignored here, so callers need not check for an arrow first.
    if (IsArrow(hit)) _blockedLineBreakers.push_back(hit.BoostInfo);
}

// Runs before the damage, so the explosion comes ahead of the actions that it causes. The spawner
// lock of a firework or propeller ends here, on landing; ApplyDamageToCells ends it when no target
// was found.
static void RecordLanding(Turn& turn, const Cell& cell, const Hit& hit) {
    if (hit.DamageSource == DamageSource::FireWorks) {
        turn.AddAction(ActionFireWorksExplosion{hit.BoostInfo.Id, cell.Coords()});
        turn.spawn.RemoveFreezeLock(hit.BoostInfo.Id);
    } else if (hit.DamageSource == DamageSource::Propeller) {
        turn.AddAction(ActionPropellerExplosion{hit.BoostInfo.Id, cell.Coords()});
        turn.spawn.RemoveFreezeLock(hit.BoostInfo.Id);
    } else if (hit.DamageSource == DamageSource::EndGame) {
        turn.AddAction(ActionEndTurnCheckpoint{});
    }
}

// True does not prove that damage was done: a hit on an empty cell gets it too. False means that
// the hit was stopped, and then its additional effect does not run either.
bool PopSystem::TryApplySingleCellDamage(Turn& turn, Queue& cellsToDamage, Cell& cell, const Hit& hit,
                                         const SpecialTileCalculationResult* specials) {
    // Arrows land nearest first within a step, so the cell that stops a line breaker is reached
    // before the cells behind it, whose arrows then end here.
    if (IsArrow(hit) && std::find(_blockedLineBreakers.begin(), _blockedLineBreakers.end(), hit.BoostInfo) !=
                            _blockedLineBreakers.end())
        return false;
    RecordLanding(turn, cell, hit);
    if (cell.HasMultiSizeCellReferenceWithCellOverlay()) {
        if (cell.IsStopsLineBreaker()) BlockLineBreaker(hit);
        return false;
    }

    // The layers of the cell come first. If they take the hit, the tile is spared, but the
    // additional effect below still runs.
    const bool isForCell = TryApplyDirectDamageToCell(turn, cell, hit.GetHitParams());
    Cell& mainCell = turn.grid.GetMainCellReference(cell, false);
    if (mainCell.HasTile() && !isForCell && hit.CanApplyDamageToTile()) {
        const Tile& tile = mainCell.Tile;
        // Blocking comes before the checks that may refuse the damage, so a tile that is immune or
        // cannot be hurt still stops the line.
        if (mainCell.IsStopsLineBreaker()) BlockLineBreaker(hit);
        if (!tile.CanBeDamagedBy(hit.DamageSource, hit.SourceKind)) return false;
        if (tile.Speciality == TileSpeciality::Shelf && cell.ShelfMugCount < 1) return false;
        // A tile can be dead and still in its cell while its own death is being handled. Without
        // this check a nested hit would kill it again.
        if (tile.IsDead() || (hit.ImmuneTiles >= 0 && turn.immuneTiles[hit.ImmuneTiles].Contains(tile.Id)))
            return false;
        ApplySingleDamageToTile(turn, cellsToDamage, mainCell, cell, hit, specials);
    }
    if (hit.AdditionalEffect != AdditionalEffect::None) {
        // The effect gets its own queue so that only its hits land here. Those meant for later
        // steps move on to cellsToDamage.
        Queue extra(turn.hits);
        HandleAdditionalHitEffects(turn, extra, cell, hit);
        ApplyDamageToCells(turn, extra, specials);
        cellsToDamage.Append(extra);
    }
    return true;
}

// This only queues the hits, using the params of the hit that carries the effect; the caller lands
// them.
void PopSystem::HandleAdditionalHitEffects(Turn& turn, Queue& cellsToDamage, Cell& cell, const Hit& hit) {
    if (hit.AdditionalEffect == AdditionalEffect::RowClearer)
        SpecialTileSystem::PopRowBreaker(turn, cellsToDamage, hit.ImmuneTiles, cell, hit.GetHitParams());
    else if (hit.AdditionalEffect == AdditionalEffect::ColumnClearer)
        SpecialTileSystem::PopColumnBreaker(turn, cellsToDamage, hit.ImmuneTiles, cell, hit.GetHitParams());
    else if (hit.AdditionalEffect == AdditionalEffect::SquareClearer)
        SpecialTileSystem::PopSquareClearer(turn, cellsToDamage, cell, nullptr, BombRadius, hit.GetHitParams());
}

// The first layer that takes the hit keeps the tile alive.
static bool TryTakeHit(Turn& turn, TileHit& hit) {
    Tile& tile = hit.mainCell.Tile;
    // While one of these covers holds, the tile's own reaction is not asked and the hit goes on to
    // ReduceHitPoints.
    if (turn.isInitialLoop || tile.IsAnyOf(TileState::SandMod) || tile.GetParam(TileParamEnum::IceLayerCount) > 0 ||
        tile.GetParam(TileParamEnum::ChainLayerCount) > 0)
        return false;
    return tile.TryTakeHit(hit);
}

static void RecordRemovedLayer(Turn& turn, const Cell& mainCell, TileState layer, const HitWaitParams& hit) {
    if (layer == TileState::None) return;
    // The goal is reduced first because the action carries the result.
    const GoalType goal = turn.goals.ReduceGoalOnModRemoveIfNeeded(layer);
    turn.AddAction(ActionRemoveState{mainCell.Tile.Id, mainCell.Coords(), layer, goal, hit});
}

void PopSystem::ApplySingleDamageToTile(Turn& turn, Queue& cellsToDamage, Cell& mainCell, Cell& cell, const Hit& hit,
                                        const SpecialTileCalculationResult* specials) {
    // The offset tells which part of a large tile was struck: main cell (2,2) and struck cell
    // (3,2) give (1,0).
    TileHit taken{turn, mainCell, cell, hit, cellsToDamage, cell.Coords() - mainCell.Coords(), {}};
    // The tile's own reaction may have emptied the cell, and then there is nothing left to damage.
    if (TryTakeHit(turn, taken) || !mainCell.HasTile()) return;

    Tile& tile = mainCell.Tile;
    const HitWaitParams params = hit.GetHitParams();
    const TileState removed = tile.ReduceHitPoints();
    // hasDied can be true for a tile that is alive again. It is then still offered to the
    // reactions, but gets ActionRemoveHp and no ApplyTileDeath.
    const bool hasDied = tile.OnBeforeDieReaction();  // it may be back already
    if (tile.IsDead()) DefineTileKindOnDie(turn, tile);
    bool isCollected = false;
    if (hasDied && tile.IsNoneOf(TileState::SandMod)) {
        const Coords from = specials ? specials->GetSourceCoordIfAny(mainCell.Coords()) : mainCell.Coords();
        isCollected =
            turn.reactions.RegisterTileShouldReactOnDie(turn, {params, from, taken.coordsOffset, taken.skin, tile});
    }
    if (!tile.IsDead()) turn.AddAction(ActionRemoveHp{mainCell.Coords(), tile.Id, params});
    RecordRemovedLayer(turn, mainCell, removed, params);
    // This stays last, because the death may take the tile out of the cell that the reference
    // points into.
    if (tile.IsDead()) ApplyTileDeath(turn, cellsToDamage, mainCell, hit, isCollected, specials);
}

// Tiles that break slowly keep others out of their cells for so many steps.
static void MakeBusy(Turn& turn, Cell& mainCell) {
    int busyTime = 0;
    switch (mainCell.Tile.Asset) {
    case TileAsset::Squid:
    case TileAsset::Bowling:
    case TileAsset::Bush:
    case TileAsset::Safe:
    case TileAsset::IceBar:
    case TileAsset::DynamiteBox:
    case TileAsset::GiantPinata:
    case TileAsset::MetalBar:
    case TileAsset::Shelf:
    case TileAsset::JellyFish:
    case TileAsset::GoldenScarab:
        busyTime = 5;
        break;
    case TileAsset::Toad:
    case TileAsset::MagicHat:
    case TileAsset::Gondola:
    case TileAsset::FireWorks:
    case TileAsset::SlotMachine:
        busyTime = 15;
        break;
    case TileAsset::Sheep:
    case TileAsset::Monkey:
        // Only the main cell becomes busy here; the tiles above block all the cells they cover.
        mainCell.IsBusy = static_cast<int16_t>(mainCell.IsBusy + 8);
        turn.queue.AddBusyCell(mainCell.Coords());
        return;
    default:
        return;
    }
    for (Cell* cell : turn.grid.ReferencedCells(mainCell)) {
        // The time is added to what is left, not put in its place: 2 and 5 make 7, which takes
        // seven calls of Queue::Shift to run out. Shift counts down only registered cells, so a
        // cell left out of AddBusyCell would stay busy.
        cell->IsBusy = static_cast<int16_t>(cell->IsBusy + busyTime);
        turn.queue.AddBusyCell(cell->Coords());
    }
}

// A tile that the board matched by itself keeps its marker while there is something to clear around it.
static bool CanRemoveAssistMarkerOnTileDeathIn(Grid& grid, const Cell& cell) {
    if (!cell.Tile.IsAnyOf(TileState::AutomatchProduct)) return false;
    for (const Cell* near : grid.GetCellsInSquare(cell.Coords(), 3))
        if (near->IsAnyOf(CellState::BackOne | CellState::BackDouble | CellState::Ivy | CellState::Petal) ||
            (near->HasTile() && near->Tile.IsBlocker() && near->Tile != cell.Tile))
            return false;
    return true;
}

void DefineTileKindOnDie(Turn& turn, Tile& tile) {
    // Once the kind is set, another call changes nothing and draws no random number, so both the
    // damage code and KillTile may call this.
    if (tile.Kind != TileKinds::Undefined) return;
    const int place = turn.random.PlaceIn(turn.params.UsedKinds.Count());
    // With no place to pick from, the kind stays Undefined.
    if (place < 0) return;
    tile.Kind = turn.params.UsedKinds[place];
    turn.OnTileKindDefined(tile.Id, tile.Kind);
}

void PopSystem::ApplyTileDeath(Turn& turn, Queue& cellsToDamage, Cell& mainCell, const Hit& hit, bool isCollected,
                               const SpecialTileCalculationResult* specials) {
    if (CanRemoveAssistMarkerOnTileDeathIn(turn.grid, mainCell)) {
        mainCell.Remove(CellState::AssistMarker);
        turn.AddAction(ActionRemoveAssistMarker{mainCell.Coords()});
    }
    // The busy time depends on the asset, so it has to be set while the tile is still in its cell.
    MakeBusy(turn, mainCell);

    const Tile tile = mainCell.Tile;
    // Whoever takes the tile shows how it goes.
    bool skipDestroyAnim = isCollected || turn.goals.GetLeftGoalCount(ToGoalType(tile.Kind)) > 0;
    if (!turn.goals.AreBeingCollectedByGameEvent(tile.Kind, turn))
        skipDestroyAnim |= (specials && specials->HashFormationCoord(mainCell.Coords())) ||
                           HasAny(hit.DamageSource, DamageSource::ForceSkipDestroyAnim) || tile.IsBoost();

    Queue followUp(turn.hits);
    HandleTileDeath(turn, followUp, mainCell, hit.ImmuneTiles, hit.BusyWait, hit.GetHitParams(), skipDestroyAnim);
    // The tile has shielded what lies under it until now. Once it is gone, the same hit may go on
    // to the grass, petals or walls of the cell, but not to ivy.
    if (!mainCell.HasTile() && tile.IsAffectingCellState(hit.DamageSource, false))
        TryApplyCellStateHit(turn, mainCell, false, true, hit.GetHitParams());
    // Lines, bombs and propellers wait for the hits beside them; all others go off at once.
    if (!TileSpecialityHelper::IsNeighbourBreaker(tile.Speciality)) ApplyDamageToCells(turn, followUp, specials);
    // Whatever has not landed passes to the caller's queue. If it is due, the loop in
    // ApplyDamageToCells takes it on its next round.
    cellsToDamage.Append(followUp);
}

}  // namespace Zelk
