/*
 * Keeps a team event's window supplied with boards while the window is open. KeepBoardShown is the
 * loop behind it: it gets a board, has the derived class show it, and then follows the scores
 * while the event runs, or holds the result once it is over. Either phase ends when the event
 * finishes, runs again or is released, and the loop decides anew. The event can be released during
 * a wait, so ShownEvent is asked again afterwards instead of being kept.
 */
#include "events/team/modals/TeamEventMainPresenter.h"

#include "base/Clock.h"
#include "ui/connection/AskServer.h"

namespace Zelk {

static constexpr double patienceForNewerBoard = 0.5;

DESCRIBE(TeamEventMainPresenter, BASE(TeamEventModalPresenter), FIELD(_infoButton), FIELD(_continueButton),
         FIELD(_claimButton), FIELD(_defaultPosition), FIELD(_claimPosition));

void TeamEventMainPresenter::OnCreate() {
    TeamEventModalPresenter::OnCreate();
    ChooseOnClick(*_infoButton, TeamEventChoice::Info);
    ChooseOnClick(*_continueButton, TeamEventChoice::Play);
    _claimButton->Clicked.Add(this, [this] {
        // Asked at the click, as the rewards may be gone since the button was shown. Claim carries
        // no index here and so stands for AllMilestones.
        const bool hasReward = ShownEvent() && ShownEvent()->HasAnyRewardsToCollect();
        Choose(hasReward ? TeamEventChoice::Claim : TeamEventChoice::Play);
    });
}

void TeamEventMainPresenter::OnRefresh(TeamEvent& event) {
    ShowFrame(event);
    _loading = KeepBoardShown();
}

void TeamEventMainPresenter::Clear() {
    TeamEventModalPresenter::Clear();
    _loading.Stop();
}

base::Async<bool> TeamEventMainPresenter::FetchBoard() {
    while (TeamEvent* event = ShownEvent()) {
        const auto fetched = event->FetchData();
        try {
            co_return co_await fetched;
        } catch (const base::Cancelled&) {  // the events have been made anew
        }
        // C++ allows no co_await inside a catch block, so the wait before the next try stands
        // after it.
        co_await base::NextFrame();
    }
    co_return false;
}

// False if the server has told of none.
base::Async<bool> TeamEventMainPresenter::HasBoard() {
    const bool isFetched = co_await FetchBoard();
    // A released event or an inactive window counts as true too, so it is not taken for a failure
    // of the server; KeepBoardShown checks ShownEvent itself.
    co_return isFetched || !ShownEvent() || !IsActive();
}

static std::vector<int> ScoresOf(const TeamEvent& event) {
    std::vector<int> scores;
    if (const auto* board = event.LeaderboardData()) {
        for (const auto& member : board->TeamLeaderboardEntries) scores.push_back(member.Score);
        for (const auto& team : board->TeamVsTeamLeaderboardEntries) scores.push_back(team.TeamScore);
    }
    return scores;
}

// Until the time is up. Others go on scoring meanwhile.
base::Async<> TeamEventMainPresenter::FollowScores() {
    constexpr double fetchPeriod = 60;
    std::vector<int> shown = ScoresOf(*ShownEvent());
    double lastFetch = base::Clock::RealTime();
    while (ShownEvent() && !ShownEvent()->Finished()) {
        co_await base::NextFrame();
        if (!ShownEvent() || base::Clock::RealTime() < lastFetch + fetchPeriod) continue;
        co_await FetchBoard();
        // The period starts when the fetch has ended, so a slow one is still followed by a full
        // 60.
        lastFetch = base::Clock::RealTime();
        if (!ShownEvent() || ScoresOf(*ShownEvent()) == shown) continue;
        shown = ScoresOf(*ShownEvent());
        ShowBoard(*ShownEvent());
    }
}

// Until a clock that is set back lets it run again.
base::Async<> TeamEventMainPresenter::KeepResultShown() {
    while (ShownEvent() && ShownEvent()->Finished()) co_await base::NextFrame();
    if (ShownEvent()) ShowFrame(*ShownEvent());
}

base::Async<> TeamEventMainPresenter::KeepBoardShown() {
    while (ShownEvent()) {
        const bool isOver = ShownEvent()->Finished();
        const bool isBoardNeeded = isOver || !ShownEvent()->LeaderboardData();
        if (isBoardNeeded) ShowLoading();
        // Without a board, or once the event is over, the window shows loading and waits for the
        // server. Otherwise the fetch runs beside the board at hand, which is shown after about
        // 0.5 at the latest.
        const auto fetched = isBoardNeeded ? AskServer(*this, _services, [this] { return HasBoard(); }) : FetchBoard();
        if (isBoardNeeded && !co_await fetched) co_return Leave(TeamEventChoice::Close);
        if (!ShownEvent()) break;
        // The others may have scored since the last board. A slow server holds it up only for a moment.
        const double latest = base::Clock::RealTime() + patienceForNewerBoard;
        while (!fetched.IsDone() && base::Clock::RealTime() < latest) co_await base::NextFrame();
        if (!ShownEvent()) break;
        ShowBoard(*ShownEvent());
        const auto shown = isOver ? KeepResultShown() : FollowScores();
        co_await shown;
    }
    co_await base::NextFrame();  // the controller may not listen yet
    Leave(TeamEventChoice::Play);
}

void TeamEventMainPresenter::Leave(TeamEventChoice choice) {
    // The handle is let go first, because Choose can lead through hiding to Clear, and its
    // _loading.Stop() would then hit the coroutine that is still running this call.
    _loading = {};
    Choose(choice);
}

void TeamEventMainPresenter::ShowClaimButton(bool claims, TeamEventLeaderboardScrollView& list) {
    _claimButton->Owner().SetActive(claims);
    _continueButton->Owner().SetActive(!claims);
    engine::RectTransform& rect = *list.Owner().Rect();
    // Only the lower edge moves, by default to 165 with the claim button and to 64 without.
    rect.SetOffsets({rect.OffsetMin().x, claims ? _claimPosition : _defaultPosition}, rect.OffsetMax());
}

}  // namespace Zelk
