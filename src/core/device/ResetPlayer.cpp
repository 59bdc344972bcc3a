#include "core/device/ResetPlayer.h"

#include "core/log/BDebug.h"

namespace Zelk {

void ResetPlayer::ResetLocalPlayer() {
    IsPlayerResetInThisSession = true;
    _preferences->DeleteAll();
    _preferences->Save();
    for (const auto& step : std::vector(DeleteLocalData._steps)) {
        try {
            step();
        } catch (const std::exception& error) {
            BDebug::LogError(LogCat::General, "Reset save exception: {}", error.what());
        }
    }
}

}  // namespace Zelk
