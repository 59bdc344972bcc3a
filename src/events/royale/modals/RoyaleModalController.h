#pragma once

#include "events/royale/RoyaleFlows.h"
#include "ui/modals/EventBaseModalsController.h"

namespace Zelk {

class RoyaleModalPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    engine::Button& MainButton() const { return *_mainButton; }
    virtual void Refresh(IContext& /*context*/, const RoyaleEvent& /*royale*/) {}

protected:
    std::string TextOf(const std::string& textId, const std::vector<base::FormatArgument>& arguments = {}) const;

private:
    base::Ref<engine::Button> _mainButton;
};

// What the windows of a royale share: they keep its uid, have one main button, and come before others that wait.
class RoyaleModalController : public EventBaseModalsController<RoyaleModalPresenter> {
public:
    using EventBaseModalsController::SetEventUid;
    int DisplayPriority() const override { return -100; }

protected:
    void OnShow() override;
    virtual void OnMainButton() { Hide(); }
    // Without that the window closes again.
    virtual bool HasSomethingToShow() const { return Royale() != nullptr; }

    RoyaleFlows& Flows() const { return *_services->Resolve<RoyaleFlows>(); }
    RoyaleEvent* Royale() const { return _services ? FindRoyale(*_services, EventUid()) : nullptr; }
};

}  // namespace Zelk
