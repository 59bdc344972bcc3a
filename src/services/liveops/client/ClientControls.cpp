/*
 * Holds the texts of one settings group, and turns a risen version or changed variants into one
 * pending reload. Each new group replaces the whole map and raises OnSettingsChanged, to which
 * GameReload listens; it compares what arrives with what it noted last. A reload is merely marked
 * there, and carried out once ReloadClientIfNeeded is called.
 */
#include "services/liveops/client/ClientControls.h"

#include "core/log/BDebug.h"
#include "services/liveops/client/DashboardText.h"

namespace Zelk {

void GeneralSettings::OnNewSettings(const GroupData& group) {
    constexpr std::string_view prefix = "setting/";
    _settings.clear();
    for (const auto& [key, value] : group.values) {
        const std::string name = key.starts_with(prefix) ? DashboardText::Trimmed(key.substr(prefix.size())) : key;
        // "setting/ speed " and "speed" both give the name "speed": the first one stays, and the
        // second is logged, as is a key with nothing behind the prefix.
        if (!name.empty() && _settings.try_emplace(name, value).second) continue;
        BDebug::LogError(LogCat::Analytics, "Malformed Leanplum GeneralSetting: Key = '{}', Value = '{}'.", key, value);
    }
    OnSettingsChanged.Guarded();
}

std::string GeneralSettings::GetSetting(std::string_view key, const std::string& defaultValue) const {
    const std::string* value = _settings.Find(key);
    return value ? *value : defaultValue;
}

GameReload::GameReload(const LeanplumLiveOpsSetupSettings& setup, GeneralSettings& settings,
                       AbTestAssignmentManager& tests)
    : _setup(setup), _settings(settings), _tests(tests) {
    settings.OnSettingsChanged.Add(this, &GameReload::OnSettingsChanged);
    tests.OnAssignmentsChanged.Add(this, &GameReload::OnAssignmentsChanged);
}

void GameReload::OnSettingsChanged() {
    _setup.OnGeneralSettingsChanged();
    // Without the setting the version is -1; a text that is no integer counts as 0.
    const int version = DashboardText::ToInteger(_settings.GetSetting("reload_version", "-1")).value_or(0);
    if (_ready && _version < version) _doReload = true;
    // Noted even when it falls: after 4, 3, 4 the last step counts as a rise again.
    _version = version;
}

void GameReload::OnAssignmentsChanged() {
    if (_ready && _assignments != _tests.All()) _doReload = true;
    _assignments = _tests.All();
}

// Another user has other values anyway. A reload that is due outlives only the second try at the same user.
void GameReload::OnUserChange(bool success) {
    _ready = true;
    const base::Text userId = _setup.UserIdGetter();
    if (success && _lastFailedLoginUserID != userId) _doReload = false;
    _lastFailedLoginUserID = success ? base::Text() : userId;
}

void GameReload::ReloadClientIfNeeded() {
    // The mark is cleared before the handler runs, so a call from within the handler does not
    // reload twice.
    if (std::exchange(_doReload, false)) _setup.ClientReloadHandler();
}

}  // namespace Zelk
