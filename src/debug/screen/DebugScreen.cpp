#include "core/device/GameFacts.h"
#include "debug/screen/DebugScreenController.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/ScreensController.h"

namespace Zelk {

// The close button and the back key first walk back through the panels.
class DebugViewPresenter : public ScreensViewPresenter {
public:
    DESCRIBED;
    base::Event<> Left;

protected:
    void OnShow() override {
        GetComponent<DebugScreenController>()->Init(*Context, [this] { Left(); });
    }
    void OnCloseButtonClick() override { GetComponent<DebugScreenController>()->OnBackClicked(); }
};
DESCRIBE(DebugViewPresenter, BASE(ScreensViewPresenter));

class DebugScreenControllerWrapper : public BaseScreensController<DebugViewPresenter> {
public:
    // Its panels change all that the player has, so no slip elsewhere may bring it before one.
    void Init(IContext& context) override {
        if (!context.Resolve<GameFacts>()->flags.ZelkDebug) throw base::BadCall("this build has no debug screen");
        ScreensController::Init(context);
    }

protected:
    void OnShow() override {
        ScreensController::OnShow();
        View().Left.Add(this, &DebugScreenControllerWrapper::Leave);
    }

private:
    void Leave() { ScreensBuilder->ShowPreviousScreen(); }
};
SCREEN(DebugScreen, DebugScreenControllerWrapper);

}  // namespace Zelk
