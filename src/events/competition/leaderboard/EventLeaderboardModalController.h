#pragma once

#include "events/competition/leaderboard/EventLeaderboardViewPresenter.h"
#include "events/competition/modals/CompetitionModalController.h"

namespace Zelk {

// One showing of a leaderboard, and what came of it.
struct EventLeaderboardVisit {
    std::string eventUid;
    bool isOkayPressed = false;
    bool hasShownFinalStandings = false;  // only then is there a prize to claim
};

// Shows a competition's group, takes the player's run to the server, and leads to the windows that explain the event.
// Open it through CompetitionGameEventFlow::ShowLeaderboardModal, which also claims.
class EventLeaderboardModalController : public CompetitionModalController<EventLeaderboardViewPresenter> {
public:
    void Setup(std::shared_ptr<EventLeaderboardVisit> visit);
    int DisplayPriority() const override { return -100; }

protected:
    virtual void OnOkayButtonPressed();
    void OnShow() override;
    void OnHide() override;
    void OnInvitationOver() override {}  // it goes on with the final standings
    void OnInvitationBack() override;
    void OnViewReturned() override { View().RefreshContentOnEnabling(); }
    void PlayOpeningSound() override;

private:
    base::Async<> ShowRows();
    base::Async<> FollowRivals();
    bool Present();
    bool HasEndedUnseen();
    base::Async<bool> FetchRows();
    void GiveUp();
    base::Async<> Submit();
    base::Async<bool> ConfirmSubmit(const CompetitionGameEvent& event);
    base::Async<> ShowInformation();
    void OnSubmitButton() {
        if (_submitting.IsDone()) _submitting = Submit();
    }
    void OnHeaderButton() { ShowInformation(); }
    void OnRewardsButton();
    void OnRulesButton();
    void OnInfoButton();

    std::shared_ptr<EventLeaderboardVisit> _visit;
    base::Async<> _fetchWait, _submitting;
};

}  // namespace Zelk
