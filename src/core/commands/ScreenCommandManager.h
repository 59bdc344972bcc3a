#pragma once

#include "core/commands/CommandBase.h"

#include <deque>

namespace Zelk {

// Runs what takes the player elsewhere, such as a login with the restart after it, one after the other.
class ScreenCommandManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }

    // It begins within the call if no other is running.
    void PushCmd(std::shared_ptr<CommandBase> cmd);

private:
    base::Async<> Run();

    std::deque<std::shared_ptr<CommandBase>> _pendingCommands;  // the first one is running
    base::Ref<IContext> _context;
};

}  // namespace Zelk
