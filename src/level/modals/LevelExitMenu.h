#pragma once

#include "engine/ui/Button.h"
#include "level/modals/LoseLifePanel.h"

namespace Zelk {

// Opens over a level in play: go on, change the settings, or leave. Where leaving costs something it asks again.
class LevelExitMenu : public ModalsViewPresenter {
public:
    DESCRIBED;

    // Asked when Leave is tapped, since a swap that was under way may have begun the attempt. Nothing: it is free.
    std::function<std::optional<LoseLifePanel::Cost>()> CostOfLeaving;
    base::Event<> LeaveClicked;

    void ShowExitMenu();
    void HideAll(bool atOnce);
    void ApplyPalette(const IPalette* palette) override;  // to the second question too
    bool IsExitPanelVisible() const { return IsVisible() || _loseLife->IsVisible(); }

protected:
    void OnCreate() override;
    void OnContextInitialized(IContext& context) override;

private:
    void OnLeave();

    base::Ref<engine::Button> _continue, _leave;
    base::Ref<LoseLifePanel> _loseLife;
};

}  // namespace Zelk
