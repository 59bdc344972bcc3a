#pragma once

#include "core/commands/CompositeCommand.h"

namespace Zelk {

// Runs its commands one after the other. It stops at the first that fails, or with inclusiveFailureCondition goes on
// and fails at the end. Its time limit is its own plus those of its commands.
class CommandsSequence : public CompositeCommand {
public:
    explicit CommandsSequence(bool inclusiveFailureCondition = false, bool track = true)
        : CompositeCommand(track), _inclusiveFailureCondition(inclusiveFailureCondition) {}

    void Execute(IContext& context) override;
    void Reset() override;
    std::string GetTrackingName() const override { return "Seq[" + JoinedNames() + "Seq]"; }

private:
    void Adopt(CommandBase& command) override;
    void ExecuteCurrent(CommandBase& command, IContext& context);

    size_t _currentCommandIndex = 0;
    bool _inclusiveFailureCondition;
};

}  // namespace Zelk
