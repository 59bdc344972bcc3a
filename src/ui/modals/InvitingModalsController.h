#pragma once

#include "base/Async.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

// The base of the modals that invite to something, such as a timed event or a level of its map. None outlasts that.
template <class TViewPresenter = ModalsViewPresenter>
class InvitingModalsController : public BaseModalsController<TViewPresenter> {
protected:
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
    }

private:
    base::Async<> WatchInvitation() {
        const bool wasOpen = IsInvitationOpen();
        while (IsInvitationOpen() == wasOpen) co_await base::RealSeconds(1);
        _invitation = {};
        wasOpen ? OnInvitationOver() : OnInvitationBack();
        if (this->IsVisible() && _invitation.IsDone()) _invitation = WatchInvitation();
    }

    base::Async<> _invitation;
};

}  // namespace Zelk
