/*
 * Picks targets across the board and queues a hit for each, with an action that shows the same
 * targets. RemoveAllColorTiles strikes the tiles of the given colours,
 * ChangeAllColorTilesIntoAndHit first turns them into boosters, and the whirlpool and dynamite
 * share ApplyWhirlpoolToGrid. Targets are gathered before the hits are queued, and nothing lands
 * here, so tiles can still be read from the grid while the hits are built. Draws from turn.random
 * depend on the order of the calls.
 */
#include "match3/rules/M3Constants.h"
#include "match3/rules/TileFactory.h"
#include "match3/rules/turn/SpecialTileSystem.h"
#include "match3/rules/turn/Turn.h"

#include <algorithm>
#include <cmath>

// Colour bombs alone and with others, and what else hits the whole board.
namespace Zelk::SpecialTileSystem {

using enum CardinalDirections;

static Hit BoltHit(Coords target, int boltId, bool isCombo, int hitSourceUid) {
    Hit hit = CellHit(target, DamageSource::RemoveColorTiles, M3Constants::BusyTime);
    hit.BoostInfo = BoltInfo(boltId, isCombo);
    hit.HitSourceUid = hitSourceUid;
    return hit;
}

static void CollectForRace(Turn& turn, Coords first, Coords second, float duration, int tiles, int perTile) {
    // The count is at least 1, even for a bomb that found no targets: 0 tiles at 3 each still
    // collect 1.
    if (turn.params.IsCollectRaceRunning)
        turn.AddAction(ActionSpawnDiscoRushCollect{first, second, duration, std::max(1, perTile * tiles)});
}

static TileKinds DrawKind(Turn& turn) {
    const int place = turn.random.PlaceIn(turn.params.UsedKinds.Count());
    return place < 0 ? TileKinds::None : turn.params.UsedKinds[place];
}

static bool IsTargetOf(const Cell& cell, const FixedList<TileKinds, 8>& kinds) {
    return cell.HasTile() && kinds.Contains(cell.Tile.Kind) && cell.IsColorBombTargetable() &&
           !cell.Tile.IsAnyOf(TileState::IgnoreColorBombTargeting);
}

// A strength below 1 spares the first targets of the board; one above 1 takes more colours.
static CoordsList GetTargets(const Turn& turn, int immuneTiles, FixedList<TileKinds, 8>& kinds) {
    const float strength = turn.params.Settings->SuperDiscoBall;
    // Colours are dropped from the end until at most ceil(strength) are left: 1.5 keeps two, 1
    // keeps one, and 0 drops them all, so nothing is targeted. The list is the caller's own, so
    // the caller sees the shortened one afterwards. The check for an empty list stops the loop
    // when the strength is negative.
    while (static_cast<float>(kinds.Count()) > std::ceil(strength) && !kinds.IsEmpty())
        kinds.RemoveAt(kinds.Count() - 1);
    CoordsList found, targets;
    // A negative immuneTiles means that no tile is immune; otherwise it is the index of a set of
    // tile ids in turn.immuneTiles.
    for (const Cell& cell : turn.grid.Cells())
        if (IsTargetOf(cell, kinds) && (immuneTiles < 0 || !turn.immuneTiles[immuneTiles].Contains(cell.Tile.Id)))
            found.Add(cell.Coords());
    const int spared =
        strength > 0 && strength < 1 ? static_cast<int>(strength * static_cast<float>(found.Count())) : 0;
    for (int i = spared; i < found.Count(); ++i) targets.Add(found[i]);
    return targets;
}

void RemoveAllColorTiles(Turn& turn, Queue& queue, int immuneTiles, Cell& colorBombCell,
                         FixedList<TileKinds, 8> kinds) {
    const Coords center = colorBombCell.Coords();
    const CoordsList targets = GetTargets(turn, immuneTiles, kinds);
    // The draw is made even when kinds[0] replaces it. Making it conditional would change how many
    // draws are taken from turn.random, and with that what later draws give.
    TileKinds sourceKind = DrawKind(turn);
    if (!kinds.IsEmpty() && kinds[0] != TileKinds::None) sourceKind = kinds[0];
    const SimulationSettings& settings = *turn.params.Settings;
    const float duration = settings.BoltRegularMinDuration + settings.AdditionalDelayForBoltRegular;
    turn.AddAction(ActionCombineBoltRegularTile{center, duration});

    for (const CardinalDirections direction : {N, E, S, W}) {
        const Coords beside = CardinalDirectionsHelper::GoSingleCardinalDirection(center, direction);
        if (!turn.grid.Contains(beside)) continue;
        Hit hit = CellHit(beside, DamageSource::AdjacentFromBoost, M3Constants::BusyTime);
        hit.SourceKind = sourceKind;
        queue.AppendHit(0, hit);
    }
    ClearAndBusyCell(turn, queue, colorBombCell, {}, M3Constants::BusyTime, false);
    CollectForRace(turn, center, Coords::OutOfGrid, duration, targets.Count(), settings.DiscoRushSimpleTileMatch);

    const int id = turn.level.TakeEffectId();
    AddFreezeLock(turn, queue, 0);
    Hit own = BoltHit(center, id, false, id);
    own.SourceKind = sourceKind;
    queue.AppendHit(0, own);
    for (const Coords target : targets) {
        const Tile& tile = turn.grid.GetCell(target)->Tile;
        Hit hit = BoltHit(target, id, false, id);
        hit.SourceKind = tile.Kind;
        queue.AppendHit(0, hit);
        // Each bolt also reaches the neighbours of its target; those hits are queued right behind
        // the bolt's own and carry the same id.
        for (const Hit& adjacent : GetAdjacentHits(hit, tile, turn.grid, N_E_S_W, id)) queue.AppendHit(0, adjacent);
    }
    turn.AddAction(ActionSpawnLightningBoltsChain{id, center, targets, duration});
    turn.goals.OnGoalsReceived(GoalActionSpecial(center, GoalActionType::ColorBombAndSimpleTile, TileKinds::None),
                               turn);
}

static Hit WhirlpoolHit(Coords target, int id) {
    Hit hit = CellHit(target, DamageSource::Whirlpool, M3Constants::BusyTime);
    hit.BoostInfo = WhirlpoolInfo(id);
    hit.HitSourceUid = id;
    return hit;
}

// Hits the whole board but the cells from which it comes.
static CellSet ApplyWhirlpoolToGrid(Turn& turn, Queue& queue, int id, Coords first, Coords second, int delay) {
    // The lock gets the same delay as the hits, so both are due together. The returned set holds
    // exactly the cells that were hit, for the action to show. Dynamite has one source cell and
    // passes OutOfGrid as the second, which matches no cell.
    CellSet cells;
    AddFreezeLock(turn, queue, delay);
    for (const Cell& cell : turn.grid.Cells()) {
        const Coords coords = cell.Coords();
        if (coords == first || coords == second || cell.HasMultiSizeCellReferenceWithCellOverlay()) continue;
        queue.AppendHit(delay, WhirlpoolHit(coords, id));
        cells.Add(coords);
    }
    return cells;
}

void WhirlpoolAllTiles(Turn& turn, Queue& queue, Cell& firstCell, Cell& secondCell) {
    const int id = turn.level.TakeEffectId();
    const Coords first = firstCell.Coords(), second = secondCell.Coords();
    const CellSet cells = ApplyWhirlpoolToGrid(turn, queue, id, first, second, 0);
    CollectForRace(turn, first, second, 2, cells.Count(), turn.params.Settings->DiscoRushSimpleTileMatch);
    turn.AddAction(ActionWhirlpool{id, cells, first, second});
    // The pass over the grid left these two out, so they are cleared directly. The hit is passed
    // along with applyCellStateHit set, so that what lies in these cells can be struck as well.
    for (Cell* cell : {&firstCell, &secondCell}) {
        Hit hit = WhirlpoolHit(cell->Coords(), id);
        hit.HitSourceUid = Hit::NeverFiltered;
        ClearAndBusyCell(turn, queue, *cell, hit.GetHitParams(), M3Constants::BusyTime, true);
    }
    turn.goals.OnGoalsReceived(GoalActionSpecial(first, GoalActionType::Whirlpool, TileKinds::None), turn);
}

void DynamiteBlastAllTiles(Turn& turn, Queue& queue, Cell& firstCell) {
    const int id = turn.level.TakeEffectId();
    const Coords center = firstCell.Coords();
    turn.AddAction(
        ActionDynamiteBlast{id, ApplyWhirlpoolToGrid(turn, queue, id, center, Coords::OutOfGrid, 1), center});
}

// Queues hits and nothing else: no effect id, lock or action. Tiles are chosen by whether they
// accept whirlpool damage, while the hit itself is carried as a bomb's.
void AlmostEmptyRemoveAllTiles(Turn& turn, Queue& queue) {
    for (const Cell& cell : turn.grid.Cells())
        if (!cell.HasMultiSizeCellReferenceWithCellOverlay() && cell.HasTile() &&
            HasAny(cell.Tile.AllowedDamageSource(), DamageSource::Whirlpool))
            queue.AppendHit(0, CellHit(cell.Coords(), DamageSource::Bomb, M3Constants::BusyTime));
}

// A colour bomb with another booster: a whole colour turns into that booster and goes off

static TileKinds GetComboKind(Turn& turn, const Tile& partner) {
    // A partner without a colour takes the top colour of the board, and only when there is none is
    // a colour drawn.
    if (partner.Kind != TileKinds::None) return partner.Kind;
    const FixedList<TileKinds, 8> top = turn.grid.GetTopTileKinds(true);
    return top.IsEmpty() || top[0] == TileKinds::None ? DrawKind(turn) : top[0];
}

// Bombs and propellers use up no draw. For every other speciality each tile draws anew, so a
// colour bomb joined with a row breaker leaves a mix of row and column breakers.
static TileAsset DrawAsset(Turn& turn, TileSpeciality speciality) {
    if (speciality == TileSpeciality::Bomb) return TileAsset::Bomb;
    if (speciality == TileSpeciality::Propeller) return TileAsset::Propeller;
    return turn.random.Next(2) == 0 ? TileAsset::RowBreaker : TileAsset::ColumnBreaker;
}

// The old tile goes when its bolt arrives.
static void ConvertTile(Turn& turn, Queue& queue, Cell& cell, TileSpeciality speciality, int waitLink) {
    // The removal carries the wait link of the bolt meant for this cell. Busy time is 0 because a
    // new tile goes into the cell at once, and its id comes from the grid's running count of
    // spawned tiles.
    const HitWaitParams bolt{.OptionalWaitLink = waitLink, .HitSourceUid = HitWaitParams::NoSource};
    ClearAndBusyCell(turn, queue, cell, bolt, 0, false);
    const TileAsset asset = DrawAsset(turn, speciality);
    cell.AddTile(TileFactory::CreateTileByAsset(turn.grid.TilesSpawnedCount++, asset,
                                                {Creator::ColorBombCombo, cell.Coords()}, TileKinds::None));
    turn.AddAction(ActionAddTile{cell.Coords(), cell.Tile});
    turn.AddAction(ActionPlayTileAnim{cell.Coords(), TileLayerViewAnims::FormationByBoltIntro,
                                      turn.params.Settings->FormationByBoltIntroTime});
}

static CoordsList GetComboTargets(const Turn& turn, Coords center, Coords special, TileKinds kind) {
    CoordsList targets;
    for (const Cell& cell : turn.grid.Cells())
        if (cell.Coords() != special && IsTargetOf(cell, {kind}) && !cell.Tile.HasMultipleArmorLayer())
            targets.Add(cell.Coords());
    const LightningsTargetingOrderType order = turn.params.Settings->LightningsOrderType;
    // The order decides which wait link a target gets. Squared distances are enough to compare:
    // from (4, 4), the cell (5, 4) has 1 and comes before (6, 5) with 5. Any other order type but
    // Random keeps the order of the grid.
    if (order == LightningsTargetingOrderType::ByAscendingDistance) {
        const auto distance = [&](Coords c) {
            return (c.X - center.X) * (c.X - center.X) + (c.Y - center.Y) * (c.Y - center.Y);
        };
        InsertionSort(targets.begin(), targets.end(), [&](Coords a, Coords b) { return distance(a) < distance(b); });
    } else if (order == LightningsTargetingOrderType::Random) {
        turn.random.Aside().DeterministicShuffle(targets, targets.Count());
    }
    return targets;
}

static void CelebrateCombo(Turn& turn, Coords center, Coords special, const Tile& partner, TileKinds kind) {
    const bool isBomb = partner.Speciality == TileSpeciality::Bomb;
    turn.AddAction(ActionPlayTileAnim{special, TileLayerViewAnims::FormationByBoltIntro});
    turn.AddAction(ActionPowerUpVoiceover{});
    turn.AddAction(ActionCharacterAnimationPlay{isBomb ? Match3CharacterAnim::Celebration_04
                                                       : Match3CharacterAnim::Celebration_03});
    turn.goals.OnGoalsReceived(GoalActionSpecial(center, GoalActionType::ColorBombAndSpecialTile, TileKinds::None),
                               turn);
    turn.goals.OnGoalsReceived(GoalActionRemovedTile(special, partner, DamageSource::None), turn);
    turn.AddAction(ActionSpawnBoltBoosterCombo{center, special, kind});
}

void ChangeAllColorTilesIntoAndHit(Turn& turn, Queue& queue, int immuneTiles, Cell& colorBombCell,
                                   Cell& specialTileCell, TileSpeciality speciality) {
    const Coords center = colorBombCell.Coords(), special = specialTileCell.Coords();
    // A copy, since it is read to the end of the method. The kind is found before the colour bomb
    // is cleared, the targets after it.
    const Tile partner = specialTileCell.Tile;
    const TileKinds kind = GetComboKind(turn, partner);
    ClearAndBusyCell(turn, queue, colorBombCell, {}, M3Constants::BusyTime, false);
    const CoordsList targets = GetComboTargets(turn, center, special, kind);
    CelebrateCombo(turn, center, special, partner, kind);
    const SimulationSettings& settings = *turn.params.Settings;
    CollectForRace(turn, center, Coords::OutOfGrid, settings.BoltBoosterMinDuration, targets.Count(),
                   settings.DiscoRushSpecialTileMatch);

    const bool isPropeller = speciality == TileSpeciality::Propeller;
    const int id = turn.level.TakeEffectId();
    // Reserves a run of ids, one for each target: if nextEffectId is 11 and there are 3 targets,
    // they get 11, 12 and 13, and it moves on to 14. The action gets only the first, so target i
    // must use firstLink + i.
    const int firstLink = turn.level.nextEffectId;
    turn.level.nextEffectId += targets.Count();
    const int specialLink = isPropeller ? 0 : turn.level.TakeEffectId();
    turn.AddAction(ActionSpawnLightningBoltsFromPoint{id, firstLink, specialLink, center, targets,
                                                      settings.BoltBoosterMinDuration, kind, speciality});

    AddFreezeLock(turn, queue, 0);
    queue.AppendHit(0, BoltHit(center, id, true, Hit::NeverFiltered));
    if (immuneTiles < 0 || !turn.immuneTiles[immuneTiles].Contains(partner.Id)) {
        Hit hit = BoltHit(special, id, true, id);
        hit.OptionalWaitLink = specialLink;
        queue.AppendHit(0, hit);
    }
    for (int i = 0; i < targets.Count(); ++i) {
        Cell& cell = *turn.grid.GetCell(targets[i]);
        // A tile with an event label keeps its place in the list but is not replaced, so its link
        // goes unused and the later ones still match. For the others the conversion comes before
        // the hit is queued, so the hit meets the new booster instead of the old tile.
        const bool isConverted = cell.Tile.IsNoneOf(TileState::GameEventLabel);
        if (isConverted) ConvertTile(turn, queue, cell, speciality, firstLink + i);
        queue.AppendHit(0, BoltHit(targets[i], id, true, isConverted ? id : Hit::NeverFiltered));
    }
    if (isPropeller) turn.AddAction(ActionLockBoltCreatedTilesForRemove{speciality, targets});
    turn.AddAction(ActionEndTurnCheckpoint{});
}

}  // namespace Zelk::SpecialTileSystem
