#pragma once

#include "base/Event.h"
#include "core/device/Preferences.h"

namespace Zelk {

// The player's switches, kept on this device. What they say is heard at once.
class UserSettings : public base::Service {
public:
    explicit UserSettings(std::shared_ptr<Preferences> preferences) : _preferences(std::move(preferences)) {}

    static constexpr const char* Names[] = {"SFXOn", "MusicOn", "VOOn", "VibrationsON", "NotificationsOn", "HintsOn"};

    bool SFXOn() const { return IsOn("SFXOn"); }
    void SetSFXOn(bool on);
    bool MusicOn() const { return IsOn("MusicOn"); }
    void SetMusicOn(bool on);
    bool VOOn() const { return IsOn("VOOn"); }
    void SetVOOn(bool on);
    bool VibrationsON() const { return IsOn("VibrationsON"); }
    void SetVibrationsON(bool on);
    bool VibrationsGlobalyON = false;  // the table and the lock allow them, whatever the player wants
    bool NotificationsON() const { return IsOn("NotificationsOn"); }
    void SetNotificationsON(bool on);
    bool HintsOn() const { return IsOn("HintsOn"); }
    void SetHintsOn(bool on);

    base::Event<> VibrationsSettingsChanged, NotificationsSettingsChanged, HintsSettingsChanged;

    // Once there is somebody who plays sounds.
    void RefreshSettingApplication();
    void Save() { _preferences->Save(); }

private:
    bool IsOn(const char* key) const { return _preferences->GetInt(key, 1) == 1; }
    void Set(const char* key, bool on) { _preferences->SetInt(key, on); }

    std::shared_ptr<Preferences> _preferences;
};

}  // namespace Zelk
