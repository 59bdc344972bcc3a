#pragma once

#include "core/analytics/events/InteractionEvents.h"
#include "ui/modals/InvitingModalsController.h"

namespace Zelk {

// The base of the modals that belong to a timed event. One that came up unasked reports how it was left.
template <class TViewPresenter = ModalsViewPresenter>
class EventBaseModalsController : public InvitingModalsController<TViewPresenter> {
protected:
    virtual std::string EventUid() const { return _eventUid; }
    void SetEventUid(std::string uid) { _eventUid = std::move(uid); }

    void OnPostHide() override {
        InvitingModalsController<TViewPresenter>::OnPostHide();
        constexpr const char *closed = "game_event_close", *used = "game_event_clicks";
        TapOnAutoPopups::LogIfExpected(this->ClosedIntentionally() ? closed : used, EventUid());
        TapOnAutoPopups::ClearAwaitLogs({closed, used});
    }

private:
    std::string _eventUid;
};

}  // namespace Zelk
