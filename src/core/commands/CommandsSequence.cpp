/*
 * Each step runs the command at the index, moves past a finished one or ends the sequence.
 */
#include "core/commands/CommandsSequence.h"

#include "core/commands/CommandsBatch.h"

namespace Zelk {

void CommandsSequence::Adopt(CommandBase& command) {
    CompositeCommand::Adopt(command);
    // The default 20 plus limits of 20 and 30 gives 70.
    MaxExecutionTimeInternal += command.MaxExecutionTime();
    // A batch doesn't call the base's Execute, so its leaf events are heard instead.
    if (auto* batch = dynamic_cast<CommandsBatch*>(&command)) {
        batch->LeafCommandStartedEvent.Add(this, &CommandsSequence::OnCommandStarted);
        batch->LeafCommandDoneEvent.Add(this, &CommandsSequence::OnLeafDone);
    }
}

void CommandsSequence::Reset() {
    CompositeCommand::Reset();
    _currentCommandIndex = 0;
}

void CommandsSequence::Execute(IContext& context) {
    if (_currentCommandIndex < _commands.size()) {
        SetStatus(CommandStatus::Running);
        ExecuteCurrent(*_commands[_currentCommandIndex], context);
    } else {
        Leave();
        SetStatus(CommandStatus::Success);
        if (_inclusiveFailureCondition) FailLikeFirst();
    }
    CommandBase::Execute(context);  // counts the time, or tells that it is done
}

// Moving on takes a step of its own: two one-step commands run in steps 1 and 3, and the sequence
// ends in step 5.
void CommandsSequence::ExecuteCurrent(CommandBase& command, IContext& context) {
    if (!command.IsFinished()) {
        Step(command, context);
    } else if (command.CurrentStatus() == CommandStatus::Success || _inclusiveFailureCondition) {
        _currentCommandIndex++;
    } else {
        FailLike(command);
        Leave();
    }
}

}  // namespace Zelk
