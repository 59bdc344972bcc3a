/*
 * Opens a competition's windows one after another, each step a coroutine that waits for the
 * previous window to end. AutoShow chooses by the state of the event: an untold qualification
 * first, then the leaderboard for a qualified player, else the qualification window. A leaderboard
 * closed on final standings leads to ClaimEndReward, which notes the league change and the
 * physical prize in _aftermaths before it claims. ShowAftermath takes that note out and shows it,
 * whether it is reached from ClaimEndReward or from FinishWonClaim. Events are looked up by uid,
 * and looked up again after a wait, because the pointer may no longer hold.
 */
#include "events/competition/CompetitionGameEventFlow.h"

#include "core/log/BDebug.h"
#include "events/competition/CompetitionGameEvent.h"
#include "events/competition/leaderboard/EventLeaderboardModalController.h"
#include "events/competition/modals/CompetitionModals.h"
#include "events/competition/prizes/PhysicalRewardModal.h"
#include "events/core/flows/GameEventFlows.h"
#include "ui/modals/ModalSequences.h"
#include "ui/screens/ScreenStay.h"

namespace Zelk {

GAME_EVENT_FLOW(Competition, CompetitionGameEventFlow);

CompetitionGameEventFlow* CompetitionGameEventFlow::Of(const IContext& context, const std::string& eventUid) {
    return dynamic_cast<CompetitionGameEventFlow*>(context.Resolve<GameEventFlows>()->FlowOf(eventUid));
}

// The uid is taken by value because the coroutine can go on after the caller's string is gone.
base::Async<> CompetitionGameEventFlow::AutoShow(std::string eventUid) {
    auto* event = Find<CompetitionGameEvent>(eventUid);
    if (!event || !event->IsLaunched()) co_return;
    if (event->HasQualificationToTell()) co_return co_await Flows().ClaimRewardsFor(eventUid);
    if (event->IsQualified()) {
        // Logged only while the introduction is still unseen, so the question has to stand before
        // MarkIntroDone. The qualification path below has no such line because
        // ShowQualificationModal logs by itself.
        if (!event->IntroductionAlreadyShown()) GameEventFlows::LogAutoPopup(eventUid);
        event->MarkIntroDone();
        co_return co_await ShowLeaderboardModal(eventUid, ShowMode::Delayed);
    }
    event->MarkInfoShown();
    event->MarkIntroDone();
    co_await ShowQualificationModal(eventUid, ShowMode::Delayed);
}

// The reward for qualifying leads straight to the leaderboard.
bool CompetitionGameEventFlow::TakeOverAfterClaim(const std::string& eventUid) {
    const auto* event = Find(eventUid);
    if (!event || !event->IsActive() || IsSideMap(event->GameplayType())) return false;
    AutoShow(eventUid);
    return true;
}

base::Async<> CompetitionGameEventFlow::ShowQualificationModal(std::string eventUid, ShowMode showMode) {
    const auto* event = Find(eventUid);
    // Checked before the log entry, so a side map, which gets no window here, is not counted as a
    // popup either.
    if (!event || IsSideMap(event->GameplayType())) co_return;
    GameEventFlows::LogAutoPopup(eventUid);
    const auto window = ShowCompetitionEventGeneric(Context(), eventUid, CompetitionEventOpeningMode::Qualification,
                                                    Flows().Options(showMode, true));
    if (co_await window) Flows().GoToNextGameEventLevel();
}

base::Async<bool> CompetitionGameEventFlow::ShowInformationModal(std::string eventUid) {
    const auto window = ShowCompetitionEventGeneric(Context(), eventUid, CompetitionEventOpeningMode::Information, {});
    const bool goesOn = co_await window;
    if (goesOn) Flows().GoToNextGameEventLevel();
    co_return goesOn;
}

base::Async<> CompetitionGameEventFlow::ShowLeaderboardModal(std::string eventUid, ShowMode showMode) {
    const auto* event = Find<CompetitionGameEvent>(eventUid);
    if (!event) co_return;
    if (!event->IsReadyToQualify()) {
        co_return BDebug::LogError(LogCat::Leaderboards,
                                   "Trying to show leaderboard for game event {} but it is not ready to qualify",
                                   eventUid);
    }
    // The window gets this visit and its flags are read here after it has closed. Shared ownership
    // keeps it alive for both, whichever ends first.
    const auto visit = std::make_shared<EventLeaderboardVisit>(EventLeaderboardVisit{eventUid});
    ModalOptions options = Flows().Options(showMode, true, LeaderboardModalType());
    options.params = About(eventUid);
    const auto window =
        Modals().Open<EventLeaderboardModalController>([visit](auto& modal) { modal.Setup(visit); }, options);
    if (co_await window != ModalEnd::Closed) co_return;
    // Final standings come first: if OK was pressed on them as well, the prize is claimed and no
    // next level is opened from here.
    if (visit->hasShownFinalStandings) {
        co_await ClaimEndReward(eventUid);
    } else if (visit->isOkayPressed) {
        Flows().GoToNextGameEventLevel();
    }
}

base::Async<> CompetitionGameEventFlow::ClaimEndReward(std::string eventUid) {
    auto* event = Find<CompetitionGameEvent>(eventUid);
    // The save may have been replaced while the standings were on display.
    if (!event || !event->IsEnded() || !event->EventLeaderboard().HasFinalStandings()) co_return;
    // Assigning replaces whatever an earlier claim for the same uid has left behind.
    _aftermaths[eventUid] = {LeagueChange::Of(*event), PhysicalPrizeIn(event->EventLeaderboard().GetOwnEndReward())};
    // Made before the claim because Lasts is asked after it. If the answer is no, the note stays
    // in _aftermaths and no window opens from here.
    const ScreenStay stay(Context());
    const auto claim = Flows().ClaimRewardsFor(eventUid);
    co_await claim;
    // The claim may have released the event, so the pointer from before the wait must not be used.
    event = Find<CompetitionGameEvent>(eventUid);
    if (event) event->TryProcessState();  // a claim that had nothing to pay has not released it
    // If FinishWonClaim has already shown the aftermath during the claim, the note is gone and
    // this call returns at once.
    if (stay.Lasts()) co_await ShowAftermath(eventUid);
}

base::Async<> CompetitionGameEventFlow::FinishWonClaim(std::string eventUid) { return ShowAftermath(eventUid); }

base::Async<> CompetitionGameEventFlow::ShowAftermath(std::string eventUid) {
    if (!_aftermaths.contains(eventUid) || !Find(eventUid)) co_return;
    // Copied and erased before the first wait, so that a second call made while a window is open
    // finds nothing and cannot show the same result twice.
    const Aftermath aftermath = _aftermaths[eventUid];
    _aftermaths.erase(eventUid);
    if (aftermath.leagueChange.type != LeagueChangeMessageType::None) {
        const auto window =
            ShowLeagueChange(Context(), aftermath.leagueChange, Flows().Options(ShowMode::Delayed, true));
        // The physical prize waits until the league window has been closed. With a league change
        // of None it comes first and alone.
        if (co_await window != ModalEnd::Closed) co_return;
    }
    if (!aftermath.physicalPrize.empty()) {
        const auto window = ShowPhysicalReward(Context(), aftermath.physicalPrize);
        co_await window;
    }
}

void CompetitionGameEventFlow::GoToHomeScreen(const CompetitionGameEvent& event, std::string) {
    if (event.IsActive()) Flows().GoToNextGameEventLevel();
}

}  // namespace Zelk
