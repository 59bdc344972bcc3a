#pragma once

#include "base/Async.h"
#include "core/analytics/events/InteractionEvents.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

// The base of the modals that belong to a timed event. One that came up unasked reports how it was left. One that
// invites to something does not outlast it.
template <class TViewPresenter = ModalsViewPresenter>
class EventBaseModalsController : public BaseModalsController<TViewPresenter> {
protected:
    virtual std::string EventUid() const { return _eventUid; }
    void SetEventUid(std::string uid) { _eventUid = std::move(uid); }

    // What it invites to can be had now. That is asked every second, and one of the other two follows each change.
    virtual bool IsInvitationOpen() const { return false; }
    virtual void OnInvitationOver() { this->Hide(); }
    virtual void OnInvitationBack() {}  // a clock that was wrong has been set right

    void OnPostShow() override {
        ModalsController::OnPostShow();
        _invitation = WatchInvitation();
    }
    void OnPostHide() override {
        _invitation.Stop();
        ModalsController::OnPostHide();
        constexpr const char *closed = "game_event_close", *used = "game_event_clicks";
        TapOnAutoPopups::LogIfExpected(this->ClosedIntentionally() ? closed : used, EventUid());
        TapOnAutoPopups::ClearAwaitLogs({closed, used});
    }

private:
    base::Async<> WatchInvitation() {
        const bool wasOpen = IsInvitationOpen();
        while (IsInvitationOpen() == wasOpen) co_await base::RealSeconds(1);
        _invitation = {};
        wasOpen ? OnInvitationOver() : OnInvitationBack();
        if (this->IsVisible() && _invitation.IsDone()) _invitation = WatchInvitation();
    }

    std::string _eventUid;
    base::Async<> _invitation;
};

}  // namespace Zelk
