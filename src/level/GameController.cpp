#include "level/GameController.h"

#include "base/Random.h"
#include "match3/rules/search/AutoBoosterInputFactory.h"

#include <algorithm>

namespace Zelk {

DESCRIBE(GameController, BASE(engine::Component));

void GameController::OnCreate() {
    _player = GetComponent<Match3SimulationPlayer>();
    _input = GetComponent<SwapMachine>();
    _player->SimulationStarted.Add(this, &GameController::OnSimulationStarted);
    _player->SimulationEnded.Add(this, &GameController::OnSimulationEnded);
}

void GameController::Run(const Level& level, std::shared_ptr<const SimulationSettings> settings, int extraMoves) {
    _outcome.reset();
    _isStarted = _isEndTold = false;
    LockInput(true);

    LevelState state;
    state.grid = level.File.Grid;
    state.goals.RefreshForLevel(level.Goals);
    state.random.Reset(base::Random::Shared().Next() | 1);
    state.remainingMoves = level.TurnsLimit + extraMoves;
    SimulationInputParams params;
    params.Settings = std::move(settings);
    params.UsedKinds = level.File.UsedKinds;
    params.TurnsLimit = level.TurnsLimit;
    params.LevelUid = level.LevelUid();
    params.LevelStart = AssistState(level.Goals, level.File.Grid);
    GetComponent<GridController>()->Tiles().Skin = level.File.StickerSkin;
    _player->RunInitializeBoardProcess(state, std::move(params));
    SetRemainingMoves(state.remainingMoves);
}

void GameController::Clear() {
    _outcome = LevelOutcome::Exit;
    _isEndTold = true;  // nobody hears of what is still on its way
    LockInput(true);
    _player->Complete();
}

void GameController::LockInput(bool isLocked) {
    if (std::exchange(_isLocked, isLocked) != isLocked) _input->LockInput(isLocked);
}

void GameController::SetRemainingMoves(int moves) {
    _remainingMoves = moves;
    _player->SetRemainingMoves(moves);
    MovesChanged(moves);
}

base::Async<SharedTurn> GameController::Compute(PlayerInput input) {
    try {
        SharedTurn turn = co_await _player->Simulate(input);
        if (turn->record.IsNotEmpty()) co_return turn;
    } catch (const std::exception& error) {
        base::LogError("{} could not be played: {}", input.ToString(), error.what());
    }
    co_return nullptr;
}

base::Async<bool> GameController::UseItem(PlayerInput input) {
    LockInput(true);
    while (_input->RunningSwapNow()) co_await base::NextFrame();  // a turn is computed from where the last one ends
    const SharedTurn turn = co_await Compute(input);
    LockInput(GameEnded());
    if (!turn) co_return false;
    _player->Play(turn);
    co_return true;
}

base::Async<bool> GameController::PlaceBooster(BoosterItem booster) {
    RandomSystem random(base::Random::Shared().Next() | 1);  // the turns have their own
    const auto cells = AutoBoosterInputFactory::GetAppropriateCells(_player->Level().grid, *_player->Params().Settings,
                                                                    random, false, true);
    if (cells.IsEmpty()) {
        auto& waiting = _player->Params().PendingBoosters;
        if (!waiting.IsFull()) waiting.Add({booster});
        co_return false;
    }
    const Coords cell = cells[random.Next(cells.Count())];
    PlayerInput input = PlayerInputItemSingleCell(booster, cell);
    if (booster == BoosterItem::CreateLineBreaker) {
        input = PlayerInputItemCreateLineBreaker(cell, random.Next(2) == 0 ? SimplifiedDirections::Horizontal
                                                                           : SimplifiedDirections::Vertical);
    }
    const SharedTurn turn = co_await Compute(input);
    if (!turn) co_return false;
    _player->Play(turn);
    co_return true;
}

void GameController::ForgetPlacedBoosters(const GameSimulation& record) {
    auto& waiting = _player->Params().PendingBoosters;
    std::vector<int> placed;
    for (int i = 0; i < record.Actions.Count(); i++) {
        if (const auto* action = record.Actions.As<ActionPlaceBooster>(i)) placed.push_back(action->Index);
    }
    std::sort(placed.rbegin(), placed.rend());
    for (const int index : placed) waiting.RemoveAt(index);
}

void GameController::OnSimulationStarted(const ComputedTurn& turn) {
    const PlayerInput& input = turn.record.Input;
    if (!input.ShouldEndSimulation()) return;  // a booster that came with the level
    const SimulationResult result = turn.record.Result;
    // An expired clock ends the level before the move is counted.
    if (input.Type != PlayerInputType::Item && result != SimulationResult::SuccessTickingBombLose) {
        SetRemainingMoves(std::max(0, _remainingMoves - 1));
    }
    ForgetPlacedBoosters(turn.record);
    if (!std::exchange(_isStarted, true)) Started();

    if (result == SimulationResult::SuccessWin) {
        _outcome = LevelOutcome::Win;
    } else if (result == SimulationResult::SuccessTickingBombLose) {
        _outcome = LevelOutcome::TickingBombExpired;
    } else if (result == SimulationResult::SuccessShuffleLose) {
        _outcome = LevelOutcome::ShuffleFailed;
    } else if (_remainingMoves < 1) {
        _outcome = LevelOutcome::OutOfMoves;
    }
    if (!_outcome) return;
    LockInput(true);
    if (HasWon()) Won();
    ResultPredicted(*_outcome);
}

// Turns may play side by side: the last one counts.
void GameController::OnSimulationEnded(const ComputedTurn&) {
    if (_player->IsPlaying()) return;
    GoalsReached(Goals());
    if (_outcome && !std::exchange(_isEndTold, true)) Ended(*_outcome);
}

void GameController::Skip() {
    if (HasWon()) _player->Complete();
}

// --- Going on after a loss ---

bool GameController::AddExtraMoves(int quantity) {
    if (quantity < 1) return false;
    _outcome.reset();
    _isEndTold = false;
    const bool goesToBombs = TryProlongExpiredTickingBombs(quantity) && _remainingMoves > 0;
    if (!goesToBombs) SetRemainingMoves(_remainingMoves + quantity);
    LockInput(false);
    return !goesToBombs;
}

bool GameController::TryProlongExpiredTickingBombs(int moves) {
    const auto isExpired = [](const Tile& tile) {
        return tile.IsAnyOf(TileState::TickingMod) && tile.GetParam(TileParamEnum::TickingCount) < 1;
    };
    if (!_player->Level().grid.IsAnyTile(isExpired)) return false;
    _player->Change([&](LevelState& level) {
        for (Cell& cell : level.grid.Cells()) {
            if (cell.HasTile() && isExpired(cell.Tile)) cell.Tile.SetParam(TileParamEnum::TickingCount, moves);
        }
    });
    return true;
}

}  // namespace Zelk
