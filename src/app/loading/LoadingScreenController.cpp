/*
 * Passes the loader's progress on to the loading view and reports the showing and hiding of the
 * screen to the funnel analytics. It subscribes as soon as the context is there, and OnShow reads
 * the current progress once to make up for events that came before.
 */
#include "app/ProgressCommandsManager.h"
#include "app/loading/LoadingViewPresenter.h"
#include "core/analytics/events/VantorFunnelEvent.h"
#include "ui/screens/ScreensController.h"

namespace Zelk {

// Tells how far the start is, with changing tips.
class LoadingScreenController : public BaseScreensController<LoadingViewPresenter> {
protected:
    void OnContextInitialized() override {
        _progressLoader = Context->Resolve<ProgressCommandsManager>();
        _progressLoader->OnProgressEvent.Add(this, &LoadingScreenController::OnLoadingProgress);
    }
    void OnShow() override {
        ScreensController::OnShow();
        VantorFunnelEvent::SplashScreen();
        View().UpdateProgress(_progressLoader->GetProgress());
        View().ShowTips(*Context);
    }
    void OnHide() override {
        ScreensController::OnHide();
        VantorFunnelEvent::ScreenAfterSplashScreen();
    }

private:
    void OnLoadingProgress(float progress) {
        // An event that comes while the screen is not ready is dropped; OnShow fetches the latest
        // value anyway.
        if (IsReady()) View().UpdateProgress(progress);
    }
    base::Ref<ProgressCommandsManager> _progressLoader;
};
SCREEN(LoadingScreen, LoadingScreenController);

}  // namespace Zelk
