#include "level/LoadLevelAsyncCommand.h"

#include "level/ILevelLoader.h"
#include "player/IPlayerManager.h"
#include "player/Location.h"

namespace Zelk {

base::Async<> LoadLevelAsyncCommand::Load(IContext* context) {
    auto players = context->Resolve<IPlayerManager>();
    auto loader = context->Resolve<ILevelLoader>();
    if (!_levelUid.empty()) {
        _levelData = loader->StartDataOf(_levelUid);
        if (_levelData.IsReplay && !_isReplay)
            _levelData = loader->StartDataOf(players->CurrentLocation()->GetLastUnlockedLevel());
    }
    auto level = co_await loader->LoadLevel(_levelData);
    // One that comes too late must not replace what is played by now.
    if (CurrentStatus() == CommandStatus::Running) players->SetCurrentLevel(std::move(level));
}

}  // namespace Zelk
