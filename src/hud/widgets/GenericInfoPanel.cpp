#include "hud/widgets/GenericInfoPanel.h"

namespace Zelk {

DESCRIBE(GenericInfoPanel, BASE(engine::Component), FIELD(_panel), FIELD(_invokeButton));

void GenericInfoPanel::OnCreate() {
    if (_invokeButton) _invokeButton->Clicked.Add(this, &GenericInfoPanel::Switch);
    engine::Touches::TouchUp.Add(this, [this](const engine::Gesture&) { _wasTouched = IsShown(); });
}

void GenericInfoPanel::Show() {
    if (IsShown()) return;
    _justShown = true;
    _panel->SetActive(true);
    Opened.Guarded();
}

void GenericInfoPanel::Show(float delay) { Start(ShowLater(delay)); }

base::Async<> GenericInfoPanel::ShowLater(float delay) {
    co_await base::Seconds(delay);
    Show();
}

void GenericInfoPanel::Hide() {
    if (_panel) _panel->SetActive(false);
}

void GenericInfoPanel::Switch() { IsShown() ? Hide() : Show(); }

// Only now, so that the touch on its own button does not close it and open it again.
void GenericInfoPanel::OnLateUpdate() {
    if (_wasTouched && !_justShown) Hide();
    _wasTouched = _justShown = false;
}

}  // namespace Zelk
