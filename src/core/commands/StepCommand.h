#pragma once

#include "core/commands/CommandBase.h"

namespace Zelk {

// One step, as all runners make it. False once the command has ended: one that throws is logged and has ended, too.
inline bool StepCommand(CommandBase& command, IContext& context) {
    try {
        command.Execute(context);
        return !command.IsFinished();
    } catch (...) {
        base::LogException(std::current_exception(), command.GetTrackingName());
        return false;
    }
}

}  // namespace Zelk
