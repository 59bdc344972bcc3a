#pragma once

#include "core/commands/CommandBase.h"

namespace Zelk {

// Runs commands in the background of the game, one at a time: what a link asks for, a look into the inbox.
class IAsyncCommandManager {
public:
    virtual ~IAsyncCommandManager() = default;

    // Commands wait until then, and find their services there.
    virtual void Launch(IContext& context) = 0;
    // During a pause it is dropped, unless `ignorePauseCheck`; then it waits.
    virtual void PushCmd(std::shared_ptr<CommandBase> cmd, bool ignorePauseCheck = false) = 0;
    // The command that is running goes on to its end.
    virtual void Pause() = 0;
    virtual void Resume() = 0;
};

}  // namespace Zelk
