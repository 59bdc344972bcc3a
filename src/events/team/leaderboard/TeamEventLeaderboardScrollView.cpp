/*
 * Shows a board as a list and plays the own row's way to its new place. HandleDataFetched turns
 * the data into rows, compares the own place and score with those last shown, and starts a
 * coroutine that fills the list. If the starting place differs from the new one, the row climbs
 * while its figures count up; otherwise it throbs. Clear stops that coroutine, so it comes before
 * each new filling.
 */
#include "events/team/leaderboard/TeamEventLeaderboardScrollView.h"

#include "events/core/family/GameEventResourceManager.h"
#include "events/team/leaderboard/TeamVsTeamNudgeManager.h"
#include "ui/audio/AudioProxy.h"

#include <cmath>

namespace Zelk {

DESCRIBE(TeamEventLeaderboardScrollView, BASE(engine::Component), FIELD(_list), FIELD(_rowTemplate),
         FIELD(_separatorTemplate), FIELD(_loadingIndicator), FIELD(_rewardInfoController), FIELD(_genericSpeechBubble),
         FIELD(_throbScale), FIELD(_throbDuration), FIELD(_throbLoops), FIELD(_minMoveDistance),
         FIELD(_maxMoveDistance), FIELD(_minMoveDuration), FIELD(_maxMoveDuration));

// Puts the row before the one that stands at the target, or last, and says where it has landed.
static int MoveTeamRow(TeamEventLeaderboardScrollView::Rows& rows, int from, int target) {
    // The target is an index from before the removal, which shifts everything behind the row by
    // one. From 2 to 5 therefore lands at 4, and from 5 to 2 lands at 2. A target beyond the end
    // is cut to the size, so in ten rows it lands at 9.
    const int landing = target > from ? std::min(target, int(rows.size())) - 1 : target;
    TeamEventLeaderboardRow row = std::move(rows[size_t(from)]);
    rows.erase(rows.begin() + from);
    rows.insert(rows.begin() + landing, std::move(row));
    return landing;
}

TeamEventLeaderboardScrollView::Rows
TeamEventLeaderboardScrollView::ConvertToLeaderboardItems(const TeamCoopLeaderboardData& data,
                                                          TeamEventLeaderboardType board, std::string_view ownUid,
                                                          std::string_view teamUid) {
    Rows rows;
    if (board == TeamEventLeaderboardType::Battle) {
        for (const auto& team : data.TeamVsTeamLeaderboardEntries) rows.push_back({team, team.TeamUid == teamUid});
        return rows;
    }
    // Starting with the contributors keeps a separator from standing above them. If the first
    // member belongs to another group, the list begins with a separator.
    ContributionType group = ContributionType::Contributed;
    for (const auto& member : data.TeamLeaderboardEntries) {
        // A separator is a row without an entry, added whenever the group differs from the
        // previous member's. The members must therefore arrive sorted by group, or a group would
        // be split.
        if (std::exchange(group, member.ContributionType) != member.ContributionType) rows.emplace_back();
        rows.push_back({member, member.PlayerId == ownUid});
    }
    return rows;
}

void TeamEventLeaderboardScrollView::OnCreate() {
    _list->List().onDragStarted.Add(this, &TeamEventLeaderboardScrollView::HideSpeechBubbles);
}

void TeamEventLeaderboardScrollView::HideSpeechBubbles() {
    _rewardInfoController->HideRewardInfo();
    if (_genericSpeechBubble) _genericSpeechBubble->HideSpeechBubble();
}

void TeamEventLeaderboardScrollView::Clear() {
    // Stopped first, since a running introduction would fill or move the list after it has been
    // emptied.
    _introduction.Stop();
    HideSpeechBubbles();
    _list->Refresh({}, -1);
    _loadingIndicator->SetActive(false);
}

void TeamEventLeaderboardScrollView::ShowLoading() {
    // Clear also hides the indicator, so it has to come before switching that on.
    Clear();
    _loadingIndicator->SetActive(true);
}

void TeamEventLeaderboardScrollView::HandleDataFetched(TeamEvent& event, TeamEventLeaderboardType board) {
    Clear();
    const auto* own = event.GetOwnEntry();
    const auto* team = event.GetOwnTeamDetails();
    // The uids are passed as views of strings that may be temporary. They last until the call
    // returns, and the rows keep copies of the entries and none of the views.
    Rows rows =
        ConvertToLeaderboardItems(*event.LeaderboardData(), board, own ? own->PlayerId : "", team ? team->TeamUid : "");
    const auto common = std::make_shared<TeamEventLeaderboardCommonViewData>(TeamEventLeaderboardCommonViewData{
        event.Uid(), event.PrizePlacesOn(board), _context->Resolve<GameEventResourceManager>(),
        _context->Resolve<TeamVsTeamNudgeManager>(), _rewardInfoController, _genericSpeechBubble});
    for (TeamEventLeaderboardRow& row : rows) row.common = common;

    const auto ownRow = std::ranges::find_if(rows, &TeamEventLeaderboardRow::isOwnEntry);
    const int index = ownRow == rows.end() ? -1 : int(ownRow - rows.begin());
    // Both values must be read before SetLastShownIndex overwrites the index below.
    const int prevIndex = event.PrevShownOwnIndex(board), prevScore = event.GetPrevShownOwnScore(board);
    event.SetLastShownIndex(index, board);
    const bool hasGrown = index >= 0 && prevScore < event.GetCurrentScore(board);
    // Without growth the row stays where it is and from equals index, which leads to the throb. A
    // row that was not on the board last time has a negative index and starts from the very end.
    const int from = hasGrown ? MoveTeamRow(rows, index, prevIndex < 0 ? int(rows.size()) : prevIndex) : index;
    _introduction = IntroduceItem(std::move(rows), prevScore, from, index);
}

TeamEventLeaderboardStandardItemView* TeamEventLeaderboardScrollView::OwnView() const {
    // Null if the list has no view for the own row at the moment, so the callers check it.
    return dynamic_cast<TeamEventLeaderboardStandardItemView*>(_list->List().ViewOf(_list->OwnIndex()));
}

// The rows are taken by value because the coroutine goes on after HandleDataFetched has returned.
base::Async<> TeamEventLeaderboardScrollView::IntroduceItem(Rows rows, int prevScore, int from, int to) {
    std::vector<ListItemData> items;
    for (const TeamEventLeaderboardRow& row : rows)
        items.push_back({row, row.IsSeparator() ? _separatorTemplate : _rowTemplate});
    // The list is filled a frame later at the earliest, and not before this component is active,
    // so the player does not miss the movement.
    co_await base::NextFrame();
    while (!IsActive()) co_await base::NextFrame();
    _list->Show(std::move(items), from);

    if (from != to) {
        // Separators take up an index but no rank. At index 7 with one separator above, the rank
        // shown at the start is 7 + 1 - 1 = 7.
        const auto separators =
            std::count_if(rows.begin(), rows.begin() + from, std::mem_fn(&TeamEventLeaderboardRow::IsSeparator));
        co_await MoveOwnRow(std::max(0, prevScore), from + 1 - int(separators), from, to);
    } else if (auto* view = OwnView()) {
        view->Throb(_throbScale, _throbDuration, _throbLoops);
    }
}

base::Async<> TeamEventLeaderboardScrollView::MoveOwnRow(int prevScore, int prevRank, int from, int to) {
    constexpr float windowArrives = 0.35f;
    // The row was set up with its new figures, so the old ones are put in before it starts to
    // move.
    if (auto* view = OwnView()) view->ShowFigures(prevScore, prevRank);
    co_await base::Seconds(windowArrives);

    const float duration = CalculateSmoothMoveDuration(from, to);
    // The same duration goes to the list's movement and to the counting, which keeps the two in
    // step.
    _list->GetComponent<LoopScrollAnimaionController>()->Settings.animatedMoveFarSmoothDuration = duration;
    HighlightedMoveCallbacks callbacks;
    callbacks.onBeforeItemScaleUp = [=](LoopScrollListItem& row) {
        AudioProxy::PlaySound("GameEventProgressBar");
        // The cast relies on the moving row being the own one, which is a member or a team and not
        // a separator.
        static_cast<TeamEventLeaderboardStandardItemView&>(row).CountFrom(prevScore, prevRank, duration);
    };
    callbacks.onBeforeItemScaleBack = [](LoopScrollListItem&) {
        AudioProxy::PlaySound("QuestHud_Settle");
        AudioProxy::PlaySound("GenericBurst");
    };
    const auto move = _list->ClimbTo(to, callbacks);
    co_await move;
}

float TeamEventLeaderboardScrollView::CalculateSmoothMoveDuration(int from, int to) const {
    const LoopScroll& list = _list->List();
    const float distance = std::abs(list.GetListItemContentTargetAnchoredPosition(from).y -
                                    list.GetListItemContentTargetAnchoredPosition(to).y);
    // The range of distances must not be empty, as it is the divisor. With the default values a
    // way of 707.5 gives (707.5 - 115) / 1185 = 0.5, hence 1.5 seconds; shorter and longer ways
    // stay between 1 and 2.
    const float share = std::clamp((distance - _minMoveDistance) / (_maxMoveDistance - _minMoveDistance), 0.f, 1.f);
    return std::lerp(_minMoveDuration, _maxMoveDuration, share);
}

}  // namespace Zelk
