#pragma once

#include "ui/modals/ModalsController.h"

namespace Zelk {

class TrackPermissionModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    using ModalsViewPresenter::CloseButton;
};

// Tells what the system's question about tracking is for. No platform of ours asks it, so nothing opens this yet.
class TrackPermissionModalController : public BaseModalsController<TrackPermissionModalViewPresenter> {
public:
    // Runs once, when the player dismisses the notice.
    void Setup(base::Delegate<> callback) { _callback = std::move(callback); }

protected:
    void OnShow() override;

private:
    void OnButtonClicked() { std::exchange(_callback, nullptr)(); }

    base::Delegate<> _callback;
};

}  // namespace Zelk
