#pragma once

#include "base/Async.h"
#include "core/commands/CommandBase.h"

#include <deque>

namespace Zelk {

// Runs the commands of the start, one after the other, a step in each frame. One that fails holds up nobody.
class ProgressCommandsManager : public base::Service {
public:
    base::Event<float> OnProgressEvent;  // of all together, from 0 to 1
    base::Event<const CommandBase&> OnCommandDone;
    base::Event<> OnCompletedEvent;

    void Init(IContext& context) { _context = &context; }
    void AddCommand(std::shared_ptr<CommandBase> command) { _pendingCommands.push_back(std::move(command)); }
    // Once all are there.
    void Start();
    float GetProgress() const;

    // Holds before the next command; the present one goes on to its end.
    void Pause() { _pause = true; }
    void Resume() { _pause = false; }

private:
    base::Async<> Run();

    std::deque<std::shared_ptr<CommandBase>> _pendingCommands;  // the first one is running
    base::Ref<IContext> _context;
    size_t _totalCommandsToExecute = 0;
    bool _pause = false;
};

}  // namespace Zelk
