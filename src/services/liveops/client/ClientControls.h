#pragma once

#include "services/liveops/client/AbTestAssignmentManager.h"

namespace Zelk {

// Named texts by which the service steers the game: the group "GeneralSettings".
class GeneralSettings {
public:
    void OnNewSettings(const GroupData& group);
    std::string GetSetting(std::string_view key, const std::string& defaultValue = "") const;

    base::Event<> OnSettingsChanged;

private:
    GroupData::Texts _settings;
};

// Asks the game to reload when "reload_version" rises or the user's variants change. Until the first change of user it
// only takes note of both.
class GameReload : public base::Object {
public:
    GameReload(const LeanplumLiveOpsSetupSettings& setup, GeneralSettings& settings, AbTestAssignmentManager& tests);

    void OnUserChange(bool success);
    void ReloadClientIfNeeded();

private:
    void OnSettingsChanged();
    void OnAssignmentsChanged();

    const LeanplumLiveOpsSetupSettings& _setup;
    const GeneralSettings& _settings;
    const AbTestAssignmentManager& _tests;
    base::Text _lastFailedLoginUserID;
    AbTestAssignmentManager::Assignments _assignments;
    int _version = -1;
    bool _ready = false, _doReload = false;
};

}  // namespace Zelk
