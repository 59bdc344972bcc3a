/*
 * Runs queued commands in order with one coroutine, which ends when the queue is empty and is
 * started anew by the next push.
 */
#include "core/commands/ScreenCommandManager.h"

#include "core/commands/StepCommand.h"
#include "core/context/Services.h"
#include "core/log/ILoadingProcessTracker.h"

namespace Zelk {

SERVICE(ScreenCommandManager);

void ScreenCommandManager::PushCmd(std::shared_ptr<CommandBase> cmd) {
    _pendingCommands.push_back(std::move(cmd));
    if (_pendingCommands.size() == 1) Run();
}

base::Async<> ScreenCommandManager::Run() {
    while (true) {
        auto command = _pendingCommands.front();
        if (auto tracker = _context->Find<ILoadingProcessTracker>()) tracker->LogStep(command->GetTrackingName());
        while (StepCommand(*command, *_context)) co_await base::NextFrame();
        // Removed only now: while it stays in front, a push sees a size above 1 and starts no
        // second Run.
        _pendingCommands.pop_front();
        if (_pendingCommands.empty()) co_return;
        co_await base::NextFrame();
    }
}

}  // namespace Zelk
