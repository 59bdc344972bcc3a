#include "core/device/GameFacts.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/ScreensController.h"

namespace Zelk {

// The frame of the developers' screen. Their panels go into "Safe/Panels".
class DebugViewPresenter : public ScreensViewPresenter {
public:
    DESCRIBED;

protected:
    void OnCloseButtonClick() override { TriggerOnCloseClicked(); }  // it stays until the curtain has closed
};
DESCRIBE(DebugViewPresenter, BASE(ScreensViewPresenter));

class DebugScreenControllerWrapper : public BaseScreensController<DebugViewPresenter> {
public:
    // It shows the whole user id, so no slip elsewhere may bring it before a player.
    void Init(IContext& context) override {
        if (!context.Resolve<GameFacts>()->flags.ZelkDebug) throw base::BadCall("this build has no debug screen");
        ScreensController::Init(context);
    }

protected:
    void OnShow() override {
        ScreensController::OnShow();
        View().OnCloseClicked.Add(this, &DebugScreenControllerWrapper::Leave);
    }

private:
    void Leave() { ScreensBuilder->ShowPreviousScreen(); }
};
SCREEN(DebugScreen, DebugScreenControllerWrapper);

}  // namespace Zelk
