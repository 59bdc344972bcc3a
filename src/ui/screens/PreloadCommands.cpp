/*
 * Two commands that hand a coroutine to FinishWith: one updates the player, the other loads a view
 * by its name and holds it.
 */
#include "ui/screens/PreloadCommands.h"

#include "engine/assets/Assets.h"

namespace Zelk {

void UpdatePlayerCommand::CommandExecutionStart(IContext& context) {
    const auto updater = context.Find<IPlayerUpdater>();
    if (!updater) return SetStatus(CommandStatus::Success);
    // The pointer is passed as a parameter because the coroutine's frame copies it; a capture
    // would die with the temporary lambda at the first suspension.
    FinishWith([](IPlayerUpdater* one) -> base::Async<> { co_await one->TryUpdatePlayer(); }(updater.Get()));
}

PreloadPrefabCommand::PreloadPrefabCommand(std::string name) : _name(std::move(name)) { MaxExecutionTimeInternal = 50; }

base::Async<> PreloadPrefabCommand::Load() {
    _loaded = co_await engine::Assets::Load<engine::Template>(_name);
    if (!_loaded.IsFound()) throw base::NotFound("there is no view " + _name);
}

}  // namespace Zelk
