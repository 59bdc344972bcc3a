/*
 * A dead tile is sent to the one reaction that DeathOf finds for it: spawning elsewhere, spreading
 * around or being collected. Collecting lowers the goals first, then adds one action for each goal
 * touched, and last looks at which tiles have lost their purpose. Those are either flagged as
 * empty through MarkAll or removed through KillAll. Bees still on their way count as well, so that
 * hives do not bring more than are wanted.
 */
#include "match3/rules/TileMapper.h"
#include "match3/rules/TileRules.h"
#include "match3/rules/turn/TileHitReactionHandler.h"
#include "match3/rules/turn/Turn.h"

// Which reaction a tile has, the goals it counts for, and what happens to tiles that nobody wants any more.
namespace Zelk {

// AnimalMod matters only where the rules name no reaction. A tile whose speciality spawns
// something keeps that reaction even with the state set.
static TileDeath DeathOf(const Tile& tile) {
    const TileDeath death = RulesOf(tile.Speciality).Death;
    return death == TileDeath::Nothing && tile.IsAnyOf(TileState::AnimalMod) ? TileDeath::Collected : death;
}

void TileHitReactionHandler::HandleReaction(Turn& turn, const TileReactRecord& record) {
    switch (DeathOf(record.Tile)) {
    case TileDeath::SpawnsAnywhere:
        return HandleSpawnTileAtRandomPosition(turn, record);
    case TileDeath::SpawnsAround:
        return HandleSpawnSquareTile(turn, record);
    case TileDeath::Collected:
        return HandleCollectGoal(turn, record);
    case TileDeath::Nothing:
        break;
    }
}

void TileHitReactionHandler::HandleCollectGoal(Turn& turn, const TileReactRecord& record) {
    const Tile& tile = record.Tile;
    // Recorded before the early return, so tiles that count for no goal are listed as destroyed
    // too.
    turn.record.Destroyed.Add(tile);
    const GoalsSystem::AffectedGoals goals = turn.goals.ReduceGoalsOnTileDestroyIfNeeded(tile, turn);
    if (goals.IsEmpty()) return;
    // The colour test also guards the index into sameTileMatches below, which is the number of the
    // tile's kind.
    const bool isMatched = record.Hit && record.Hit->HasMatchSet && IsColored(tile.Kind);
    // A tile that an event collects for its colour flies in that colour.
    const int eventSkin = tile.IsAnyOf(TileState::GameEventLabel) ? -1 : static_cast<int>(tile.Kind);
    for (const GoalType goal : goals)
        turn.AddAction(ActionCollectGoal{
            .GoalType = goal,
            .From = record.TileCoords,
            .CoordsOffset = record.CoordsOffset,
            .TileId = tile.Id,
            .Skin = goal == GoalType::GameEventScore ? eventSkin : record.Skin.value_or(-1),
            .SameTileCount = isMatched ? turn.sameTileMatches[static_cast<int>(tile.Kind)].Count() : 0,
            .PowerUp = tile.IsBoost() ? tile.Speciality : TileSpeciality::None,
            .Hit = record.Hit});
    // These fly off whole.
    if (tile.Speciality == TileSpeciality::DropItem || tile.Speciality == TileSpeciality::Propeller ||
        (record.Hit && record.Hit->DamageSource == DamageSource::PropellerCombo))
        turn.record.Actions.ModifyNewest<ActionVisualizeTileDestroy>([&](ActionVisualizeTileDestroy& destroy) {
            // The flag is only ever raised, so a value set earlier survives. The returned value
            // says whether this was the action of the tile in question.
            destroy.IsCollectedWhole |= destroy.TileId == tile.Id;
            return destroy.TileId == tile.Id;
        });
    // Both checks read the goals after the reduction above, so the tile that fills the last toad
    // goal also clears the remaining toads.
    MarkMagicHatsOnGridOutOfRabbitsIfNeeded(turn);
    if (turn.goals.GetLeftGoalCount(GoalType::Toad) <= 0) KillAll(turn, TileState::ToadMod);
}

// Records without a tile belong to counters that ran out, and Exists drops them before their death
// is looked up.
int TileHitReactionHandler::GetPendingGoalCollectionReactionsForGoal(GoalType goal) const {
    int count = 0;
    for (const TileReactRecord& record : _deaths)
        count += record.Tile.Exists() && DeathOf(record.Tile) == TileDeath::Collected &&
                 GoalState::IsTileGridBasedGoalRelatedItem(record.Tile, goal);
    return count;
}

// Bees that are waiting to spawn, dying or on the board are taken off the goal. With 5 wanted, 1
// waiting, 1 dying and 2 on the board, 1 is left. The result can fall below zero, so compare it
// with < 1 and not with == 0.
int TileHitReactionHandler::CanHitBeehive(const Turn& turn, Coords coords) const {
    const Cell* hive = turn.grid.GetCell(coords);
    if (hive && hive->Tile.GetParam(TileParamEnum::BeeHiveOutOfBeesFlag) == 1) return 0;
    int wanted = turn.goals.GetLeftGoalCount(GoalType::Bee);
    if (wanted <= 0) return 0;
    for (const DelayedSpawn& spawn : _delayedSpawns) wanted -= spawn.asset == TileAsset::Bee;
    for (const TileReactRecord& record : _deaths) wanted -= record.Tile.Speciality == TileSpeciality::Bee;
    return wanted - turn.grid.CountAllTiles([](const Tile& tile) { return tile.Speciality == TileSpeciality::Bee; });
}

// The set is complete before it is returned, so callers can change or kill the tiles while they
// walk through it.
static CellSet FindTiles(const Grid& grid, TileState mod) {
    CellSet cells;
    for (const Cell& cell : grid.Cells())
        if (cell.HasTile() && cell.Tile.IsAnyOf(mod)) cells.Add(cell.Coords());
    return cells;
}

void TileHitReactionHandler::MarkHivesOnGridOutOfBeesIfNeeded(Turn& turn) {
    const int wanted = turn.goals.GetLeftGoalCount(GoalType::Bee);
    int bees = FindTiles(turn.grid, TileState::BeeMod).Count();
    for (const DelayedSpawn& spawn : _delayedSpawns) bees += spawn.asset == TileAsset::Bee;
    // With 3 bees wanted, 2 on the board and 1 waiting to spawn, the hives are marked, as no
    // further bee is needed.
    if (wanted <= 0 || bees >= wanted) MarkAll(turn, TileState::HiveMod, TileParamEnum::BeeHiveOutOfBeesFlag);
}

void TileHitReactionHandler::MarkMagicHatsOnGridOutOfRabbitsIfNeeded(Turn& turn) {
    if (turn.goals.GetLeftGoalCount(GoalType::MagicHat) < 1)
        MarkAll(turn, TileState::MagicHatMod, TileParamEnum::MagicHatOutOfRabbitsFlag);
}

void TileHitReactionHandler::MarkAll(Turn& turn, TileState mod, TileParamEnum flag) {
    CellSet open;
    // Tiles that already carry the flag are left out, so repeated calls add no actions and make no
    // cell busy again.
    for (const Coords coords : FindTiles(turn.grid, mod))
        if (turn.grid.GetCell(coords)->Tile.GetParam(flag) != 1) open.Add(coords);
    if (open.IsEmpty()) return;
    // One sync over all the cells is recorded ahead of the single changes, so it must stay before
    // the loop.
    turn.AddAction(ActionSyncCoords{open});
    for (const Coords coords : open) {
        Tile& tile = turn.grid.GetCell(coords)->Tile;
        tile.SetParam(flag, 1);
        turn.AddAction(ActionChangeTileParam{tile.Id, coords, {{flag, 1}}, {}});
        NewBusyCells.AddOnce(coords);
    }
}

// Callers may come here again and again once a goal is filled; with no such tile left, not even
// the sync is recorded.
void TileHitReactionHandler::KillAll(Turn& turn, TileState mod) {
    const CellSet cells = FindTiles(turn.grid, mod);
    if (cells.IsEmpty()) return;
    turn.AddAction(ActionSyncCoords{cells});
    for (const Coords coords : cells) {
        turn.pop.KillTile(turn, turn.queue, *turn.grid.GetCell(coords), HitWaitParams{});
        NewBusyCells.AddOnce(coords);
    }
}

void TileHitReactionHandler::RemoveAllScarabs(Turn& turn) {
    if (turn.goals.GetLeftGoalCount(GoalType::GoldenScarab) <= 0) KillAll(turn, TileState::GoldenScarabMod);
}

}  // namespace Zelk
