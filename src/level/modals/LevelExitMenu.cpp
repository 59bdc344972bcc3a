#include "level/modals/LevelExitMenu.h"

namespace Zelk {

DESCRIBE(LevelExitMenu, BASE(ModalsViewPresenter), FIELD(_music), FIELD(_sound), FIELD(_continue), FIELD(_leave),
         FIELD(_musicIcon), FIELD(_soundIcon), FIELD(_loseLife));

void LevelExitMenu::OnCreate() {
    ModalsViewPresenter::OnCreate();
    OnCloseButtonEvent.Add(this, [this] { OnCloseButtonClick(); });
    _continue->Clicked.Add(this, [this] { OnCloseButtonClick(); });
    _leave->Clicked.Add(this, &LevelExitMenu::OnLeave);
    _loseLife->Left.Add(this, [this] { LeaveClicked(); });
    _music->Clicked.Add(this, [this] { Toggle(&UserSettings::MusicOn, &UserSettings::SetMusicOn); });
    _sound->Clicked.Add(this, [this] { Toggle(&UserSettings::SFXOn, &UserSettings::SetSFXOn); });
}

void LevelExitMenu::OnContextInitialized(IContext& context) {
    _settings = context.Resolve<UserSettings>();
    _loseLife->Init(context);
}

void LevelExitMenu::ShowExitMenu() {
    if (_loseLife->IsVisible()) return;
    ShowSettings();
    Show();
}

void LevelExitMenu::HideAll(bool atOnce) {
    for (ModalsViewPresenter* window : std::initializer_list<ModalsViewPresenter*>{this, _loseLife.Get()}) {
        atOnce ? window->ImmediateHide() : window->Hide();
    }
}

void LevelExitMenu::OnLeave() {
    const auto cost = CostOfLeaving ? CostOfLeaving() : std::nullopt;
    if (!cost) return LeaveClicked();
    Hide();
    _loseLife->Ask(*cost);
}

void LevelExitMenu::Toggle(bool (UserSettings::*get)() const, void (UserSettings::*set)(bool)) {
    (*_settings.*set)(!(*_settings.*get)());
    _settings->Save();
    ShowSettings();
}

void LevelExitMenu::ShowSettings() {
    const auto show = [](engine::Image& icon, engine::Button& button, const char* name, bool isOn) {
        icon.sprite = engine::Asset<engine::Sprite>(std::string("glyph_") + name + (isOn ? "" : "_off"));
        button.GetComponent<engine::Image>()->sprite =
            engine::Asset<engine::Sprite>(isOn ? "button_round_blue" : "button_round_grey");
    };
    show(*_musicIcon, *_music, "music", _settings->MusicOn());
    show(*_soundIcon, *_sound, "sound", _settings->SFXOn());
}

}  // namespace Zelk
