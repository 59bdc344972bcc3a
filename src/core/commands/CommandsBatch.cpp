/*
 * Steps every unfinished command each frame; a step that finds none left sets success, then
 * failure if one of them failed.
 */
#include "core/commands/CommandsBatch.h"

namespace Zelk {

void CommandsBatch::Adopt(CommandBase& command) {
    CompositeCommand::Adopt(command);
    // Starts from the default 20: limits of 5 and 30 give 30.
    MaxExecutionTimeInternal = std::max(MaxExecutionTimeInternal, command.MaxExecutionTime());
}

void CommandsBatch::Execute(IContext& context) {
    bool stepped = false;
    for (auto& command : _commands) {
        if (command->IsFinished()) continue;
        Step(*command, context);
        stepped = true;
    }
    if (stepped) return SetStatus(CommandStatus::Running);
    Leave();
    SetStatus(CommandStatus::Success);
    FailLikeFirst();
}

}  // namespace Zelk
