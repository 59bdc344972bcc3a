#include "app/ProgressCommandsManager.h"
#include "app/loading/LoadingViewPresenter.h"
#include "config/IConfig.h"
#include "config/tables/System.h"
#include "core/analytics/events/VantorFunnelEvent.h"
#include "core/collections/ListExtensions.h"
#include "core/text/ILocalizationManager.h"
#include "ui/screens/ScreensController.h"

namespace Zelk {

// Tells how far the start is, with a tip.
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
        auto tips = Context->Resolve<IConfig>()->Get<TransitionTipsConfig>();
        auto texts = Context->Resolve<ILocalizationManager>();
        View().ShowTip(tips.empty() ? "" : texts->getLocalizedText(GetRandomItem(tips)->second->TipLocalizedTextUid));
    }
    void OnHide() override {
        ScreensController::OnHide();
        VantorFunnelEvent::ScreenAfterSplashScreen();
    }

private:
    void OnLoadingProgress(float progress) {
        if (IsReady()) View().UpdateProgress(progress);
    }
    base::Ref<ProgressCommandsManager> _progressLoader;
};
SCREEN(LoadingScreen, LoadingScreenController);

}  // namespace Zelk
