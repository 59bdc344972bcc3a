/*
 * Gives each screen's controller a context of its own, linked to the game's, and passes the start
 * and the end of a transition first to the controller and then to its view.
 */
#include "ui/screens/ScreensController.h"

namespace Zelk {

ScreensController::~ScreensController() = default;

void ScreensController::Init(IContext& context) {
    // A repeated Init keeps the existing context, so the screen's services are not registered
    // twice.
    if (Context) return BaseController::Init(*Context);
    Context = std::make_unique<RigwellContext>();
    OnInitializeByContext(*Context);
    // The screen's own services are in place before the game's context is joined, and both before
    // the base initialises.
    Context->RegisterContext(&context);
    BaseController::Init(*Context);
    OnContextInitialized();
}

void ScreensController::DisposeContext() {
    if (!Context) return;
    Context->ReleaseContext();
    Context.reset();
}

void ScreensController::TransitionStarted() {
    OnTransitionStarted();
    // The cast gives null for a missing view or one of another type, and the call is skipped.
    if (auto* view = dynamic_cast<ScreensViewPresenter*>(GetView())) view->OnTransitionStarted();
}

void ScreensController::TransitionCompleted() {
    OnTransitionCompleted();
    if (auto* view = dynamic_cast<ScreensViewPresenter*>(GetView())) view->OnTransitionCompleted();
}

}  // namespace Zelk
