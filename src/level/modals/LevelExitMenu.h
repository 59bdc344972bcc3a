#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "level/modals/LoseLifePanel.h"
#include "ui/audio/UserSettings.h"

namespace Zelk {

// Opens over a level in play: go on, change the sound, or leave. Where leaving costs something it asks again.
class LevelExitMenu : public ModalsViewPresenter {
public:
    DESCRIBED;

    // Asked when Leave is tapped, since a swap that was under way may have begun the attempt. Nothing: it is free.
    std::function<std::optional<LoseLifePanel::Cost>()> CostOfLeaving;
    base::Event<> LeaveClicked;

    void ShowExitMenu();
    void HideAll(bool atOnce);
    bool IsExitPanelVisible() const { return IsVisible() || _loseLife->IsVisible(); }

protected:
    void OnCreate() override;
    void OnContextInitialized(IContext& context) override;

private:
    void OnLeave();
    void Toggle(bool (UserSettings::*get)() const, void (UserSettings::*set)(bool));
    void ShowSettings();

    base::Ref<engine::Button> _music, _sound, _continue, _leave;
    base::Ref<engine::Image> _musicIcon, _soundIcon;
    base::Ref<LoseLifePanel> _loseLife;
    base::Ref<UserSettings> _settings;
};

}  // namespace Zelk
