/*
 * Runs queued commands one at a time, stepped from the frame update that Launch hooks up. A
 * command leaves the queue when it starts and stays in _running until StepCommand returns false,
 * after which a later frame may start the next. A pause holds back new commands, but the running
 * one goes on.
 */
#include "app/commands/AsyncCommandManager.h"

#include "app/commands/GetAllMessagesCommand.h"
#include "base/Frame.h"
#include "core/commands/StepCommand.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"

namespace Zelk {

SERVICE(AsyncCommandManager, IAsyncCommandManager);

static void LaunchCommands(IContext& context) { context.Resolve<AsyncCommandManager>()->Launch(context); }
GAME_HOOK(PlayerReady, Commands, LaunchCommands);

void AsyncCommandManager::Launch(IContext& context) {
    _context = &context;
    _screenManager = context.Resolve<IScreensManager>();
    base::Frame::Update.Add(this, &AsyncCommandManager::OnUpdate);
}

void AsyncCommandManager::PushCmd(std::shared_ptr<CommandBase> cmd, bool ignorePauseCheck) {
    // While paused, a command is dropped, not kept for later, unless the caller ignores the pause.
    if (_paused && !ignorePauseCheck) return;
    // One look into the inbox sees all that two would.
    auto isFetch = [](const auto& command) { return dynamic_cast<GetAllMessagesCommand*>(command.get()) != nullptr; };
    // This looks at waiting commands alone, so a fetch can still be queued while another is
    // running.
    if (isFetch(cmd) && std::ranges::any_of(_pendingCommands, isFetch)) return;
    _pendingCommands.push_back(std::move(cmd));
}

void AsyncCommandManager::OnUpdate() {
    if (!_running) {
        if (_paused || _pendingCommands.empty()) return;
        // A level gets a frame to itself between two commands.
        const bool isInLevel = HasAny(ScreenType::Levels, _screenManager->TargetScreen());
        // The first pass in a level sets _hasGivenWay and returns; the next finds it set and
        // starts the command.
        if (isInLevel && !std::exchange(_hasGivenWay, true)) return;
        _hasGivenWay = false;
        _running = std::move(_pendingCommands.front());
        _pendingCommands.pop_front();
    }
    if (!StepCommand(*_running, *_context)) _running = nullptr;
}

}  // namespace Zelk
