/*
 * Runs the leaderboard window from opening to closing. ShowRows is its main path: it presents the
 * rows that are known, asks the server if there are none, then follows the rivals until the event
 * stops running, and goes round again if the final standings have not been seen. Submitting a
 * score is a second path, which returns to ShowRows when the event has ended or the score did not
 * get through. Since the window, the visit and the event may all be gone after a wait, the
 * coroutines test them again whenever they resume.
 */
#include "events/competition/leaderboard/EventLeaderboardModalController.h"

#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "events/competition/CompetitionGameEventFlow.h"
#include "events/competition/modals/CompetitionModals.h"
#include "events/core/family/TimedEventManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/audio/AudioProxy.h"
#include "ui/connection/AskServer.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/popups/InteractableDialog.h"

namespace Zelk {

MODAL(EventLeaderboard, EventLeaderboardModalController);

void EventLeaderboardModalController::Setup(std::shared_ptr<EventLeaderboardVisit> visit) {
    _visit = std::move(visit);
    SetEventUid(_visit->eventUid);
}

void EventLeaderboardModalController::PlayOpeningSound() { AudioProxy::PlaySound("GameEventAllJigsawsRevealed"); }

void EventLeaderboardModalController::OnShow() {
    ModalsController::OnShow();
    _services->Resolve<IPlayerManager>()->Player()->MarkAsVisited(ModalsType::EventLeaderboard);
    using Self = EventLeaderboardModalController;
    View().OnOkayButton.Add(this, &Self::OnOkayButtonPressed);
    View().OnSubmitButton.Add(this, &Self::OnSubmitButton);
    View().OnRewardsButton.Add(this, &Self::OnRewardsButton);
    View().HeaderButtonClicked.Add(this, &Self::OnHeaderButton);
    View().RulesButtonClicked.Add(this, &Self::OnRulesButton);
    View().OnInfoButton.Add(this, &Self::OnInfoButton);
    // Kept in a member so that hiding the window, or coming back from an invitation, can stop it.
    _fetchWait = ShowRows();
}

void EventLeaderboardModalController::OnHide() {
    _fetchWait.Stop();
    _submitting.Stop();
    // The window can be hidden without a visit, and then there is no event to look up.
    if (CompetitionGameEvent* event = _visit ? Event() : nullptr; event && event->IsLaunched()) {
        if (IsReady()) View().SetShownValues(*event);
        event->MarkClean();
    }
    // Dropped last, because the lines above still need it. Coroutines that resume later find it
    // empty and stop.
    _visit.reset();
}

// False if there are no rows yet.
bool EventLeaderboardModalController::Present() {
    const CompetitionGameEvent* event = Event();
    if (!event || !event->IsLaunched() || !IsReady()) return false;
    const auto viewModel = EventLeaderboardViewModel::CreateViewModel(*_services, *event);
    View().Refresh(viewModel);
    // An ended event without rows does not count as shown, so HasEndedUnseen still holds for it.
    _visit->hasShownFinalStandings = viewModel.IsEnded && viewModel.Items;
    return viewModel.Items.has_value();
}

base::Async<> EventLeaderboardModalController::ShowRows() {
    // The error is only logged. Without an event Present fails, FetchRows has nothing to wait for,
    // Present fails again and GiveUp closes the window.
    if (!_visit || !Event()) BDebug::LogError(LogCat::Events, "Attempt to setup leaderboard with null event!");
    do {
        if (!_visit || !Present()) {
            const auto asking = AskServer(*this, _services, [this] { return FetchRows(); });
            const bool isAnswered = co_await asking;
            if (!IsReady()) co_return;  // the game is restarting
            // An answer alone is not enough: the rows must also be presentable now, or the window
            // closes.
            if (!isAnswered || !_visit || !Present()) co_return GiveUp();
        }

        Event()->TriggerLiveOpsEvent("snapshot");
        // Returns when the event is no longer active. If it ended without its final rows being
        // shown, the loop runs once more to present them.
        const auto following = FollowRivals();
        co_await following;
    } while (HasEndedUnseen());
}

// False if the server has told of none.
base::Async<bool> EventLeaderboardModalController::FetchRows() {
    // Offline no request is made, and the result rests on the opponents already cached.
    if (Event() && Connectivity::Reachable) Event()->TryFetchDataSilently(true);
    co_await base::NextFrame();
    while (Event() && Event()->IsUpdatingDataNow()) co_await base::NextFrame();
    const bool isWanted = IsVisible() && Event() && Event()->IsLaunched();
    // When the window is hidden or the event is not launched, nobody needs the rows. That counts
    // as answered, and Present decides what follows.
    co_return !isWanted || Event()->CachedOpponents();
}

void EventLeaderboardModalController::OnInvitationBack() {
    // The old run is stopped first, or two loops would follow the rivals side by side.
    _fetchWait.Stop();
    _fetchWait = ShowRows();
}

void EventLeaderboardModalController::GiveUp() {
    _fetchWait = {};
    Hide();
}

// The event has ended while the window was open, so the prize is still to be shown.
bool EventLeaderboardModalController::HasEndedUnseen() {
    return IsReady() && _visit && !_visit->hasShownFinalStandings && Event() && Event()->IsEnded();
}

// The rows that are known are shown at once. What the others have done since comes right behind, and every minute.
base::Async<> EventLeaderboardModalController::FollowRivals() {
    constexpr float untilRowsMayStand = 0.25f;
    const auto isRunning = [this] { return IsReady() && Event() && Event()->IsActive(); };
    while (isRunning()) {
        Event()->TryFetchDataSilently(true);
        while (Event() && Event()->IsUpdatingDataNow()) co_await base::NextFrame();
        // RenewRows may refuse, and then it is tried again after a quarter of a second. The view
        // model is built anew for each try, so the rows are not stale when they are finally taken.
        while (isRunning() && !View().RenewRows(EventLeaderboardViewModel::CreateViewModel(*_services, *Event())))
            co_await base::Seconds(untilRowsMayStand);
        // In steps: the end may also come while the game lies in the background.
        for (double wait = TimedEventManager::SilentFetchInterval; wait > 0 && isRunning(); wait--) {
            // Read before the wait. If the period is over but the event still counts as active,
            // the loop leaves after one second instead of the full interval, and the server is
            // asked again at once.
            const bool isOver = Event()->IsOver();
            co_await base::Seconds(1);
            if (isOver) break;
        }
    }
}

void EventLeaderboardModalController::OnOkayButtonPressed() {
    if (!_visit) return;
    // Okay on the final standings is not recorded as pressed; only one given before them is.
    _visit->isOkayPressed = !_visit->hasShownFinalStandings;
    Hide();
}

// --- Submitting ---

base::Async<bool> EventLeaderboardModalController::ConfirmSubmit(const CompetitionGameEvent& event) {
    const auto texts = _services->Resolve<ILocalizationManager>();
    const int score = event.CurrentScore();
    // The question depends on whether the current score would reach a winning place.
    const bool reachesPrize = event.EventLeaderboard().CanGetToWinningPlace(score);
    const char* question = reachesPrize ? "SUBMIT_WARNING_DIALOG_TITLE_LOC" : "SUBMIT_DIALOG_TITLE_LOC";
    const InteractableDialog dialog{.text = texts->getLocalizedTextWithArgs(question, {int64_t(score), int64_t(0)}),
                                    .acceptTitle = texts->getLocalizedText("YES_LOC"),
                                    .declineTitle = texts->getLocalizedText("NO_LOC"),
                                    .header = "SUBMIT_DIALOG_HEADER_LOC",
                                    .areTextsReady = true};
    // Held until the coroutine ends, so it covers the whole wait for the answer.
    const base::Hold asking = event.EventLeaderboard().AskToSubmit();
    const auto answer = StepAsideFor(AskPlayer(*_services, dialog));
    co_return co_await answer == DialogAnswer::Accepted;
}

base::Async<> EventLeaderboardModalController::Submit() {
    if (!Event()) co_return;
    // After the end there is nothing to confirm, so the question is skipped and the check below
    // leads to the rows.
    if (Event()->IsActive()) {
        const auto confirmed = ConfirmSubmit(*Event());
        if (!co_await confirmed || !IsReady()) co_return;
    }
    // The period may have ended while the window was open.
    if (!Event() || !Event()->IsActive()) {
        _fetchWait = ShowRows();
        co_return;
    }

    View().HandleContentChangeStarted();
    const auto submission = Event()->EventLeaderboard().SubmitCurrentScore();
    // Stays false if the submission is cancelled, which then takes the same way as a failed one.
    bool isSafe = false;
    try {
        isSafe = co_await submission;
    } catch (const base::Cancelled&) {  // the player has been replaced
    }
    if (!IsReady()) co_return;
    // A score can be safe although the event ended during the wait. Then the rows are shown again,
    // without the message about the connection.
    if (isSafe && Event() && Event()->IsActive()) {
        AudioProxy::PlaySound("AllGoalsDone");
        Event()->SetLastScoreShownInCurrentLeague(-1);
        View().HandleSubmitEnded(EventLeaderboardViewModel::CreateViewModel(*_services, *Event()));
        co_return;
    }
    _fetchWait = ShowRows();
    if (!isSafe) _services->Resolve<GenericModalFactory>()->ShowNoConnectionModal();
}

// --- The windows beside it ---

void EventLeaderboardModalController::OnRewardsButton() { StepAsideFor(ShowLeagueRewards(*_services, EventUid())); }

void EventLeaderboardModalController::OnRulesButton() { StepAsideFor(ShowCompetitionRules(*_services, EventUid())); }

void EventLeaderboardModalController::OnInfoButton() { StepAsideFor(ShowCompetitionInfo(*_services, EventUid())); }

base::Async<> EventLeaderboardModalController::ShowInformation() {
    auto* flow = CompetitionGameEventFlow::Of(*_services, EventUid());
    if (!flow) co_return;
    // The copy tells whether this is still the same visit after the wait. It also keeps the old
    // one alive, so a new visit cannot get the same address and pass for it.
    const auto visit = _visit;
    const auto window = StepAsideFor(flow->ShowInformationModal(EventUid()));
    if (co_await window && visit == _visit) Hide();
}

}  // namespace Zelk
