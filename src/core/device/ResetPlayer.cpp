/*
 * Empties the preferences except for the settings, which are read first and put back, and saves
 * before the steps for other data run.
 */
#include "core/device/ResetPlayer.h"

#include "core/log/BDebug.h"

namespace Zelk {

void ResetPlayer::ResetLocalPlayer() {
    IsPlayerResetInThisSession = true;
    std::vector<std::pair<std::string, int64_t>> kept;
    for (const std::string& name : _settings) {
        // A setting that was not stored stays absent instead of becoming 0.
        if (_preferences->HasKey(name)) kept.emplace_back(name, _preferences->GetInt(name));
    }
    _preferences->DeleteAll();
    for (const auto& [name, value] : kept) _preferences->SetInt(name, value);
    _preferences->Save();
    // A copy, so a step may add others during the loop.
    for (const auto& step : std::vector(DeleteLocalData._steps)) {
        try {
            step();
        } catch (const std::exception& error) {
            BDebug::LogError(LogCat::General, "Reset save exception: {}", error.what());
        }
    }
}

}  // namespace Zelk
