/*
 * Runs a command through repeated calls of Execute: the first starts it, later ones add up its
 * time, and the first one after it has finished raises CommandDoneEvent. A timeout raises that
 * event within the same call. Reset makes the command ready for another run.
 */
#include "core/commands/CommandBase.h"

#include "base/Clock.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "core/log/ClassName.h"

namespace Zelk {

std::string CommandBase::GetTrackingName() const { return ClassName(typeid(*this)); }

void CommandBase::SetStatus(CommandStatus status, std::string message) {
    _status = status;
    _statusMessage = std::move(message);
}

void CommandBase::Reset() {
    CommandStartedEvent.Clear();
    CommandDoneEvent.Clear();
    SetStatus(CommandStatus::Pending);
    MaxExecutionTimeInternal = DefaultExecutionTime;
    IsTimeConstraint = true;
    Code = CommandCode::None;
    _executionTime = 0;
    // Work left over from an earlier run sees that the number has changed and no longer touches
    // the status.
    _run++;
}

void CommandBase::FinishWith(const base::Async<>& work) {
    work.Then(this, [this, run = _run](const base::Async<>& done) {
        // The command may have timed out or been reset while the work went on; a late result must
        // not overwrite that.
        if (IsFinished() || run != _run) return;
        try {
            done.Get();
            SetStatus(CommandStatus::Success);
        } catch (const std::exception& error) {
            SetStatus(CommandStatus::Failure, error.what());
        }
    });
}

void CommandBase::Execute(IContext& context) {
    switch (_status) {
    case CommandStatus::Pending:
        // Set before the start, so that a command which finishes within CommandExecutionStart
        // keeps its result.
        _status = CommandStatus::Running;
        CommandStartedEvent(Code);
        CommandExecutionStart(context);
        break;
    case CommandStatus::Running:
        AdvanceExecutionTime();
        break;
    case CommandStatus::Success:
    case CommandStatus::Failure:
        // Further calls reach only handlers added since the last time.
        RaiseDone();
        break;
    }
}

void CommandBase::AdvanceExecutionTime() {
    _executionTime += base::Clock::Delta();
    if (!IsTimeConstraint || _executionTime <= MaxExecutionTimeInternal) return;
    SetStatus(CommandStatus::Failure,
              fmt::format("Command timeout. Elapsed={}, Limit={}", _executionTime, MaxExecutionTimeInternal));
    OnCommandExpired();
    RaiseDone();
    // Without a network, running out of time is no news.
    if (Connectivity::Reachable)
        BDebug::LogError(LogCat::AsyncCommand, "Command {} failed to execute by timer", GetTrackingName());
}

void CommandBase::RaiseDone() {
    // The handlers leave first: one that adds itself again waits for the next end.
    auto done = std::exchange(CommandDoneEvent, {});
    done(_status, Code);
}

}  // namespace Zelk
