#pragma once

#include "engine/ui/Button.h"
#include "ui/audio/UserSettings.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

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
    };
    std::vector<Switch> Switches() const;
    void Flip(const Switch& one);
    void OpenHelp();

    base::Ref<engine::Button> _soundToggle, _musicToggle, _voToggle, _vibrationToggle, _notificationsToggle,
        _hintsToggle;
    base::Ref<engine::Button> _faqButton;
    base::Ref<IContext> _context;
    base::Ref<UserSettings> _settings;
};

}  // namespace Zelk
