/*
 * Plays one stage move by move with a chosen way of picking, and sums up how it went. Play sets up
 * a fresh level from the stage and the seed, runs a first turn without input, then has Pick choose
 * a move and simulates it, until a turn ends in something other than Success or the moves run out.
 * Turns run in _turns and write to _record, which Play reads right after each one; the optimal
 * picker gets _trials for its own work.
 */
#include "playtest_game.h"

namespace playtest {

std::optional<PossibleMove> Game::Pick(PickLogic logic, const LevelState& level, const SimulationInputParams& params) {
    SearchMatchesSystem::Moves moves;
    switch (logic) {
    case PickLogic::Optimal:
        return OptimalMovePicker::GetBestPossibleMove(level, params, _trials);
    case PickLogic::Random:
        SearchMatchesSystem::SearchForAllPossibleMoves(level.grid, moves);
        break;
    case PickLogic::Human: {
        bool isHighlighted = false;
        HintSystemMovePicker::GetBestPossibleMoves(level, params, moves, isHighlighted);
        break;
    }
    default:
        return UsefulMovesPicker::GetBestPossibleMove(level, params, logic != PickLogic::HeuristicMax);
    }
    if (moves.empty()) return {};
    return moves[level.random.Aside().Next(static_cast<int>(moves.size()))];
}

Outcome Game::Play(const Stage& stage, const BalanceReportConfigObject& config, bool isAssisted, uint32_t seed) {
    LevelState level;
    level.grid = stage.file.Grid;
    level.goals.RefreshForLevel(stage.goals);
    level.random.Reset(seed);
    level.remainingMoves = stage.moves;

    std::optional<bool> forcedAim;
    if (config.PickLogic == PickLogic::UsefulMovesWin) forcedAim = true;
    if (config.PickLogic == PickLogic::UsefulMovesLose) forcedAim = false;
    AttemptAssist assist = stage.assist;
    assist.DecideAim(level.random, forcedAim);
    const AssistParamsProvider help = std::move(assist);
    const auto play = [&](const PlayerInput& input) {
        _turns.CreateSimulation(level, input, stage.params, _record, isAssisted ? &help : nullptr);
    };

    Outcome outcome;
    play(PlayerInputNone());
    outcome.missing = level.goals.GoalProgressLeft();
    const int mostMoves = config.Limit == LimitType::Goal ? Patience * stage.moves : stage.moves;
    // One above the ceiling stands for no win: with 20 moves and the Goal limit up to 80 are
    // played, and 81 is left if none of them won.
    outcome.movesNeeded = mostMoves + 1;
    for (int made = 1; made <= mostMoves; ++made) {
        // Beyond the limit every move is the last one.
        level.remainingMoves = std::max(stage.moves - made + 1, 1);
        const auto move = Pick(config.PickLogic, level, stage.params);
        if (move) play(SearchMatchesSystem::ToPlayerInput(*move));
        // Without a move no turn was simulated and _record still holds the one before, so the
        // result is set here instead.
        const SimulationResult result = move ? _record.Result : SimulationResult::SuccessShuffleLose;
        if (result == SimulationResult::SuccessWin) outcome.movesNeeded = made;
        // These figures freeze once the stage's own moves are used up: a win at move 23 of 20 sets
        // movesNeeded to 23 but leaves isWon false.
        if (made <= stage.moves) {
            outcome.isWon = result == SimulationResult::SuccessWin;
            outcome.isStuck = result == SimulationResult::SuccessShuffleLose;
            outcome.isTimeUp = result == SimulationResult::SuccessTickingBombLose;
            outcome.movesLeft = stage.moves - made;
            outcome.shuffles += move ? _record.ShuffleCount : 0;
            outcome.missing = level.goals.GoalProgressLeft();
        }
        if (result != SimulationResult::Success) break;
    }
    return outcome;
}

}  // namespace playtest
