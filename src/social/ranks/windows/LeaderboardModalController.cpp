/*
 * Drives the leaderboard window: it picks the board, takes its scores from the manager and has the
 * view draw them, either plainly or as a climb from the old place to the new one. Opening, a
 * change of tab and newly gained places lead to ShowCurrentCategory, which starts
 * RanksAnimationRoutine if the own row has moved. Tick watches the status of the week, and the
 * flag it keeps decides in OnHide whether the week gets ended.
 */
#include "social/ranks/windows/LeaderboardModalController.h"

#include "core/device/Connectivity.h"
#include "social/ranks/boards/LeaderboardManager.h"
#include "social/ranks/boards/WeeklyLeaderboardManager.h"
#include "ui/effects/IFloatingTextManager.h"

namespace Zelk {

MODAL(LeaderboardModal, LeaderboardModalController);

void LeaderboardModalController::Init(IContext& context) {
    ModalsController::Init(context);
    _leaderboards = context.Resolve<LeaderboardManager>();
    _weekly = context.Resolve<WeeklyLeaderboardManager>();
    _leaderboards->ScoresChanged.Add(this, &LeaderboardModalController::OnScoresChanged);
    _tickables = {base::Ref<ITickable>(this)};
}

const FilteredScoresData& LeaderboardModalController::Scores() const {
    return _leaderboards->GetFilteredScoresData(_currentCategory);
}

void LeaderboardModalController::OnShow() {
    ModalsController::OnShow();
    _isOpen = true;
    View().TabCategorySelected.Add(this, &LeaderboardModalController::TabSelectedHandler);
    View().TriedAgain().Add(this, &LeaderboardModalController::Reload);
    // Runs before the first drawing, which reads _weeklyLeaderboardsEnded to tell whether a prize
    // is waiting.
    Tick();
    ShowCurrentCategory(_leaderboards->TakeDelta(_currentCategory));
}

void LeaderboardModalController::OnHide() {
    _currentCategory = DefaultCategory;
    _climb.Stop();
    _isOpen = false;
    // The flag is cleared as it is read, so one closing ends the week only once.
    if (std::exchange(_weeklyLeaderboardsEnded, false)) _weekly->EndCurrentWeeklyLeaderboard();
}

void LeaderboardModalController::Tick() {
    _leaderboards->FollowClock();
    const bool hasEnded = _weekly->Status() == WeeklyLeaderboardStatus::Ended;
    // Goes on only when the status has flipped since the last tick, so a board is requested once
    // per change and not on every tick.
    if (std::exchange(_weeklyLeaderboardsEnded, hasEnded) == hasEnded) return;
    if (_currentCategory == LeaderboardFilter::PlayersWeekly) View().ShowCategory(_currentCategory);
    // A clock that was set back brings the running week's board.
    hasEnded ? _weekly->FetchFinalBoard() : _leaderboards->ReloadWeeklyData(false);
}

void LeaderboardModalController::TabSelectedHandler(LeaderboardFilter category) {
    // Pressing the tab of the board on display changes nothing and does not restart a climb.
    if (std::exchange(_currentCategory, category) != category) ShowCurrentCategory(_leaderboards->TakeDelta(category));
}

// A climb takes the newest rows by itself when it ends.
void LeaderboardModalController::OnScoresChanged() {
    if (!_isOpen || !_climb.IsDone()) return;
    if (const int places = _leaderboards->TakeDelta(_currentCategory); places > 0) return ShowCurrentCategory(places);
    View().ShowCategory(_currentCategory);
    View().ShowScores(Scores(), true);
    _leaderboards->MarkAsSeen(_currentCategory);
}

void LeaderboardModalController::Reload() {
    _leaderboards->ReloadAllData(false);
    View().ShowScores(Scores(), false);
}

void LeaderboardModalController::ShowCurrentCategory(int placesClimbed) {
    _climb.Stop();
    // A climb that was stopped midway does not reach its own unlocking, so it is done here.
    View().SetInputLocked(false);
    View().ShowCategory(_currentCategory);
    const bool hasData = _leaderboards->HasData(_currentCategory);
    // A climb is played only if the own row stood at another index before it.
    if (Scores().BeforeClimbing(placesClimbed).OwnIndex() != Scores().OwnIndex()) {
        _climb = RanksAnimationRoutine(placesClimbed);
    } else {
        View().ShowScores(Scores(), false);
        // Offline and without data the player has seen nothing, so the board stays unmarked.
        if (hasData || Connectivity::Reachable) _leaderboards->MarkAsSeen(_currentCategory);
    }
    const bool isPrizeWaiting = _currentCategory == LeaderboardFilter::PlayersWeekly && _weeklyLeaderboardsEnded;
    if (isPrizeWaiting && hasData && !Connectivity::Reachable)
        _services->Resolve<IFloatingTextManager>()->ShowFloatingText("OFFLINE_CONNECTION_PROBLEM");
}

base::Async<> LeaderboardModalController::RanksAnimationRoutine(int places) {
    constexpr float pause = 1.5f;
    const int index = Scores().OwnIndex(), position = Scores().UserPosition;
    View().SetInputLocked(true);
    View().ShowScores(Scores().BeforeClimbing(places), false);
    co_await base::Seconds(pause);
    // The window may have closed during a wait. The tabs are not left locked by this, as the view
    // unlocks them in its OnHide.
    if (!IsVisible()) co_return;

    _leaderboards->MarkAsSeen(_currentCategory);
    co_await View().ShowClimb(index, position);
    if (!IsVisible()) co_return;
    View().ShowScores(Scores(), true);
    co_await base::Seconds(pause);
    if (!IsVisible()) co_return;
    // OnScoresChanged draws nothing during a climb, so scores that came in the second pause are
    // drawn here.
    View().ShowScores(Scores(), true);
    View().SetInputLocked(false);
}

}  // namespace Zelk
