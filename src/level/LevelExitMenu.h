#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/audio/UserSettings.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

// Opens over a level in play: go on, change the sound, or leave.
class LevelExitMenu : public ModalsViewPresenter {
public:
    DESCRIBED;

    // With what leaving now would cost.
    void ShowExitMenu(bool losesLife);
    void ShowCost(bool losesLife);
    base::Event<> LeaveClicked;
    base::Event<> Closed;

protected:
    void OnCreate() override;
    void OnHide() override { Closed(); }
    void OnContextInitialized(IContext& context) override { _settings = context.Resolve<UserSettings>(); }

private:
    void Toggle(bool (UserSettings::*get)() const, void (UserSettings::*set)(bool));
    void ShowSettings();

    base::Ref<engine::Button> _music, _sound, _continue, _leave;
    base::Ref<engine::Image> _musicIcon, _soundIcon;
    base::Ref<engine::Label> _message;
    base::Ref<engine::SceneObject> _heart;
    base::Ref<UserSettings> _settings;
};

}  // namespace Zelk
