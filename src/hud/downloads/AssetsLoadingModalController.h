#pragma once

#include "hud/downloads/AssetsLoadingModalViewPresenter.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

// Shows how far a download has come, and lets the player go on to what he wanted once it is complete.
class AssetsLoadingModalController : public BaseModalsController<AssetsLoadingModalViewPresenter> {
public:
    using ModalsController::Setup;
    // The second runs after the window has gone, if the download was complete and he did not use the close button.
    void Setup(std::function<float()> progress, std::function<void()> closeInFinishedStateCallback);

protected:
    void OnShow() override;
    void OnPostHide() override;

private:
    void OnGoButtonClicked() { Hide(); }

    std::function<float()> _progress;
    std::function<void()> _closeInFinishedStateCallback;
};

}  // namespace Zelk
