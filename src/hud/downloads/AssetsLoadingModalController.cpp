/*
 * Connects the loading window to a source of progress and calls back after it closes on a complete
 * download.
 */
#include "hud/downloads/AssetsLoadingModalController.h"

namespace Zelk {

MODAL(AssetsLoadingModal, AssetsLoadingModalController);

void AssetsLoadingModalController::Setup(std::function<float()> progress,
                                         std::function<void()> closeInFinishedStateCallback) {
    _progress = std::move(progress);
    _closeInFinishedStateCallback = std::move(closeInFinishedStateCallback);
}

void AssetsLoadingModalController::OnShow() {
    ModalsController::OnShow();
    // The view gets a copy, as OnPostHide still asks for the progress.
    View().Setup(_progress);
    View().GoButtonClicked.Add(this, &AssetsLoadingModalController::OnGoButtonClicked);
}

void AssetsLoadingModalController::OnPostHide() {
    // Taken out first, so that the callback runs at most once.
    const auto finish = std::exchange(_closeInFinishedStateCallback, nullptr);
    if (finish && !ClosedIntentionally() && _progress() >= 1) finish();
}

}  // namespace Zelk
