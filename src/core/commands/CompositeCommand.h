#pragma once

#include "core/commands/CommandBase.h"

#include <memory>
#include <vector>

namespace Zelk {

// What a batch and a sequence share: their commands, and telling of each that starts or ends.
class CompositeCommand : public CommandBase {
public:
    base::Event<CommandCode> LeafCommandStartedEvent;
    base::Event<CommandCode> LeafCommandDoneEvent;

    void AddCommand(std::shared_ptr<CommandBase> command);  // before it runs

    float Progress() const override;
    int LeafCommandsCount() const override;
    void Reset() override;  // its commands as well

protected:
    explicit CompositeCommand(bool track) : _track(track) {}

    virtual void Adopt(CommandBase& command);
    void Leave();  // hears no more of its commands
    void Step(CommandBase& command, IContext& context);
    void FailLike(const CommandBase& command);
    void FailLikeFirst();  // if any of them failed
    std::string JoinedNames() const;

    void OnCommandStarted(CommandCode code) { LeafCommandStartedEvent(code); }
    void OnCommandDone(CommandStatus, CommandCode code) { LeafCommandDoneEvent(code); }
    void OnLeafDone(CommandCode code) { LeafCommandDoneEvent(code); }

    std::vector<std::shared_ptr<CommandBase>> _commands;

private:
    bool _track;
};

}  // namespace Zelk
