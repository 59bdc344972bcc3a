#include "level/LevelStarter.h"

#include "level/LoadLevelAsyncCommand.h"

namespace Zelk {

void LevelStarter::StartLevel(const std::string& levelUid) {
    _screens->ShowScreen(ScreenType::LevelScreen, std::make_shared<LoadLevelAsyncCommand>(levelUid),
                         ScreenType::EpisodeScreen);
}

}  // namespace Zelk
