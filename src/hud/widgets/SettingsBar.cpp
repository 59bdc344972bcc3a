/*
 * Ties a row of buttons to the user settings through a table of getters and setters, so that one
 * Flip and one Refresh serve them all. A press changes the setting, saves it, asks for a device
 * permission if the switch has one, and redraws the row. A change of permission status redraws it
 * too, so a refusal shows without another press.
 */
#include "hud/widgets/SettingsBar.h"

#include "core/analytics/events/InteractionEvents.h"
#include "core/device/PlatformUtil.h"
#include "services/device/AndroidPermissionsController.h"
#include "services/helpdesk/HelpDeskManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/connection/CheckConnection.h"

namespace Zelk {

DESCRIBE(SettingsBar, BASE(ContextedUiBehaviour), FIELD(_soundToggle), FIELD(_musicToggle), FIELD(_voToggle),
         FIELD(_vibrationToggle), FIELD(_notificationsToggle), FIELD(_hintsToggle), FIELD(_faqButton));

std::vector<SettingsBar::Switch> SettingsBar::Switches() const {
    std::vector<Switch> switches{
        {_soundToggle, "sfx", &UserSettings::SFXOn, &UserSettings::SetSFXOn},
        {_musicToggle, "bgm", &UserSettings::MusicOn, &UserSettings::SetMusicOn},
        {_voToggle, "vo", &UserSettings::VOOn, &UserSettings::SetVOOn},
        {_vibrationToggle, "vibration", &UserSettings::VibrationsON, &UserSettings::SetVibrationsON},
        {_notificationsToggle, "notifs", &UserSettings::NotificationsON, &UserSettings::SetNotificationsON,
         Permission::PostNotifications},
        {_hintsToggle, "hints", &UserSettings::HintsOn, &UserSettings::SetHintsOn},
    };
    // Callers use the buttons unchecked, so absent ones are dropped here.
    std::erase_if(switches, [](const Switch& one) { return !one.button; });
    return switches;
}

void SettingsBar::InitWithContextInternal(IContext& context) {
    _context = &context;
    _settings = context.Resolve<UserSettings>();
    _permissions = context.Resolve<AndroidPermissionsController>();
    _permissions->OnPermissionStatusChanged.Add(this, [this](const std::string&, PermissionStatus) { Refresh(); });
    for (const Switch& one : Switches()) {
        one.button->Clicked.RemoveAll(this);
        // The entry is captured by value because the list it comes from is gone after the loop.
        one.button->Clicked.Add(this, [this, one] { Flip(one); });
    }
    if (_faqButton) _faqButton->Clicked.Add(this, &SettingsBar::OpenHelp);
    Refresh();
}

bool SettingsBar::IsOn(const Switch& one) const {
    // The stored setting alone is not enough: notifications that are on in the settings but
    // refused by the device count as off.
    return (*_settings.*one.isOn)() && !(one.permission && _permissions->IsRefused(one.permission));
}

void SettingsBar::Refresh() {
    // OnEnable may call this before the settings have been resolved.
    if (!_settings) return;
    for (const Switch& one : Switches()) {
        one.button->GetComponent<engine::CanvasGroup>()->grey = IsOn(one) ? 0 : 1;
    }
    if (_vibrationToggle)
        _vibrationToggle->Owner().SetActive(PlatformUtil::Facts().isPhone && _settings->VibrationsGlobalyON);
}

// The sound comes last, so that one hears the effects being switched on.
void SettingsBar::Flip(const Switch& one) {
    LogInteraction("tap_on_settings", one.family);
    // This flips what the player sees, not what is stored. If notifications are stored as on but
    // refused, the switch is grey, so a press sets them on again and asks for the permission.
    const bool on = !IsOn(one);
    (*_settings.*one.set)(on);
    _settings->Save();
    if (on && one.permission) _permissions->Obtain(one.permission);
    Refresh();
    AudioProxy::PlaySound("GenericButtonTap");
}

void SettingsBar::OpenHelp() {
    LogInteraction("tap_on_settings", "faq");
    AudioProxy::PlaySound("GenericButtonTap");
    // The help center opens only if the connection check succeeds.
    if (CheckConnection(*_context)) _context->Resolve<HelpDeskManager>()->ShowHelpCenter();
}

}  // namespace Zelk
