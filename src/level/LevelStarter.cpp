#include "level/LevelStarter.h"

#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "level/LoadLevelAsyncCommand.h"
#include "player/Player.h"

namespace Zelk {

SERVICE(LevelStarter);
SERVICE(DebugLevelStarter);

void LevelStarter::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    _screens = context.Resolve<IScreensBuilder>();
    _loader = context.Resolve<ILevelLoader>();
    _playerManager = context.Resolve<IPlayerManager>();
    _boosterManager = context.Resolve<IBoosterManager>();
}

std::shared_ptr<const ProgressionLevelConfig> LevelStarter::FindLevel(const std::string& levelUid) const {
    auto row = _config->Get<ProgressionLevelConfig>(levelUid);
    if (!row) BDebug::LogError(LogCat::General, "Level config {} not found", levelUid);
    return row;
}

void LevelStarter::Show(LevelRemoteData data, ScreenType fallback) {
    _screens->ShowScreen(ScreenType::LevelScreen, std::make_shared<LoadLevelAsyncCommand>(std::move(data)), fallback);
}

void LevelStarter::StartLevel(const std::string& levelUid) {
    if (!FindLevel(levelUid)) return;
    Show(_loader->StartDataOf(levelUid), ScreenType::EpisodeScreen);
    if (_boosterManager->StartedLevelWithBoosters(_playerManager->Player()->Inventory().EquippedAutoBoosters())) {
        _boosterManager->GameStarted = true;
    }
}

void DebugLevelStarter::StartLevel(const std::string& levelUid) {
    if (auto row = FindLevel(levelUid)) Show(LevelRemoteData::Fresh(std::move(row)), ScreenType::None);
}

}  // namespace Zelk
