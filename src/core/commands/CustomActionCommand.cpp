/*
 * Starts the action in the first step, lets FinishWith end it and keeps the coroutine for
 * Progress.
 */
#include "core/commands/CustomActionCommand.h"

namespace Zelk {

CustomActionCommand::CustomActionCommand(std::string name, Action action, float limit, CommandCode code)
    : _name(std::move(name)), _action(std::move(action)) {
    IsTimeConstraint = limit != NoLimit;
    // Without a limit the field stays at 20, which a composite still counts.
    if (IsTimeConstraint) MaxExecutionTimeInternal = limit;
    Code = code;
}

float CustomActionCommand::Progress() const {
    return CurrentStatus() == CommandStatus::Running && _work ? _work.GetProgress() : CommandBase::Progress();
}

void CustomActionCommand::CommandExecutionStart(IContext&) {
    if (!_action) return SetStatus(CommandStatus::Success);
    // Catches an action that throws before it gives a coroutine.
    try {
        _work = _action();
        FinishWith(_work);
    } catch (const std::exception& error) {
        SetStatus(CommandStatus::Failure, error.what());
    }
}

}  // namespace Zelk
