/*
 * Puts up to two windows between the wish to leave and the end of the level: the menu itself, then
 * the panel that names the price. LeaveClicked fires straight from OnLeave when CostOfLeaving is
 * unset or yields nothing, otherwise only after the panel has raised Left.
 */
#include "level/modals/LevelExitMenu.h"

namespace Zelk {

DESCRIBE(LevelExitMenu, BASE(ModalsViewPresenter), FIELD(_continue), FIELD(_leave), FIELD(_loseLife));

void LevelExitMenu::OnCreate() {
    ModalsViewPresenter::OnCreate();
    OnCloseButtonEvent.Add(this, [this] { OnCloseButtonClick(); });
    _continue->Clicked.Add(this, [this] { OnCloseButtonClick(); });
    _leave->Clicked.Add(this, &LevelExitMenu::OnLeave);
    _loseLife->Left.Add(this, [this] { LeaveClicked(); });
}

void LevelExitMenu::OnContextInitialized(IContext& context) { _loseLife->Init(context); }

void LevelExitMenu::ShowExitMenu() {
    // While the second question stands the menu is hidden, and another call must not bring it back
    // over the panel.
    if (!_loseLife->IsVisible()) Show();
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

void LevelExitMenu::ApplyPalette(const IPalette* palette) {
    ModalsViewPresenter::ApplyPalette(palette);
    _loseLife->ApplyPalette(palette);
}

}  // namespace Zelk
