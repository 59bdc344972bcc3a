#pragma once

#include "events/competition/CompetitionArt.h"
#include "events/competition/CompetitionGameEvent.h"
#include "player/IPlayerManager.h"
#include "ui/modals/EventBaseModalsController.h"

namespace Zelk {

// What the windows of a competition share: they keep its uid, and give way to each other.
template <class TViewPresenter>
class CompetitionModalController : public EventBaseModalsController<TViewPresenter> {
public:
    using EventBaseModalsController<TViewPresenter>::SetEventUid;

protected:
    bool IsInvitationOpen() const override { return Event() && Event()->TakesScore(); }
    void OnPostHide() override {
        _closings++;
        EventBaseModalsController<TViewPresenter>::OnPostHide();
        this->_services->template Resolve<IPlayerManager>()->Save();  // what the player has read
    }
    CompetitionGameEvent* Event() const {
        return this->_services ? FindCompetition(*this->_services, this->EventUid()) : nullptr;
    }
    CompetitionArt Art() const { return {*this->_services, this->EventUid()}; }

    // The view is away until that window has closed, and stays away if this one has been closed meanwhile.
    template <class Result>
    base::Async<Result> StepAsideFor(base::Async<Result> window) {
        const int closings = _closings;
        this->View().SetGoActive(false);
        const Result result = co_await window;
        if (closings == _closings && this->IsReady()) {
            this->View().Show();
            OnViewReturned();
        }
        co_return result;
    }
    virtual void OnViewReturned() {}
    // For a window that finds its event gone while it opens.
    void HideSoon() {
        base::Post([self = base::Ref(this), closings = _closings] {
            if (self && closings == self->_closings) self->Hide();
        });
    }

private:
    int _closings = 0;
};

}  // namespace Zelk
