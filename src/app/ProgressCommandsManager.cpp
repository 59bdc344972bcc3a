/*
 * Works through a queue of commands in a coroutine and reports how far they have come together.
 * Start fixes the number that progress is measured by, so the commands are queued before it. The
 * running command stays at the front until its listeners have been told, as GetProgress asks it
 * there.
 */
#include "app/ProgressCommandsManager.h"

#include "core/commands/StepCommand.h"
#include "core/log/ILoadingProcessTracker.h"

namespace Zelk {

void ProgressCommandsManager::Start() {
    // The total is never reset, so a second Start does nothing. An empty queue raises no
    // OnCompletedEvent.
    if (_totalCommandsToExecute > 0 || _pendingCommands.empty()) return;
    _totalCommandsToExecute = _pendingCommands.size();
    Run();
}

float ProgressCommandsManager::GetProgress() const {
    if (_totalCommandsToExecute == 0) return 0;
    float running = _pendingCommands.empty() ? 0 : _pendingCommands.front()->Progress();
    // Those that came later are run, but were not counted.
    float left = float(std::min(_pendingCommands.size(), _totalCommandsToExecute));
    // Four counted, two left and the front one half done: (0.5 + 4 - 2) / 4 = 0.625.
    return (running + float(_totalCommandsToExecute) - left) / float(_totalCommandsToExecute);
}

base::Async<> ProgressCommandsManager::Run() {
    while (!_pendingCommands.empty()) {
        auto command = _pendingCommands.front();
        float reported = 0;
        if (auto tracker = _context->Find<ILoadingProcessTracker>()) tracker->LogStep(command->GetTrackingName());
        while (StepCommand(*command, *_context)) {
            if (command->Progress() != reported) {
                reported = command->Progress();
                OnProgressEvent.Guarded(GetProgress());
            }
            co_await base::NextFrame();
        }
        while (_pause) co_await base::NextFrame();
        OnCommandDone.Guarded(*command);
        OnProgressEvent.Guarded(GetProgress());
        _pendingCommands.pop_front();
        co_await base::NextFrame();
    }
    OnProgressEvent.Guarded(GetProgress());
    OnCompletedEvent.Guarded();
}

}  // namespace Zelk
