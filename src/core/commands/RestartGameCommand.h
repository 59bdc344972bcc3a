/*
 * Asks the context's IRestartable for a restart and succeeds once that call returns; without such
 * a service, Resolve throws instead.
 */
#pragma once

#include "core/commands/CommandBase.h"
#include "core/device/IRestartable.h"

namespace Zelk {

class RestartGameCommand : public CommandBase {
public:
    RestartGameCommand() { Code = CommandCode::RestartCommand; }

protected:
    void CommandExecutionStart(IContext& context) override {
        context.Resolve<IRestartable>()->Restart();
        SetStatus(CommandStatus::Success);
    }
};

}  // namespace Zelk
