#include "ui/screens/ScreensViewPresenter.h"

namespace Zelk {

DESCRIBE(ScreensViewPresenter, BASE(ViewPresenter));

void ScreensViewPresenter::Init(IContext& context) {
    // Screens that share this view take turns: the former one's services are of no use to the next.
    if (Context) DisposeContext();
    Context = std::make_unique<RigwellContext>();
    OnContextInitialization(*Context);
    Context->RegisterContext(&context);
    ViewPresenter::Init(*Context);
}

void ScreensViewPresenter::DisposeContext() {
    if (!Context) return;
    OnDisposingContext();
    Context->ReleaseContext();
    Context.reset();
}

void ScreensViewPresenter::OnDestroy() {
    DisposeContext();
    ViewPresenter::OnDestroy();
}

}  // namespace Zelk
