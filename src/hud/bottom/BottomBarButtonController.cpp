/*
 * Draws the states of one button in the bottom bar and passes on its taps. The bar calls Init once
 * to connect the tap, then Unlock and Highlight as locks and selection change; the lock state set
 * by Unlock is what the tap reports.
 */
#include "hud/bottom/BottomBarButtonController.h"

#include "hud/badges/NotifierWidget.h"

namespace Zelk {

DESCRIBE(BottomBarButtonController, BASE(engine::Component), FIELD(Type), FIELD(_button), FIELD(_icon), FIELD(_holder),
         FIELD(_selectedPlate), FIELD(_lock), FIELD(_badge));

void BottomBarButtonController::Init(base::Delegate<bool> buttonAction) {
    // Calling Init again replaces the former action instead of adding a second one.
    _button->Clicked.Clear();
    _button->Clicked.Add(this, [this, buttonAction] { buttonAction(_locked); });
}

void BottomBarButtonController::Highlight(bool highlighted) {
    // Repeated calls with the same state leave a running animation alone.
    if (std::exchange(_selected, highlighted) == highlighted) return;
    _selectedPlate->SetActive(highlighted);
    engine::Tween::KillAll(*_holder);
    engine::Tween::MoveAnchored(*_holder, {0, highlighted ? 44.0f : 0}, 0.25f).SetEase(engine::Ease::OutBack);
    engine::Tween::Scale(*_holder, highlighted ? 1.2f : 1, 0.25f).SetEase(engine::Ease::OutBack);
}

void BottomBarButtonController::Unlock(bool unlocked) {
    _locked = !unlocked;
    _icon->grey = _locked ? 0.75f : 0;
    _icon->color.a = _locked ? 0.8f : 1;
    _lock->SetActive(_locked);
    // A locked button shows no badge, though its node keeps counting.
    _badge->SetEnabledChangeToActiveStatus(unlocked);
}

void BottomBarButtonController::PlayImpactAnimation() {
    engine::Tween::KillAll(Icon());
    engine::Tween::PunchScale(Icon(), {0.3f, 0.3f, 0}, 0.35f, 4, 0.5f);
}

}  // namespace Zelk
