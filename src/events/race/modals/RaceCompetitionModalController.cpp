/*
 * Runs the window with the standings of a race, from the first look to what follows when it
 * closes. OnShow subscribes to the view and to race updates and starts ShowStandings, which shows
 * what is cached, waits for the server and then starts the transition to the present scores. A
 * race update or the end of the clock starts it again, but not while _showing still runs. _shown
 * holds the standings last sent into a transition, so that the next one goes on from there.
 * OnPostHide reads the flags gathered on the way and claims, leaves or goes on to a level.
 */
#include "core/messages/MessageDispatcher.h"
#include "events/race/modals/RaceCompetitionModalViewPresenter.h"
#include "events/race/modals/RaceModalController.h"
#include "events/race/modals/RaceModals.h"
#include "player/IAccountManager.h"
#include "ui/connection/AskServer.h"
#include "ui/modals/ModalSequences.h"

namespace Zelk {

// Lets everybody run from the score seen last to the present one. A finished race is settled when this closes, by
// whichever button, provided that it has shown the final standings.
class RaceCompetitionModalController : public RaceModalController<RaceCompetitionModalViewPresenter> {
protected:
    void OnShow() override;
    void OnHide() override;
    void OnPostHide() override;

private:
    base::Async<> ShowStandings();
    base::Async<bool> HasStandings();
    void OnRaceUpdated(const RaceEventUpdateRequest& request);
    void OnTimerExpired();
    void OnContinue();
    void OnInfo();
    // StartAgain returns a task, so the button event is given this plain method instead.
    void OnStartAgain() { StartAgain(); }
    base::Async<> StartAgain();

    base::Async<> _showing;
    std::optional<RaceCompetitionViewModel> _shown;
    bool _hasShownEnd = false, _hasTimerExpired = false;
    bool _continueButtonClicked = false, _startAgainButtonClicked = false;
};
// Three names lead to one controller; what differs between the kinds of race lies in their views.
MODAL(RaceEventCompetition, RaceCompetitionModalController);
MODAL(FoodEventCompetition, RaceCompetitionModalController);
MODAL(DiscoEventCompetition, RaceCompetitionModalController);

void OpenRaceStandings(IContext& context, const std::string& raceUid, ModalOptions options) {
    options.params = About(raceUid);
    context.Resolve<IModalsBuilder>()->Open<RaceCompetitionModalController>(
        [raceUid](auto& modal) { modal.SetEventUid(raceUid); }, std::move(options));
}

void RaceCompetitionModalController::OnShow() {
    using Self = RaceCompetitionModalController;
    RaceModalController::OnShow();
    // Clears what an earlier showing may have left, since OnPostHide decides by these flags and
    // ShowStandings by _shown.
    _shown.reset();
    _hasShownEnd = _hasTimerExpired = _continueButtonClicked = _startAgainButtonClicked = false;
    View().ClaimButtonEvent.Add(this, &Self::Hide);
    View().ContinueButtonEvent.Add(this, &Self::OnContinue);
    View().InfoButtonEvent.Add(this, &Self::OnInfo);
    View().StartAgainButtonEvent.Add(this, &Self::OnStartAgain);
    View().TimerExpired.Add(this, &Self::OnTimerExpired);
    _services->Resolve<MessageDispatcher>()->AddListener(this, &Self::OnRaceUpdated);
    if (Race()) Race()->TriggerLiveOpsEvent("snapshot");
    _showing = ShowStandings();
}

// A result is not shown before the server has confirmed it.
static bool CanShowStandingsOf(const RaceEvent& race) {
    return race.IsFinished() ? race.HasFinalStandings() : race.RemoteDataLoaded();
}

// The first pass differs from later ones: only while _shown is empty does it show the loading
// state, fill in the cached data and wait 0.4 seconds. Later passes leave the present standings up
// until new ones are there.
base::Async<> RaceCompetitionModalController::ShowStandings() {
    constexpr float timeToOpen = 0.4f;
    View().SetLoadingStateActive(!_shown);
    if (const RaceEvent* race = Race(); race && !_shown) {
        View().RefreshRemoteDataIndependent(*race);
        if (CanShowStandingsOf(*race)) {
            _hasShownEnd = race->IsOver();
            View().RefreshRemoteDataDependent(*race, RaceCompetitionViewModel::Create(*_services, *race));
        }
    }
    co_await base::RealSeconds(_shown ? 0 : timeToOpen);
    const auto asking = AskServer(*this, _services, [this] { return HasStandings(); });
    const bool isAnswered = co_await asking;
    // Looked up again, since the race may have gone or been left during the wait.
    const RaceEvent* race = Race();
    if (!isAnswered || !race || !race->Joined()) co_return Hide();
    auto standings = RaceCompetitionViewModel::Create(*_services, *race);
    _hasShownEnd = race->IsOver();
    // ContinueFrom also sets the starting scores in standings, so it has to run before the refresh
    // below. If nobody has moved, only the text, banner and buttons are renewed, for the race may
    // have ended all the same.
    if (_shown && !standings.ContinueFrom(*_shown)) co_return View().ShowResult(*race);
    View().RefreshRemoteDataDependent(*race, standings);
    View().StartTransitionToActualState(standings);
    _shown = std::move(standings);
}

// False if the server has told of none. What is on its way is not asked for twice.
base::Async<bool> RaceCompetitionModalController::HasStandings() {
    // A closed window and a race that is gone or not joined do not count as unknown. The answer is
    // then true, and ShowStandings closes the window where the race is missing or not joined.
    const auto isUnknown = [this] { return IsVisible() && Race() && Race()->Joined() && !CanShowStandingsOf(*Race()); };
    if (isUnknown()) Race()->TryFetchDataSilently();
    while (Race() && Race()->FetchingDataNow()) co_await base::NextFrame();
    co_return !isUnknown();
}

void RaceCompetitionModalController::OnRaceUpdated(const RaceEventUpdateRequest& request) {
    // A pass that still runs is left alone, as it reads the race afresh after its wait.
    if (request.EventUid == EventUid() && _showing.IsDone() && !_startAgainButtonClicked) _showing = ShowStandings();
}

void RaceCompetitionModalController::OnTimerExpired() {
    // The exchange stands last, so an expiry turned away by the earlier tests does not use up the
    // one that counts. After that one, further expiries are ignored until the next OnShow.
    if (!Race() || !_showing.IsDone() || _startAgainButtonClicked || std::exchange(_hasTimerExpired, true)) return;
    Race()->TryFetchDataSilently();
    _showing = ShowStandings();
}

void RaceCompetitionModalController::OnContinue() {
    // Only noted here; OnPostHide enters the level flow once the window is gone.
    _continueButtonClicked = true;
    Hide();
}

void RaceCompetitionModalController::OnInfo() {
    if (!Race() || !Race()->ActiveTimeNow()) return;
    LeadOn(Flows().ExplainRace(EventUid()));
    Hide();
}

base::Async<> RaceCompetitionModalController::StartAgain() {
    // The exchange lets only the first click through, and the flag later keeps OnPostHide from
    // leaving the race a second time.
    if (!Race() || std::exchange(_startAgainButtonClicked, true)) co_return;
    // Taken before the race is left, for the invitation that follows.
    const int rank = Race()->GetOwnPlace();
    // A pass still running would find the race no longer joined and close the window in the middle
    // of this.
    _showing.Stop();
    View().SetLoadingStateActive(true);
    View().SetReacting(false);
    auto leaving = Flows().LeaveToStartAgain(EventUid());
    const bool hasLeft = co_await leaving;
    if (!IsVisible()) co_return;
    if (hasLeft) Flows().TryToShowRace(EventUid(), {.mode = ShowMode::Immediate, .ownPreviousRaceRank = rank});
    Hide();
}

void RaceCompetitionModalController::OnHide() {
    _showing.Stop();
    _services->Resolve<MessageDispatcher>()->RemoveListener(this, &RaceCompetitionModalController::OnRaceUpdated);
    if (IsReady()) View().TimerExpired.RemoveAll(this);
}

// Settles by what the player has seen, not by the button: if the end was shown, a won race is
// claimed even after Continue, and a lost one is left. Continue leads to a level only while no
// confirmed end has been shown.
void RaceCompetitionModalController::OnPostHide() {
    RaceModalController::OnPostHide();
    const bool goesOn = std::exchange(_continueButtonClicked, false), hasShownEnd = std::exchange(_hasShownEnd, false);
    RaceEvent* race = Race();
    if (!race) return;
    // Filled only if a transition was started, so scores count as seen only then.
    if (std::exchange(_shown, std::nullopt))
        race->HandleAfterSeen(_services->Resolve<IAccountManager>()->Profile().Uid());

    if (!hasShownEnd || !CanShowStandingsOf(*race)) {
        if (goesOn) Flows().EnterLevelFlow();
    } else if (race->IsWon()) {
        Flows().ClaimRewardFor(EventUid());
    } else if (!_startAgainButtonClicked) {
        Flows().Leave(EventUid());
    }
}

}  // namespace Zelk
