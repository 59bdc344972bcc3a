#pragma once

#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/ScreensViewPresenter.h"

namespace Zelk {

// Stands in for a screen that is still to be made. Its button leads back to where one came from.
class PlaceholderScreenViewPresenter : public ScreensViewPresenter {
public:
    DESCRIBED;

protected:
    void OnContextInitialized(IContext& context) override { _screens = context.Resolve<IScreensBuilder>(); }
    void OnCloseButton() override { _screens->ShowPreviousScreen(); }

private:
    base::Ref<IScreensBuilder> _screens;
};

}  // namespace Zelk
