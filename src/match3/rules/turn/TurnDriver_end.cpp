/*
 * Frames the main loop of a turn. PreProcess works on the board after the input was accepted and
 * before anything falls; PostProcess runs once the board rests, and may start the main loop again
 * when sand has grown and no move is left. Win only fills a list of end-game actions. The main
 * loop hands them to Execute one at a time and lets the board settle in between, so the
 * destruction of boosters, which needs several passes, keeps its progress in members.
 */
#include "match3/rules/M3Constants.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/search/AutoBoosterInputFactory.h"
#include "match3/rules/turn/SandHandler.h"
#include "match3/rules/turn/TurnDriver.h"

#include <algorithm>

// What surrounds the falling: cracks and tornadoes before a move, clocks, healing and sand after it, and the bonus time
// of a won level.
namespace Zelk {

void TurnDriver::PreProcess() {
    bool isAnyCracked = false;
    for (Cell& cell : _grid.Cells())
        if (cell.Is(CellState::IsCracked)) {
            cell.Remove(CellState::IsCracked);
            isAnyCracked = true;
        }
    if (isAnyCracked) _turn.AddAction(ActionRemoveCrackedState{});
    MoveTornadoes();
}

void TurnDriver::MoveTornadoes() {
    CoordsList tornadoes, targets;
    for (const Cell& cell : _grid.CellsReversed()) {
        if (cell.Tile.Speciality == TileSpeciality::Tornado) tornadoes.Add(cell.Coords());
        // Rivers stay free for gondolas.
        if (cell.IsBaseCellMatchable() && cell.IsNoneOf(CellState::Water | CellState::FlagEnd) &&
            (cell.CanAcceptTile() || (cell.HasTile() && cell.Tile.IsNoneOf(TileState::NotTornadoble))))
            targets.Add(cell.Coords());
    }
    ActionMoveTornadoTiles action;
    // TakeRandom removes the cell it returns, so no two tornadoes land on the same one. With three
    // tornadoes and two targets, the third stays where it is.
    for (const Coords tornado : tornadoes)
        if (!targets.IsEmpty()) action.FromToCoords.Add({tornado, TakeRandom(targets)});
    if (action.FromToCoords.IsEmpty()) return;
    // Whatever lies on a target has to be destroyed while it is still in its cell; Apply moves the
    // tornadoes next.
    for (const auto& [from, to] : action.FromToCoords)
        if (Cell& cell = *_grid.GetCell(to); cell.HasTile()) DestroyByTornado(cell);
    action.Apply(_grid);
    _turn.AddAction(action);
}

void TurnDriver::DestroyByTornado(Cell& cell) {
    const HitWaitParams hit{.Coords = cell.Coords(), .DamageSource = DamageSource::Tornado};
    // A tile caught in motion gets its recorded path closed first; the copy below is taken after
    // that.
    if (cell.Tile.IsAnyOf(TileState::InTransition)) _turn.FinalHandleMovementAction(cell.Tile, cell.Coords());
    const Tile tile = cell.Tile;
    _turn.AddAction(ActionRemoveTile{cell.Coords(), tile.Id, tile.State, hit});
    if (cell.Tile.OnBeforeDieReaction())
        _turn.reactions.RegisterTileShouldReactOnDie(_turn, {.Hit = hit, .TileCoords = cell.Coords(), .Tile = tile});
    _turn.goals.OnGoalsReceived(GoalActionRemovedTile(cell.Coords(), tile, DamageSource::Tornado), _turn);
    // Comes last: the reaction and the goals are told about the tile while the cell still holds
    // it.
    cell.HardRemoveTile(0);
}

// Clocks, healing and sand run even on a won level, but the win is kept whatever they report. A
// level lost for want of a shuffle keeps that result even if the time of a tile is up.
void TurnDriver::PostProcess() {
    SimulationResult& result = _turn.record.Result;
    const bool isTimeUp = TickDown();
    RestoreHealth();
    // Sand can take the last move; the main loop then runs again and may shuffle.
    const bool isSandGrown = SandHandler::GrowSand(_turn);
    // A level that is won stays won.
    if (result == SimulationResult::SuccessWin) return;
    if (isTimeUp && result != SimulationResult::SuccessShuffleLose)
        result = SimulationResult::SuccessTickingBombLose;
    else if (isSandGrown && !SearchMatchesSystem::SearchForAnyPossibleMove(_grid, false))
        MainSimulationLoop();
    PlacePendingBoosters();
}

// True when the time of some tile is up.
bool TurnDriver::TickDown() {
    // There is no early return: each ticking tile loses one even after another has run out. A
    // count of 1 drops to 0 and ends the time, a count of 2 does not.
    bool isTimeUp = false;
    for (Cell& cell : _grid.CellsReversed()) {
        if (!cell.HasTile() || !cell.Tile.IsAnyOf(TileState::TickingMod)) continue;
        const int left = cell.Tile.GetParam(TileParamEnum::TickingCount) - 1;
        cell.Tile.SetParam(TileParamEnum::TickingCount, left);
        _turn.AddAction(ActionReduceTicking{cell.Coords(), 1});
        isTimeUp = isTimeUp || left <= 0;
    }
    return isTimeUp;
}

// Some tiles are whole again after a turn in which nobody hit them.
void TurnDriver::RestoreHealth() {
    // A tile with a healing value of 3 that an earlier turn left at 1 AdjacentHp goes back to 3,
    // unless the record of this turn shows a hit on it.
    for (Cell& cell : _grid.Cells()) {
        const int health = cell.Tile.GetParam(TileParamEnum::PerTurnAutoHealHpValue);
        if (!cell.Tile.HasParam(TileParamEnum::PerTurnAutoHealHpValue) || WasHit(cell.Tile.Id) ||
            cell.Tile.GetParam(TileParamEnum::AdjacentHp) >= health)
            continue;
        cell.Tile.SetParam(TileParamEnum::AdjacentHp, health);
        // The player sees it at once, not when all has fallen; unless the tile was not there yet.
        const int step = cell.Tile.Id < _firstNewTileId ? 1 : _turn.currentTurn;
        _turn.record.AddLogicalAction(step, ActionChangeTileParam{.TileId = cell.Tile.Id,
                                                                  .Coords = cell.Coords(),
                                                                  .TileParam = {{TileParamEnum::AdjacentHp, health}}});
    }
}

// The record is the evidence: a change of AdjacentHp that is not recorded as an
// ActionChangeTileParam does not count as a hit, and the tile would heal.
bool TurnDriver::WasHit(int tileId) const {
    const auto& actions = _turn.record.Actions;
    for (int place = 0; place < actions.Count(); ++place) {
        const auto* change = actions.As<ActionChangeTileParam>(place);
        if (change && change->TileId == tileId &&
            std::any_of(change->TileParam.begin(), change->TileParam.end(),
                        [](const TileParam& param) { return param.Param == TileParamEnum::AdjacentHp; }))
            return true;
    }
    return false;
}

// The order in which boosters take cells of one priority is no part of the turn, but the same turn has the same order.
void TurnDriver::PlacePendingBoosters() {
    // All or nothing: if the board has no room for every pending booster, none is placed.
    const auto& boosters = _turn.params.PendingBoosters;
    if (boosters.IsEmpty() || !AutoBoosterInputFactory::CanPlaceAllExtraBoosters(_grid, boosters.Count())) return;
    RandomSystem order = _turn.random.Aside();
    CoordsList cells = AutoBoosterInputFactory::GetAppropriateCells(_grid, *_turn.params.Settings, order, false, true);
    if (cells.IsEmpty()) return;
    // Placing takes used cells out of the list, so the intro below names just those left for the
    // butler boosters.
    PlacePendingBoosters(cells, false);
    if (!std::any_of(boosters.begin(), boosters.end(),
                     [](const PendingBooster& booster) { return booster.IsButler(); }))
        return;
    ActionButlerGiftIntro intro;
    for (const Coords coords : cells) intro.ButlerBoostCoords.Add(coords);
    _turn.AddAction(intro);
    PlacePendingBoosters(cells, true);
}

void TurnDriver::PlacePendingBoosters(CoordsList& cells, bool isButler) {
    const auto& boosters = _turn.params.PendingBoosters;
    // The recorded index is the booster's place in PendingBoosters, although the loop runs
    // backwards. A booster that CreateSpecialTile refuses is skipped without an action, and its
    // cell stays in the list.
    for (int index = boosters.Count() - 1; index >= 0; --index) {
        const PendingBooster& booster = boosters[index];
        if (booster.IsButler() != isButler || (cells.IsEmpty() && !_grid.Contains(booster.Position))) continue;
        PlayerInput input{.Type = PlayerInputType::Item, .Item = booster.Item, .First = booster.Position};
        if (!_grid.Contains(booster.Position)) input.First = cells[_turn.random.Next(cells.Count())];
        input.Direction = booster.Direction            ? *booster.Direction
                          : _turn.random.Next() > 0.5f ? SimplifiedDirections::Horizontal
                                                       : SimplifiedDirections::Vertical;
        if (!CreateSpecialTile(input)) continue;
        _turn.AddAction(ActionPlaceBooster{input.First, index, booster.Item, isButler});
        if (const int place = cells.IndexOf(input.First); place >= 0) cells.RemoveAt(place);
    }
}

// Bonus time

void TurnDriver::Win() {
    _memory.lastSettled.Clear();
    for (Cell& cell : _grid.Cells())
        if (cell.HasTile() && cell.Tile.IsAnyOf(TileState::StealingHatLabel)) {
            cell.Tile.Remove(TileState::StealingHatLabel);
            _turn.AddAction(ActionRemoveState{cell.Tile.Id, cell.Coords(), TileState::StealingHatLabel});
        }
    _turn.record.Result = SimulationResult::SuccessWin;
    // The order counts: the victory action shows _remainingMoves and the comets spend them, and
    // the main loop sets them to 0 only when this list is empty.
    _endGame = {EndGameAction::TellAboutVictory, EndGameAction::TryUsingSuperBoost, EndGameAction::ShowBonusTime,
                EndGameAction::DestroyBoosts, EndGameAction::Comets};
    _isWon = true;
}

// True when it is done.
bool TurnDriver::Execute(EndGameAction action) {
    switch (action) {
    case EndGameAction::TellAboutVictory:
        _turn.AddAction(ActionEndTurnCheckpoint{});
        _turn.AddAction(ActionVictory{_remainingMoves});
        IncrementCurrentTurn();
        return true;
    case EndGameAction::TryUsingSuperBoost:
        if (_turn.params.CanUseSuperBoost) UseSuperBoost();
        return true;
    case EndGameAction::ShowBonusTime:
        _turn.AddAction(ActionBonusTimeTitle{});
        IncrementCurrentTurn();
        return true;
    case EndGameAction::DestroyBoosts:
        return DestroyNextBoost();
    case EndGameAction::Comets:
        SendComets();
        return true;
    }
    return true;
}

void TurnDriver::UseSuperBoost() {
    RandomSystem order = _turn.random.Aside();
    const CoordsList cells =
        AutoBoosterInputFactory::GetAppropriateCells(_grid, *_turn.params.Settings, order, true, false);
    ActionUseSuperBoost use;
    if (!cells.IsEmpty()) use.Coords = cells[_turn.random.Next(cells.Count())];
    _turn.AddAction(use);
    if (use.Coords) ReplaceTile(*_grid.GetCell(*use.Coords), TileAsset::ColorBomb, Creator::EndGame, true);
    IncrementCurrentTurn();
}

Hit TurnDriver::EndGameHit(const Cell& cell) {
    return {.TargetTileId = cell.Tile.Id,
            .Coords = cell.Coords(),
            .DamageSource = DamageSource::EndGame,
            .BusyWait = M3Constants::BusyTime};
}

// One booster at a time, and the board settles after each: the first listed, then from the last one backwards.
bool TurnDriver::DestroyNextBoost() {
    // Set up on the first call only. The flag and the list then last across the cascades that run
    // between the calls.
    if (!_isDestroyingBoosts) {
        _isDestroyingBoosts = true;
        _turn.AddAction(ActionStarWave{});
        IncrementCurrentTurn();
        _boostsToDestroy.Clear();
        for (const Cell& cell : _grid.Cells())
            if (cell.HasTile() && TileSpecialityHelper::IsFinilizable(cell.Tile.Speciality))
                _boostsToDestroy.Add(cell.Coords());
    }
    while (!_boostsToDestroy.IsEmpty()) {
        const Cell& cell = *_grid.GetCell(_boostsToDestroy[0]);
        // Overwrites the front with the last entry, then drops the last: A, B, C, D are taken in
        // the order A, D, C, B.
        _boostsToDestroy[0] = _boostsToDestroy[_boostsToDestroy.Count() - 1];
        _boostsToDestroy.RemoveAt(_boostsToDestroy.Count() - 1);
        // An earlier blast may have taken the booster or left another tile in the cell since the
        // list was made.
        if (!cell.HasTile() || !cell.Tile.IsBoost()) continue;
        _turn.queue.AppendSingleHitForEndTiles(EndGameHit(cell));
        IncrementCurrentTurn();
        return false;
    }
    _isDestroyingBoosts = false;
    return true;
}

// Every move that is left makes a booster out of a plain tile. Then they all go off.
void TurnDriver::SendComets() {
    _turn.AddAction(ActionDimBoard{true});
    IncrementCurrentTurn();
    CoordsList plain;
    for (const Cell& cell : _grid.Cells())
        if (TileMapper::IsSimple(cell.Tile)) plain.Add(cell.Coords());
    // Ends with the moves or the plain tiles, whichever run out first: 5 moves and 3 plain tiles
    // give 3 comets.
    for (int comet = 0; comet < _remainingMoves && !plain.IsEmpty(); ++comet) {
        Cell& cell = *_grid.GetCell(TakeRandom(plain));
        TileAsset asset = TileAsset::Bomb;
        // A draw below the chance keeps the bomb. At a chance of 0.3, a draw of 0.2 gives a bomb
        // and 0.6 a line breaker, column or row with equal odds.
        if (_turn.random.Range(0, 1) >= _turn.params.Settings->ChanceToSpawnBombInBonusTime)
            asset = _turn.random.Next(2) == 0 ? TileAsset::ColumnBreaker : TileAsset::RowBreaker;
        if (_turn.params.IsCollectRaceRunning)
            _turn.AddAction(ActionSpawnDiscoRushCollect{
                .First = cell.Coords(), .Duration = 0.1f, .Count = _turn.params.Settings->DiscoRushEndGameSpawn});
        _turn.AddAction(ActionComet{cell.Coords()});
        ReplaceTile(cell, asset, Creator::EndGame, true);
        _turn.goals.OnGoalsReceived(GoalActionComet(comet, cell.Coords()), _turn);
        IncrementCurrentTurn();
    }
    _turn.AddAction(ActionDimBoard{false});
    // Queued only after the last comet, so that no booster goes off while others still arrive. The
    // scan covers the whole board, so fitting boosters that lay there before are hit as well.
    for (const Cell& cell : _grid.Cells())
        if (cell.HasTile() && TileSpecialityHelper::IsNeighbourBreaker(cell.Tile.Speciality))
            _turn.queue.AppendSingleHitForEndTiles(EndGameHit(cell));
}

}  // namespace Zelk
