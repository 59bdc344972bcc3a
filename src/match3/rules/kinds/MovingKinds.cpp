/*
 * These rules answer a hit with an action of the tile: a gondola moves on, a skunk sets off its
 * own removal, a tuk-tuk waits for its drive. The hit rules return true when the hit has been used
 * up and false when it has not. The booster rules only read the tile and the grid, and say
 * beforehand whether a booster may be spent there. Both sides ask PathFactory and IsWayFree about
 * a gondola's way, so a change to one must be matched in the other.
 */
#include "match3/rules/kinds/TileHit.h"
#include "match3/rules/kinds/TileKindRules.h"
#include "match3/rules/search/RoutingCellSystem.h"
#include "match3/rules/turn/SpecialTileSystem.h"

// Tiles that a hit makes do something instead of wearing them down.
namespace Zelk {

using P = TileParamEnum;

// Its own cell, the next one and the one after that: without all three a gondola stays.
static constexpr int GondolaShortestWay = 3;

// The tile is looked for in the main cell, so a cell that is merely covered by a larger tile
// counts as taken too. A place off the board is not free.
static bool IsWayFree(const Grid& grid, Coords ahead) {
    const Cell* cell = grid.GetCell(ahead);
    return cell && !grid.GetMainCellReference(*cell, false).HasTile();
}

// The way must have three cells at least, since the second and third are read without a check.
static void MoveGondola(TileHit& hit, const CoordsList& way) {
    Turn& turn = hit.turn;
    const Coords next = way[1], ahead = way[2];
    Cell& target = *turn.grid.GetCell(next);
    const int orientation = PathFactory::GetGondolaOrientation(next, ahead);
    const Coords size = PathFactory::GetGondolaSize(orientation);
    const bool isReached = turn.grid.GetCell(ahead)->Is(CellState::FlagEnd);
    const HitWaitParams params = hit.hit.GetHitParams();

    // From here on the gondola lives in the target cell. The caller's tile reference now shows
    // what was swapped back, so the steps below use target.Tile.
    hit.mainCell.SwapTileWith(target);
    turn.HandleGondolaMovementAction(target.Tile, hit.mainCell.Coords(), next, ahead, orientation, isReached, params);
    // The gondola is turned for the step after this one, from next to ahead.
    Tile::Params changes{{P::SizeX, size.X}, {P::SizeY, size.Y}, {P::GondolaOrientation, orientation}};
    if (isReached) changes.Add({P::GondolaReached, 1});
    const ActionChangeTileParam turnRound{target.Tile.Id, next, changes, params};
    turnRound.Apply(turn.grid);
    turn.AddAction(turnRound);
    if (!isReached) return;
    turn.goals.TryReduceGoalIfNeeded(GoalType::Gondola);
    turn.pop.KillTile(turn, hit.cellsToDamage, target, params);
}

bool TryApplyGondolaDamage(Tile& tile, TileHit& hit) {
    // What flies to it gives it a push, which moves it a step later wherever it is by then.
    if (HasAny(hit.hit.DamageSource, DamageSource::TargetingMechanics)) {
        Hit push = hit.hit;
        push.Target = Coords::OutOfGrid;
        push.TargetTileId = tile.Id;
        push.PreviousDamageSource = hit.hit.DamageSource;
        // With its old source the push would enter this branch again and be put off once more.
        push.DamageSource = DamageSource::Gondola;
        push.SourceKind = TileKinds::None;
        hit.cellsToDamage.AppendHit(1, push);
        return true;
    }
    const CoordsList way = PathFactory::GetGondolaPath(hit.turn.grid, hit.mainCell.Coords());
    // The count is tested first because way[2] exists only from three cells on.
    if (way.Count() < GondolaShortestWay || !IsWayFree(hit.turn.grid, way[2])) return false;
    MoveGondola(hit, way);
    return true;
}

// Only its own drive ends it.
bool TryApplyTukTukDamage(Tile& tile, TileHit& hit) {
    // The source must be exactly TukTuk, not a mix that contains it. Other hits are swallowed
    // without a trace.
    if (tile.GetParam(P::TukTukCount) != 0 || hit.hit.DamageSource != DamageSource::TukTuk) return true;
    tile.MarkAsDead();
    return false;
}

bool TryApplySkunkDamage(Tile& tile, TileHit& hit) {
    SpecialTileSystem::RemoveWithSkunkHit(hit.turn, hit.cellsToDamage, tile, hit.hit, hit.cell);
    return true;
}

// A gondola with a way of three cells or more takes a booster only if way[2] is free; a shorter
// way does not refuse it.
bool CanBoosterHitGondola(const Tile& tile, BoosterItem, const Cell& cell, const Grid& grid) {
    if (tile.GetParam(P::GondolaReached) > 0) return false;
    const CoordsList way = PathFactory::GetGondolaPath(grid, cell.Coords());
    return way.Count() < GondolaShortestWay || IsWayFree(grid, way[2]);
}

bool CanBoosterHitTukTuk(const Tile&, BoosterItem, const Cell&, const Grid&) { return false; }

// A flag of 0 lets boosters in, and 1 or more keeps them out.
bool CanBoosterHitHive(const Tile& tile, BoosterItem, const Cell&, const Grid&) {
    return tile.GetParam(P::BeeHiveOutOfBeesFlag) < 1;
}

bool CanBoosterHitMagicHat(const Tile& tile, BoosterItem, const Cell&, const Grid&) {
    return tile.GetParam(P::MagicHatOutOfRabbitsFlag) < 1;
}

}  // namespace Zelk
