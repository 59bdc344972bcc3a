/*
 * Finds the screen on display that runs flows, if there is one, and hands actions to it.
 */
#include "hud/flow/FlowController.h"

#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "logic/bindings/BoundMember.h"
#include "ui/screens/IScreensManager.h"
#include "ui/screens/ScreensController.h"

namespace Zelk {

SERVICE(FlowController);
BOUND_MEMBER("popups.InARow", [](FlowController& flow) { return flow.WindowsInARow; });
BOUND_MEMBER("popups.AreOnline", [](FlowController&) { return Connectivity::Reachable; });

IFlowActionsScreenController* IFlowActionsScreenController::Current(const IContext& context) {
    // The cast gives null for another kind of screen, and for no screen at all.
    return dynamic_cast<IFlowActionsScreenController*>(context.Resolve<IScreensManager>()->ShownController());
}

void ThroughTheFlow(const IContext& context, std::function<void()> action) {
    // Such a screen gets even an empty action, since the call also cuts its reward show short.
    // Elsewhere an empty one is skipped, as calling an empty std::function throws.
    if (auto* screen = IFlowActionsScreenController::Current(context)) {
        screen->InterruptLevelRewarding(std::move(action));
    } else if (action) {
        action();
    }
}

}  // namespace Zelk
