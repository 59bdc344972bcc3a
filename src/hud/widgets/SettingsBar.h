#pragma once

#include "engine/ui/Button.h"
#include "ui/audio/UserSettings.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

class AndroidPermissionsController;

// The row of switches. One that is off is grey. Any of its buttons may be absent.
class SettingsBar : public ContextedUiBehaviour {
public:
    DESCRIBED;
    void Refresh();

protected:
    void OnCreate() override { LazyInit(); }
    void OnEnable() override { Refresh(); }
    void InitWithContextInternal(IContext& context) override;

private:
    struct Switch {
        base::Ref<engine::Button> button;
        const char* family;  // for analytics
        bool (UserSettings::*isOn)() const;
        void (UserSettings::*set)(bool);
        const char* permission = nullptr;  // of the device, without which it is off
    };
    std::vector<Switch> Switches() const;
    bool IsOn(const Switch& one) const;
    void Flip(const Switch& one);
    void OpenHelp();

    base::Ref<engine::Button> _soundToggle, _musicToggle, _voToggle, _vibrationToggle, _notificationsToggle,
        _hintsToggle;
    base::Ref<engine::Button> _faqButton;
    base::Ref<IContext> _context;
    base::Ref<UserSettings> _settings;
    base::Ref<AndroidPermissionsController> _permissions;
};

}  // namespace Zelk
