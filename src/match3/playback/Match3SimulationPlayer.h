#pragma once

#include "engine/scene/Component.h"
#include "match3/playback/PlayedTurn.h"
#include "match3/rules/turn/GravitySystem.h"

namespace Zelk {

// Plays a level on the board beside it: each input is computed at once, on another thread, and then shown. The level is
// always that after the last turn; the screen catches up.
//
//     player.RunInitializeBoardProcess(level, params);
//     auto turn = co_await player.Simulate(PlayerInputSwap(a, b));
//     if (turn->record.IsNotEmpty()) player.Play(turn);
class Match3SimulationPlayer : public engine::Component {
public:
    DESCRIBED;

    // Settles a new board, unseen, and puts it on the screen.
    void RunInitializeBoardProcess(const LevelState& level, SimulationInputParams params);

    // How new tiles help in the turns that are computed from now on, until there is a new board. Other threads call it,
    // so it must own all that it reads.
    void SetAssist(AssistParamsProvider assist);

    // The level after that input, without changing anything yet. An input that does nothing has an empty record.
    base::Async<SharedTurn> Simulate(PlayerInput input);
    SharedTurn SimulateSync(const PlayerInput& input);
    // The cells where that booster would change something.
    CellSet TargetsOf(BoosterItem booster) { return FreeRules().TargetsOf(booster, _level, _params); }
    // The level goes on from there. Where the last turn still plays, this one waits for its cells. If it begins among
    // them, the last one is completed at once. False, and nothing happens, if the level has changed since the turn was
    // computed.
    bool Play(SharedTurn turn);

    // Something changes without a turn: a clock gets more time, a booster is taken away. Completes what still plays.
    void Change(const std::function<void(LevelState&)>& change);
    // For the rules; the screen does not show it.
    void SetRemainingMoves(int moves) { _level.remainingMoves = moves; }

    // All that still plays is done now, and the screen shows the board of the level.
    void Complete();
    // The same for a level that is left: nobody hears of it.
    void Hide();
    bool IsPlaying() const { return !_playing.empty(); }
    // Whether the tile that one sees there will still be there when all has played.
    bool IsSettled(Coords cell) const;

    const LevelState& Level() const { return _level; }
    // Of all turns of this level.
    int ShuffleCount() const { return _shuffleCount; }
    // What the player sees so far.
    const Grid& ShownGrid() const { return _shown; }
    SimulationInputParams& Params() { return _params; }

    BoardEvents Events;
    // Before it is computed.
    base::Event<const PlayerInput&> InputTaken;
    // The level has gone on, and the screen begins to show it.
    base::Event<const ComputedTurn&> SimulationStarted;
    // The board has come to rest, with the last turn that was played.
    base::Event<const ComputedTurn&> SimulationEnded;

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override { Complete(); }

private:
    GravitySystem& FreeRules();
    SharedTurn SettleNewBoard(LevelState level);
    // The last turn that was playing; null if none was.
    SharedTurn CompleteBoard();
    bool IsFinal(Coords cell) const;
    void Advance(float seconds);

    base::Ref<GridController> _board;
    LevelState _level;
    SimulationInputParams _params;
    std::shared_ptr<const AssistParamsProvider> _assist;
    Grid _shown;
    std::vector<std::shared_ptr<PlayedTurn>> _playing;  // the earliest first
    float _heldUpFor = 0;                               // seconds
    int _changes = 0;                                   // of the level, by turns or otherwise
    int _shuffleCount = 0;
    std::shared_ptr<GravitySystem> _rules;
};

}  // namespace Zelk
