#pragma once

#include "core/MessageDispatcher.h"
#include "level/Level.h"
#include "match3/view/SwapMachine.h"
#include "player/LevelOutcome.h"

#include <optional>

namespace Zelk {

// One attempt at a level on the board beside it: counts the moves, and knows when it is over and how.
class GameController : public engine::Component {
public:
    DESCRIBED;

    // A new board, locked until somebody opens it.
    void Run(const Level& level, std::shared_ptr<const SimulationSettings> settings, int extraMoves);
    void Clear();

    // Boosters that the player uses, not his moves. False if it did nothing.
    base::Async<bool> UseItem(PlayerInput input);
    // One that comes with the level: it stands on the board, and no move is counted. Where there is no room it waits
    // for the end of a move that makes some; then this returns false.
    base::Async<bool> PlaceBooster(BoosterItem booster);
    // A lost level goes on. Those who lost to a clock get more time instead of more moves: then it returns false.
    bool AddExtraMoves(int quantity);
    // What still plays of a won level is passed over.
    void Skip();
    void LockInput(bool isLocked);

    bool IsInputLocked() const { return _isLocked; }
    int RemainingMoves() const { return _remainingMoves; }
    bool GameEnded() const { return _outcome.has_value(); }
    bool HasWon() const { return _outcome == LevelOutcome::Win; }
    // Something was done that counts: leaving now would cost a life.
    bool IsStarted() const { return _isStarted; }
    const GoalsSystem& Goals() const { return _player->Level().goals; }
    Match3SimulationPlayer& Player() const { return *_player; }

    base::Event<int> MovesChanged;
    base::Event<> Started;                         // the first thing that counts
    base::Event<> Won;                             // the goals are reached, and the feast begins
    base::Event<LevelOutcome> ResultPredicted;     // known, while the board still plays
    base::Event<LevelOutcome> Ended;               // and seen
    base::Event<const GoalsSystem&> GoalsReached;  // what the board shows now, whatever was seen of it

protected:
    void OnCreate() override;

private:
    // Null if it does nothing, or cannot be played.
    base::Async<SharedTurn> Compute(PlayerInput input);
    void OnSimulationStarted(const ComputedTurn& turn);
    void OnSimulationEnded(const ComputedTurn& turn);
    void ForgetPlacedBoosters(const GameSimulation& record);
    void SetRemainingMoves(int moves);
    bool TryProlongExpiredTickingBombs(int moves);

    base::Ref<Match3SimulationPlayer> _player;
    base::Ref<SwapMachine> _input;
    int _remainingMoves = 0;
    bool _isLocked = false, _isStarted = false, _isEndTold = false;
    std::optional<LevelOutcome> _outcome;
};

}  // namespace Zelk
