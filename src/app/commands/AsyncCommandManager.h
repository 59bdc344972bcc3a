/*
 * Keeps the waiting commands in order of arrival, apart from the one that is running. PushCmd may
 * fill the queue before Launch, but nothing runs until Launch has supplied the context and the
 * screen manager.
 */
#pragma once

#include "core/commands/IAsyncCommandManager.h"
#include "ui/screens/IScreensManager.h"

#include <deque>

namespace Zelk {

class AsyncCommandManager : public base::Service, public IAsyncCommandManager {
public:
    void Launch(IContext& context) override;
    void PushCmd(std::shared_ptr<CommandBase> cmd, bool ignorePauseCheck = false) override;
    void Pause() override { _paused = true; }
    void Resume() override { _paused = false; }

    // The running command is not touched and goes on to its end.
    void DropCommands() { _pendingCommands.clear(); }  // those that wait

private:
    void OnUpdate();

    std::deque<std::shared_ptr<CommandBase>> _pendingCommands;
    std::shared_ptr<CommandBase> _running;
    base::Ref<IContext> _context;
    base::Ref<IScreensManager> _screenManager;
    bool _paused = false, _hasGivenWay = false;
};

}  // namespace Zelk
