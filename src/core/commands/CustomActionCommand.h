#pragma once

#include "core/commands/CommandBase.h"

namespace Zelk {

// A coroutine as a command: it begins with the first step, tells its progress, and ends as the coroutine does. One that
// runs out of time has failed, but the coroutine goes on.
class CustomActionCommand : public CommandBase {
public:
    using Action = std::function<base::Async<>()>;
    static constexpr float NoLimit = 0;

    // Without an action it succeeds at once.
    CustomActionCommand(std::string name, Action action, float limit = DefaultExecutionTime,
                        CommandCode code = CommandCode::None);

    std::string GetTrackingName() const override { return _name; }
    float Progress() const override;

protected:
    void CommandExecutionStart(IContext& context) override;

private:
    std::string _name;
    Action _action;
    base::Async<> _work;
};

}  // namespace Zelk
