#include "hud/device/TrackPermissionModalController.h"

#include "engine/ui/Button.h"

namespace Zelk {

DESCRIBE(TrackPermissionModalViewPresenter, BASE(ModalsViewPresenter));
MODAL(TrackPermissionModal, TrackPermissionModalController);

// Its one button is the close button, which hides it.
void TrackPermissionModalController::OnShow() {
    ModalsController::OnShow();
    View().CloseButton->Clicked.Add(this, &TrackPermissionModalController::OnButtonClicked);
}

}  // namespace Zelk
