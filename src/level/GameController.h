#pragma once

#include "core/context/IContext.h"
#include "core/messages/MessageDispatcher.h"
#include "level/AttemptAssist.h"
#include "level/hooks/IGameEventMatch3Manager.h"
#include "level/reports/ILevelAnalyticsReporter.h"
#include "match3/view/SwapMachine.h"
#include "ui/screens/IScreensManager.h"

#include <optional>

namespace Zelk {

// One attempt at a level on the board beside it: counts the moves, and knows when it is over and how. It hears of each
// turn when that begins to play, whoever has asked for it.
class GameController : public engine::Component, public IContextInitializable {
public:
    DESCRIBED;

    void InitializeByContext(IContext& context) override;
    // A new board, locked until somebody opens it. Nothing of an earlier attempt is left. Moves that `adjust` adds
    // count as brought along.
    void Run(const Level& level, std::shared_ptr<const SimulationSettings> settings, AttemptAssist assist,
             int extraMoves, const std::function<void(BoardSetup&)>& adjust);
    // The attempt is over, and nobody hears of what is still on its way.
    void Clear();

    // A booster that the player uses; it costs no move. False if it did nothing.
    base::Async<bool> UseItem(PlayerInput input);
    // The game itself changes the board: that is nothing that counts. False if it did nothing.
    base::Async<bool> Place(PlayerInput input);
    // The player has used something without a turn of its own.
    void MarkBoosterUsed();
    // A lost level goes on, aimed at a win, and no clock on the board ends it before the moves do. False if it is won.
    bool AddExtraMoves(int quantity);
    // What still plays of a won level is passed over.
    void Skip();
    void LockInput(bool isLocked);

    bool IsInputLocked() const { return _isLocked; }
    bool IsSwapping() const { return _input->RunningSwapNow(); }  // its turn has not begun yet
    int RemainingMoves() const { return _attempt.remainingMoves; }
    int ExtraMovesAdded() const { return _attempt.extraMovesAdded; }
    int ShuffleCount() const { return _player->ShuffleCount(); }
    bool GameEnded() const { return _attempt.outcome.has_value(); }
    bool HasWon() const { return _attempt.outcome == LevelOutcome::Win; }
    const std::string& LevelUid() const { return _attempt.levelUid; }
    bool IsBonusTime() const { return _attempt.isBonusTime; }
    bool AllowedToSkip() const { return HasWon() && IsBonusTime() && !_attempt.isEndTold; }
    bool BoostersUsed() const { return _attempt.boostersUsed; }
    // Something was done that counts: leaving now would cost a life.
    bool IsStarted() const { return _attempt.isStarted; }
    // Another number with each attempt and at its end: whoever has waited asks whether it is still the same.
    int AttemptNumber() const { return _attemptNumber; }
    const GoalsSystem& Goals() const { return _player->Level().goals; }
    const AttemptAssist& Assist() const { return _assist.value(); }
    NetRandomGenerationValues RandomState() const { return _player->Level().random.GetRandomGenerationValues(); }
    Match3SimulationPlayer& Player() const { return *_player; }

    // --- A tutorial may leave the player these cells alone; all, if there are none ---
    std::vector<Coords> AllowedToMoveTiles;
    bool AreTilesAllowedToSwap(Coords first, Coords second) const { return IsAllowed(first) && IsAllowed(second); }
    bool IsTileAllowedToTap(Coords cell) const { return AllowedToMoveTiles.size() < 2 && IsAllowed(cell); }
    bool IsAllowedToUseBooster(Coords cell) const { return IsAllowed(cell); }

    // --- For developers, while it is played ---
    void DebugCompleteGoals();  // all but the score; the next move wins
    void DebugSetMovesLeft(int moves);
    void DebugEnd(LevelOutcome outcome);

    base::Event<int> MovesChanged;
    base::Event<> Started;                          // the first thing that counts
    base::Event<const GameSimulation&> TurnPlayed;  // with bonus time, before its result is booked
    base::Event<LevelOutcome> ResultPredicted;      // known, while the board still plays
    base::Event<LevelOutcome> Ended;                // and seen
    base::Event<const GoalsSystem&> GoalsReached;   // what the board shows now, whatever was seen of it

protected:
    void OnCreate() override;

private:
    struct Attempt {
        std::string levelUid;
        int turnsLimit = 0, remainingMoves = 0, extraMovesAdded = 0;
        bool isStarted = false, boostersUsed = false, isBonusTime = false, isEndTold = false;
        std::optional<LevelOutcome> outcome;
    };

    base::Async<bool> Play(PlayerInput input, bool isPlayers);
    void OnSimulationStarted(const ComputedTurn& turn);
    void OnSimulationEnded(const ComputedTurn& turn);
    void Count(const GameSimulation& record);
    void Report(const LevelState& before, const ComputedTurn& turn) const;
    void TellEnd();
    void Predict(SimulationResult result);
    void SetRemainingMoves(int moves);
    void GiveClocksTimeFor(int moves);
    void Change(const std::function<void(LevelState&)>& change);
    bool IsAllowed(Coords cell) const;

    base::Ref<Match3SimulationPlayer> _player;
    base::Ref<SwapMachine> _input;
    base::Ref<IContext> _services;
    base::Ref<MessageDispatcher> _messages;
    base::Ref<IScreensManager> _screens;
    base::Ref<ILevelAnalyticsReporter> _reporter;

    Attempt _attempt{.isEndTold = true, .outcome = LevelOutcome::Exit};
    std::optional<AttemptAssist> _assist;
    int _attemptNumber = 0;
    bool _isLocked = false;
    bool _isPlacing = false;  // the turn that begins now is the game's own
    LevelState _before;       // what the next turn starts from
};

}  // namespace Zelk
