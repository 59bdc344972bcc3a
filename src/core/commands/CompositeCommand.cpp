/*
 * Passes the start and end events of its commands on as leaf events, and sums up their progress,
 * failures and names. Adding a command subscribes to it through Adopt, which subclasses extend
 * with their time limits. Leave undoes the subscriptions at the end, and Reset renews them for
 * another run.
 */
#include "core/commands/CompositeCommand.h"

#include "core/log/BDebug.h"
#include "core/log/ILoadingProcessTracker.h"

namespace Zelk {

void CompositeCommand::AddCommand(std::shared_ptr<CommandBase> command) {
    // A null is logged and left out, so the loops below needn't check.
    if (!command) return BDebug::LogError(LogCat::General, "Should not be null ");
    _commands.push_back(std::move(command));
    Adopt(*_commands.back());
}

void CompositeCommand::Adopt(CommandBase& command) {
    command.CommandStartedEvent.Add(this, &CompositeCommand::OnCommandStarted);
    command.CommandDoneEvent.Add(this, &CompositeCommand::OnCommandDone);
}

void CompositeCommand::Leave() {
    for (auto& command : _commands) {
        command->CommandStartedEvent.RemoveAll(this);
        command->CommandDoneEvent.RemoveAll(this);
        // Undoes what a sequence adds for its batches.
        if (auto* composite = dynamic_cast<CompositeCommand*>(command.get())) {
            composite->LeafCommandStartedEvent.RemoveAll(this);
            composite->LeafCommandDoneEvent.RemoveAll(this);
        }
    }
}

void CompositeCommand::Step(CommandBase& command, IContext& context) {
    // Logged before Execute, while the command is still Pending.
    if (_track && command.CurrentStatus() == CommandStatus::Pending) {
        if (auto tracker = context.Find<ILoadingProcessTracker>()) tracker->LogStep(command.GetTrackingName());
    }
    command.Execute(context);
}

void CompositeCommand::FailLike(const CommandBase& command) {
    SetStatus(CommandStatus::Failure, "Composite command status: " + command.StatusMessage());
}

// First in the order added, not in time.
void CompositeCommand::FailLikeFirst() {
    for (auto& command : _commands) {
        if (command->CurrentStatus() == CommandStatus::Failure) return FailLike(*command);
    }
}

float CompositeCommand::Progress() const {
    float sum = 0;
    for (auto& command : _commands) sum += command->Progress();
    // Each command weighs the same: 1, 0.5 and 0 give 0.5.
    return _commands.empty() ? 0 : sum / float(_commands.size());
}

int CompositeCommand::LeafCommandsCount() const {
    int count = 0;
    for (auto& command : _commands) count += command->LeafCommandsCount();
    return count;
}

void CompositeCommand::Reset() {
    CommandBase::Reset();
    LeafCommandStartedEvent.Clear();
    LeafCommandDoneEvent.Clear();
    for (auto& command : _commands) {
        command->Reset();
        // Only after both resets: they drop the handlers and set back the limit that the
        // subclasses' Adopt builds up.
        Adopt(*command);
    }
}

std::string CompositeCommand::JoinedNames() const {
    std::string names;
    for (auto& command : _commands) names += (names.empty() ? "" : "-") + command->GetTrackingName();
    return names;
}

}  // namespace Zelk
