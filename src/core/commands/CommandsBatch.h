#pragma once

#include "core/commands/CompositeCommand.h"

namespace Zelk {

// Runs its commands side by side and ends one step after the last of them. It has no time limit of its own.
class CommandsBatch : public CompositeCommand {
public:
    explicit CommandsBatch(bool track = true) : CompositeCommand(track) {}

    void Execute(IContext& context) override;
    std::string GetTrackingName() const override { return "Batch[" + JoinedNames() + "]"; }

private:
    void Adopt(CommandBase& command) override;
};

}  // namespace Zelk
