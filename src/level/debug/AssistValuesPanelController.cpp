/*
 * A panel for watching the assist during play. OnTurn gathers the lines that a turn has logged,
 * and Refresh asks the assist what it would choose for the board as it stands and rewrites both
 * labels. Refresh runs after a turn while the panel is on, and on each toggle.
 */
#include "level/debug/AssistValuesPanelController.h"

#include <fmt/ranges.h>

namespace Zelk {

DESCRIBE(AssistValuesPanelController, BASE(engine::Component), FIELD(_assistEfficiencyText), FIELD(_assitLogText),
         FIELD(_loggerBackgroundImage));

void AssistValuesPanelController::InitializeByContext(IContext& context) {
    _game = context.Resolve<GameController>();
    _game->Player().SimulationStarted.Add(this, &AssistValuesPanelController::OnTurn);
}

void AssistValuesPanelController::LoggerToggleButtonHandler() {
    _displayMode = (_displayMode + 1) % 4;
    _assistEfficiencyText->Owner().SetActive(_displayMode >= 1);
    _assitLogText->Owner().SetActive(_displayMode >= 2);
    _loggerBackgroundImage->SetActive(_displayMode == 3);
    Refresh();
}

void AssistValuesPanelController::OnTurn(const ComputedTurn& turn) {
    if (_displayMode == 0) return;
    // The exchange stores the new number and returns the old, so the first turn seen in a new
    // attempt drops the earlier lines.
    if (std::exchange(_loggedAttempt, _game->AttemptNumber()) != _game->AttemptNumber()) _assistLogQueue.clear();
    for (const std::string& line : turn.record.AssistLog) _assistLogQueue.push_back(line);
    while (_assistLogQueue.size() > LogsLimit) _assistLogQueue.pop_front();
    Refresh();
}

void AssistValuesPanelController::Refresh() {
    // Modes 0 and 1 show no log, so none is asked for; 2 and 3 do.
    _game->Player().Params().KeepAssistLog = _displayMode >= 2;
    const LevelState& board = _game->Player().Level();
    const AssistState& original = _game->Player().Params().LevelStart;
    const AttemptAssist& assist = _game->Assist();
    // The middle argument is the start minus the present: how far the attempt has come.
    const AssistParams standing =
        assist(_game->RemainingMoves(), original - AssistState(board.goals.GoalProgressLeft(), board.grid), original);
    _assistEfficiencyText->text =
        fmt::format("AIM= {}%, {}, CD={} DIFF={:.2f}\nASVER={}", assist.TargetWinRate(),
                    standing.AimAtWinningLevel ? "WIN" : "LOSE",
                    standing.IsInGridHelpCoolDown(board.assist.GridHelpCoolDown) ? "True" : "False",
                    standing.WinLossValueDiff(), assist.AssistSystemUid());
    _assitLogText->SetLiteral(fmt::format("{}", fmt::join(_assistLogQueue, "; ")));
}

}  // namespace Zelk
