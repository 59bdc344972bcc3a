/*
 * Runs one attempt at a level on top of the simulation player: it starts the board, counts moves,
 * reports turns and tells how the attempt ends. InitializeByContext has to come before Run, which
 * replaces the former attempt. Each turn comes back through OnSimulationStarted, where it is
 * counted and judged, and through OnSimulationEnded, where the end is told once nothing plays any
 * more. So the outcome stands in _attempt while the last turn still plays, and GameEnded already
 * holds then.
 */
#include "level/GameController.h"

#include "base/Random.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/analytics/events/VantorFunnelEvent.h"
#include "level/LevelHelper.h"
#include "level/SimulationSettingsTables.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"

#include <algorithm>

namespace Zelk {

DESCRIBE(GameController, BASE(engine::Component));

void GameController::OnCreate() {
    _player = GetComponent<Match3SimulationPlayer>();
    _input = GetComponent<SwapMachine>();
    _player->InputTaken.Add(this, [this](const PlayerInput& input) {
        // Counted from 1: with a limit of 20 and 20 moves left, this is move 1.
        const int move = _attempt.turnsLimit - RemainingMoves() + 1;
        CrashLoggerService::Log(fmt::format("Match3 input on move {} : {}", move, input.ToString()));
    });
    _player->SimulationStarted.Add(this, &GameController::OnSimulationStarted);
    _player->SimulationEnded.Add(this, &GameController::OnSimulationEnded);
    _player->Events.BonusTime.Add(this, [this] {
        _attempt.isBonusTime = true;
        VantorFunnelEvent::BonusTime(LevelUid());
    });
}

void GameController::InitializeByContext(IContext& context) {
    _services = &context;
    _messages = context.Resolve<MessageDispatcher>();
    _screens = context.Resolve<IScreensManager>();
    _reporter = context.Resolve<ILevelAnalyticsReporter>();
}

void GameController::Run(const Level& level, std::shared_ptr<const SimulationSettings> settings, AttemptAssist assist,
                         int extraMoves, const std::function<void(BoardSetup&)>& adjust) {
    Clear();
    // A count still waiting from the former attempt would otherwise arrive in the new one.
    _messages->CancelDelayedEvent<RemainingMovesChanged>(this);
    AllowedToMoveTiles.clear();

    LevelState state;
    state.grid = level.File.Grid;
    state.goals.RefreshForLevel(level.Goals);
    // Setting the lowest bit keeps the seed odd, and so never 0.
    state.random.Reset(base::Random::Shared().Next() | 1);
    state.remainingMoves = level.TurnsLimit + extraMoves;
    _assist = std::move(assist);
    // The draw comes from the level's own random state before that is handed to the player, so the
    // board goes on from the number after it.
    _assist->DecideAim(state.random);
    SimulationInputParams params = MakeSimulationParams(level, std::move(settings));
    BoardSetup setup{level, state, params, GetComponent<GridController>()->Tiles().Resources};
    setup.resources = LevelHelper::LooksOf(*_services, level, *_services->Resolve<GameEventMatch3ManagersCollection>());
    adjust(setup);
    _player->RunInitializeBoardProcess(state, std::move(params));
    _player->SetAssist(*_assist);

    // Read back from the player, so the first turn is compared with the board as it was really set
    // up.
    _before = _player->Level();
    // A fresh attempt without an outcome opens the game again. The extra moves come from the state
    // that was started: 23 moves at a limit of 20 make 3. The lock set by Clear is not lifted in
    // Run.
    _attempt = {.levelUid = level.LevelUid(),
                .turnsLimit = level.TurnsLimit,
                .extraMovesAdded = state.remainingMoves - level.TurnsLimit,
                .outcome = std::nullopt};
    SetRemainingMoves(state.remainingMoves);
}

void GameController::Clear() {
    // A Play that still waits compares this number with its own and gives up.
    _attemptNumber++;
    if (!GameEnded()) _attempt.outcome = LevelOutcome::Exit;
    // Set before Complete, so that a turn cut short there tells no end for an attempt that was
    // left. An outcome that already stands is kept.
    _attempt.isEndTold = true;
    LockInput(true);
    _player->Complete();
}

void GameController::LockInput(bool isLocked) {
    // Only a change gets through, so repeated calls lock _input once and send one event.
    if (std::exchange(_isLocked, isLocked) == isLocked) return;
    _input->LockInput(isLocked);
    if (_messages) _messages->TriggerEventNextFrame(InputLockedEvent{isLocked});
}

void GameController::SetRemainingMoves(int moves) {
    _attempt.remainingMoves = moves;
    _player->SetRemainingMoves(moves);
    MovesChanged(moves);
    _messages->TriggerEventWithDelay(RemainingMovesChanged{moves}, 0, this);
}

// An empty list allows all cells.
bool GameController::IsAllowed(Coords cell) const {
    return AllowedToMoveTiles.empty() || std::ranges::find(AllowedToMoveTiles, cell) != AllowedToMoveTiles.end();
}

// --- Turns that no swap and no tap has asked for ---

base::Async<bool> GameController::UseItem(PlayerInput input) { return Play(input, true); }
base::Async<bool> GameController::Place(PlayerInput input) { return Play(input, false); }

base::Async<bool> GameController::Play(PlayerInput input, bool isPlayers) {
    const int attempt = _attemptNumber;
    // Asked before and after the turn is computed, since during either wait the attempt can end or
    // another one can begin.
    const auto isOn = [&] { return attempt == _attemptNumber && !GameEnded(); };
    SharedTurn turn;
    // This goes past _isLocked and its event. The matching unlock below is reached also when
    // Simulate throws a std::exception, which leaves turn empty.
    _input->LockInput(true);
    while (IsSwapping()) co_await base::NextFrame();  // a turn is computed from where the last one ends
    try {
        if (isOn()) turn = co_await _player->Simulate(input);
    } catch (const std::exception& error) {
        base::LogError("{} could not be played: {} {}", input.ToString(), error.what(), _reporter->GetReplayData());
    }
    _input->LockInput(false);
    if (!isOn() || !turn || !turn->record.IsNotEmpty()) co_return false;
    // OnSimulationStarted reads this flag: a placed item is neither counted as a move nor
    // reported. It stands only around Play, so that later turns count again.
    _isPlacing = !isPlayers;
    const bool isPlayed = _player->Play(turn);
    _isPlacing = false;
    co_return isPlayed;
}

// Once this flag is set, Count no longer registers a first move. The attempt counts as started,
// and Started is called only if it was not before.
void GameController::MarkBoosterUsed() {
    _attempt.boostersUsed = true;
    if (!std::exchange(_attempt.isStarted, true)) Started();
}

// --- Following the turns ---

void GameController::OnSimulationStarted(const ComputedTurn& turn) {
    if (GameEnded()) return;  // a swap was under way when the player left
    // The order matters: Report needs _before as it was ahead of the turn, so that is replaced
    // afterwards, and Predict reads the moves that Count has taken off.
    if (!_isPlacing) {
        Count(turn.record);
        Report(_before, turn);
    }
    _before = turn.after;
    TurnPlayed.Guarded(turn.record);
    Predict(turn.record.Result);
}

void GameController::Count(const GameSimulation& record) {
    const bool isBooster = record.Input.Type == PlayerInputType::Item;
    // An expired clock ends the level before the move is counted.
    const bool isMove = !isBooster && record.Result != SimulationResult::SuccessTickingBombLose;
    SetRemainingMoves(std::max(0, RemainingMoves() - int(isMove)));
    // The old value is kept, so a first booster does not see itself as an earlier one.
    const bool hadUsedBoosters = std::exchange(_attempt.boostersUsed, BoostersUsed() || isBooster);
    if (!std::exchange(_attempt.isStarted, true)) Started();

    // Moves that were brought along do not count for this.
    const int spent = _attempt.turnsLimit - RemainingMoves();
    // The first action is either a booster with no move spent or the first move. At a limit of 20,
    // a booster with 20 left is registered, and the swap after it, which leaves 19, is not.
    if (!hadUsedBoosters && (isBooster ? spent == 0 : isMove && spent == 1)) {
        _reporter->RegisterFirstMove();
        _messages->TriggerEvent(FirstLevelMoveEvent{});
    }
}

// All is read from the record, so the thread that computes a turn knows no reporter. Bonus time after a win is none of
// the player's doing.
void GameController::Report(const LevelState& before, const ComputedTurn& turn) const {
    const GameSimulation& record = turn.record;
    if (record.Result != SimulationResult::SuccessTickingBombLose) {
        _reporter->RegisterPlayerMove(before.random.GetRandomGenerationValues(), record.Input);
    }
    if (before.goals.GoalProgressLeft() == turn.after.goals.GoalProgressLeft()) _reporter->RegisterWastedMove();

    // The actions are replayed on a copy, so each removal finds the board as it stood at that
    // moment. The tile has to be read before ApplyAction changes the grid.
    Grid grid = before.grid.Clone();
    grid.RefreshMultiSizeMarks();
    for (int place = 0; place < record.Actions.Count() && !record.Actions.As<ActionVictory>(place); place++) {
        if (const auto* removal = record.Actions.As<ActionRemoveTile>(place)) {
            const Cell* cell = grid.GetCell(removal->Target);
            if (cell && cell->HasTile()) _reporter->RegisterItemDestroyedOn(cell->Tile);
        } else if (const auto* spawn = record.Actions.As<ActionSpawn>(place); spawn && spawn->Tile.IsBoost()) {
            _reporter->RegisterPowerUpCreatedDuringGame();
        }
        record.ApplyAction(place, grid);
    }
}

void GameController::Predict(SimulationResult result) {
    auto& outcome = _attempt.outcome;
    // The result of the turn goes before the count of moves, so a win with the last move is a win
    // and not OutOfMoves.
    if (result == SimulationResult::SuccessWin) {
        outcome = LevelOutcome::Win;
    } else if (result == SimulationResult::SuccessTickingBombLose) {
        outcome = LevelOutcome::TickingBombExpired;
    } else if (result == SimulationResult::SuccessShuffleLose) {
        outcome = LevelOutcome::ShuffleFailed;
    } else if (RemainingMoves() < 1) {
        outcome = LevelOutcome::OutOfMoves;
    } else {
        return;
    }
    // Outcome and lock are set before the listeners hear of it, since BoostButtonsController asks
    // GameEnded when it drops its choice.
    LockInput(true);
    ResultPredicted(*outcome);
    // A loss goes no further here, for AddExtraMoves can still take it back. It refuses after a
    // win.
    if (!HasWon()) return;
    VantorFunnelEvent::LevelWin(LevelUid());
    _messages->TriggerEventNextFrame(LevelResultPredicted{LevelOutcome::Win, true, _screens->TargetScreen()});
}

// Turns may play side by side: the last one counts.
void GameController::OnSimulationEnded(const ComputedTurn&) {
    if (_player->IsPlaying()) return;
    GoalsReached(Goals());
    TellEnd();
}

void GameController::TellEnd() {
    // The exchange lets each end be told once. AddExtraMoves clears the flag, so that the next end
    // is told again.
    if (!GameEnded() || std::exchange(_attempt.isEndTold, true)) return;
    const LevelOutcome outcome = *_attempt.outcome;
    _messages->TriggerEventNextFrame(LevelEndedEvent{outcome, true, ShuffleCount()});
    Ended(outcome);
}

// Without a win this does nothing, so a turn in the middle of the level can't be cut short by it.
void GameController::Skip() {
    if (!HasWon()) return;
    VantorFunnelEvent::BonusTimeSkip(LevelUid());
    _player->Complete();
}

// --- Changes without a turn ---

void GameController::Change(const std::function<void(LevelState&)>& change) {
    _player->Change(change);
    // Otherwise the next Report would take this change for the work of the player's turn.
    _before = _player->Level();
}

bool GameController::AddExtraMoves(int quantity) {
    if (quantity < 1 || HasWon()) return false;
    // The new aim reaches the coming turns only through SetAssist, as in Run.
    _assist->AimAtWinning();
    _player->SetAssist(*_assist);
    _attempt.outcome.reset();
    _attempt.isEndTold = false;
    _attempt.extraMovesAdded += quantity;
    SetRemainingMoves(RemainingMoves() + quantity);
    GiveClocksTimeFor(RemainingMoves());
    LockInput(false);
    return true;
}

// With 5 moves left, a clock at 2 is set to 5 and one at 8 stays, so no clock has less time than
// the moves that were just granted.
void GameController::GiveClocksTimeFor(int moves) {
    const auto isTooShort = [moves](const Tile& tile) {
        return tile.IsAnyOf(TileState::TickingMod) && tile.GetParam(TileParamEnum::TickingCount) < moves;
    };
    // Without a short clock the level is left untouched.
    if (!_player->Level().grid.IsAnyTile(isTooShort)) return;
    Change([&](LevelState& level) {
        for (Cell& cell : level.grid.Cells()) {
            if (cell.HasTile() && isTooShort(cell.Tile)) cell.Tile.SetParam(TileParamEnum::TickingCount, moves);
        }
    });
}

void GameController::DebugCompleteGoals() {
    if (GameEnded()) return;
    Change([](LevelState& level) {
        // The loop walks a copy, since TryReduceGoalIfNeeded changes the goals in the level. The
        // score is left as it is.
        for (const auto& [goal, count] : GoalState(level.goals.GoalProgressLeft())) {
            for (int i = 0; i < count && goal != GoalType::Score; i++) level.goals.TryReduceGoalIfNeeded(goal);
        }
    });
    GoalsReached(Goals());
}

void GameController::DebugSetMovesLeft(int moves) {
    // At least 1, because the end is judged only when a turn starts; setting 0 here would not end
    // the level.
    if (!GameEnded()) SetRemainingMoves(std::max(1, moves));
}

void GameController::DebugEnd(LevelOutcome outcome) {
    // Turns under way are finished first, and a win that stands is not overwritten. Any other
    // outcome is replaced and told at once.
    _player->Complete();
    if (HasWon()) return;
    _attempt.outcome = outcome;
    _attempt.isEndTold = false;
    LockInput(true);
    ResultPredicted(outcome);
    TellEnd();
}

}  // namespace Zelk
