#pragma once

#include "core/context/RigwellContext.h"
#include "ui/views/ViewPresenter.h"

namespace Zelk {

// The view of a full screen, with services of its own in front of those of its controller.
class ScreensViewPresenter : public ViewPresenter {
public:
    DESCRIBED;

    void Init(IContext& context) override;
    void DisposeContext() override;

    // The curtain closes to leave this screen; or has opened to show it.
    virtual void OnTransitionStarted() {}
    virtual void OnTransitionCompleted() {}

protected:
    virtual void OnContextInitialization(RigwellContext&) {}  // the place for AddServiceToRegister
    virtual void OnDisposingContext() {}
    void OnDestroy() override;

    std::unique_ptr<RigwellContext> Context;
};

}  // namespace Zelk
