#include "playtest_game.h"

namespace playtest {

Outcome Game::Play(const Stage& stage, Player player, bool isAssisted, uint32_t seed) {
    LevelState level;
    level.grid = stage.file.Grid;
    level.goals.RefreshForLevel(stage.goals);
    level.random.Reset(seed);
    level.remainingMoves = stage.moves;

    // As many games aim at a win as players should win.
    const bool aimsAtWin = level.random.Next(100) < stage.targetWinRate;
    const LevelAssist assist(stage.assist, stage.goals, stage.file.Grid, stage.moves);
    const AssistParamsProvider help = [&](int remaining, const AssistState& achieved, const AssistState& original) {
        AssistParams params = assist.GetAssistParams(remaining, achieved, original);
        params.AimAtWinningLevel = aimsAtWin;
        return params;
    };
    const auto play = [&](const PlayerInput& input) {
        _turns.CreateSimulation(level, input, stage.params, _record, isAssisted ? &help : nullptr);
    };

    Outcome outcome;
    play(PlayerInputNone());
    while (level.remainingMoves > 0) {
        const auto move = player == Player::Optimal
                              ? OptimalMovePicker::GetBestPossibleMove(level, stage.params, _trials)
                              : UsefulMovesPicker::GetBestPossibleMove(level, stage.params, true);
        outcome.isStuck = !move;
        if (!move) break;
        play(SearchMatchesSystem::ToPlayerInput(*move));
        --level.remainingMoves;
        outcome.shuffles += _record.ShuffleCount;
        outcome.isWon = _record.Result == SimulationResult::SuccessWin;
        if (_record.Result != SimulationResult::Success) break;
    }
    outcome.movesLeft = level.remainingMoves;
    outcome.missing = level.goals.GoalProgressLeft();
    return outcome;
}

}  // namespace playtest
