#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/ScreensViewPresenter.h"

namespace Zelk {

namespace {

// A screen with nothing but a way back.
class BlankScreen : public ScreensViewPresenter {
public:
    DESCRIBED;

protected:
    void OnContextInitialized(IContext& context) override { _screens = context.Resolve<IScreensBuilder>(); }
    void OnCloseButton() override { _screens->ShowPreviousScreen(); }

private:
    base::Ref<IScreensBuilder> _screens;
};

DESCRIBE(BlankScreen, BASE(ScreensViewPresenter));

}  // namespace

}  // namespace Zelk
