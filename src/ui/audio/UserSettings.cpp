/*
 * Keeps each switch as an integer in the preferences, where a missing key reads as on. The sound
 * switches also hand their bool to the mixer as a volume, while the others raise an event. Writing
 * a value does not call Save, which is left to the caller.
 */
#include "ui/audio/UserSettings.h"

#include "ui/audio/AudioConstants.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

void UserSettings::RefreshSettingApplication() {
    // Each stored value is written back over itself, for the sake of the mixer call that comes
    // with it.
    SetSFXOn(SFXOn());
    SetMusicOn(MusicOn());
    SetVOOn(VOOn());
}

void UserSettings::SetSFXOn(bool on) {
    Set("SFXOn", on);
    AudioProxy::SetMixerVolume(AudioConstants::MasterMixerName, AudioConstants::SoundsVolumeParam, on);
}

void UserSettings::SetMusicOn(bool on) {
    Set("MusicOn", on);
    AudioProxy::SetMixerVolume(AudioConstants::MasterMixerName, AudioConstants::MusicVolumeParam, on);
}

void UserSettings::SetVOOn(bool on) {
    Set("VOOn", on);
    AudioProxy::SetMixerVolume(AudioConstants::MasterMixerName, AudioConstants::VOVolumeParam, on);
}

void UserSettings::SetVibrationsON(bool on) {
    Set("VibrationsON", on);
    VibrationsSettingsChanged();
}

void UserSettings::SetNotificationsON(bool on) {
    // Setting the value it already has writes nothing and raises no event, unlike with vibrations.
    if (on == NotificationsON()) return;
    Set("NotificationsOn", on);
    NotificationsSettingsChanged();
}

void UserSettings::SetHintsOn(bool on) {
    if (on == HintsOn()) return;
    Set("HintsOn", on);
    HintsSettingsChanged();
}

}  // namespace Zelk
