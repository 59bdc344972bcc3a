/*
 * Fills the ranked list with one row per leaderboard item and moves the player's row from where
 * the last seen score would stand to its present place. Refresh, Renew and
 * HandleContentChangeEnded check that there are items before Take sets a new _common, so Items()
 * can be read wherever _common is set. Refresh and HandleContentChangeEnded then start the
 * Introduce coroutine, which fills the list, climbs or throbs, and raises IntroComplete at its
 * end. Renew swaps the figures in place without it. Clear has to stop the coroutine before it
 * drops _common, which the coroutine reads across frames.
 */
#include "events/competition/leaderboard/EventLeaderboardScrollView.h"

#include "core/log/BDebug.h"
#include "events/competition/CompetitionGameEvent.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/lists/LoopScrollSnappedItemVisibilitySwitcher.h"

#include <span>

namespace Zelk {

DESCRIBE(EventLeaderboardScrollView, BASE(engine::Component), FIELD(_itemPrefabsList), FIELD(_list),
         FIELD(_loadingIndicator), FIELD(_leagueUpEffect), FIELD(_animate), FIELD(_throbScale), FIELD(_throbDuration),
         FIELD(_throbLoops), FIELD(_minMoveDistance), FIELD(_maxMoveDistance), FIELD(_minMoveDuration),
         FIELD(_maxMoveDuration));

// The row that the player watches: the run, where there is one.
static int IndexOfMovingRow(const EventLeaderboardItems& items) {
    const int run = IndexOf(items, PlayerItemType::OwnUnsubmitted);
    return run >= 0 ? run : IndexOf(items, PlayerItemType::OwnSubmitted);
}

// Prize bubbles open only between the end of a scroll and the next drag: the handler set in Take
// ignores taps while _scrollEnded is false, as it is at first.
void EventLeaderboardScrollView::OnCreate() {
    _list->List().onScrollEnded.Add(this, [this] { _scrollEnded = true; });
    _list->List().onDragStarted.Add(this, [this] {
        _scrollEnded = false;
        if (_rewardBubble) _rewardBubble->HideRewardInfo();
    });
}

void EventLeaderboardScrollView::Take(const EventLeaderboardViewModel& viewModel) {
    // Rows from Rows() share this pointer, so new figures come as a new object with the old one
    // left as it was. What was worked out on the old one, such as IsReadyToSubmit, must be worked
    // out again.
    _common = std::make_shared<EventLeaderboardCommonViewData>(EventLeaderboardCommonViewData{viewModel});
    _common->RewardButtonPressed = {this, [this](const RewardDict& reward, engine::Vec3 position) {
                                        if (_scrollEnded && _rewardBubble)
                                            _rewardBubble->ShowHideRewardButtonPressed(reward, position);
                                    }};
}

void EventLeaderboardScrollView::Refresh(const EventLeaderboardViewModel& viewModel,
                                         base::Ref<InfoBubble> rewardBubble) {
    _rewardBubble = std::move(rewardBubble);
    HandleContentChangeStarted();
    if (!viewModel.Items) return;
    Take(viewModel);
    const int own = IndexOfMovingRow(Items());
    // With no own row, own is -1 and StartOfClimb hands it back, so the rows still come in but
    // nothing climbs.
    if (own < 0) BDebug::LogWarning(LogCat::General, "Selected item not found for {}", viewModel.EventUid);
    _introduction = Introduce(StartOfClimb(own), own, false);
}

bool EventLeaderboardScrollView::Renew(const EventLeaderboardViewModel& viewModel) {
    // A running introduction may hold the own row out of its place and still reads _common, so
    // newer figures are refused until it is done.
    if (!_common || !viewModel.Items || !_introduction.IsDone() || !IsActive()) return false;
    Take(viewModel);
    _list->Refresh(Rows(), IndexOfMovingRow(Items()));
    ShowWhetherReadyToSubmit();
    _list->Pinned().SetTargetListItemsIndex(IndexOf(Items(), PlayerItemType::OwnSubmitted));
    return true;
}

std::vector<ListItemData> EventLeaderboardScrollView::Rows() const {
    std::vector<ListItemData> rows;
    // The item's variant index picks its prefab. The prefab list therefore needs an entry for each
    // kind, and at() throws where one is missing.
    for (const EventLeaderboardItem& item : Items())
        rows.push_back({EventLeaderboardRow{item, _common}, _itemPrefabsList.at(item.index())});
    return rows;
}

void EventLeaderboardScrollView::HandleContentChangeStarted() {
    Clear();
    // This has to follow Clear, which switches the indicator off.
    _loadingIndicator->SetActive(true);
}

void EventLeaderboardScrollView::HandleContentChangeEnded(const EventLeaderboardViewModel& viewModel) {
    Clear();
    if (!viewModel.Items) return;
    Take(viewModel);
    // Take has just copied the view model, so this resets the list's copy and not the event. With
    // start and end both at own, Introduce skips the climb and passes this -1 to CountScoreFrom.
    _common->Event.LastScoreShown = -1;
    const int own = IndexOf(Items(), PlayerItemType::OwnSubmitted);
    _introduction = Introduce(own, own, true);
}

void EventLeaderboardScrollView::Clear() {
    _introduction.Stop();
    _common.reset();
    _list->Refresh({}, -1);
    _loadingIndicator->SetActive(false);
    HideEffect();
}

void EventLeaderboardScrollView::HideEffect() {
    if (_leagueUpEffect) _leagueUpEffect->SetActive(false);
}

const PlayerEventLeaderboardItem* EventLeaderboardScrollView::OwnItem(PlayerItemType type) const {
    const int index = IndexOf(Items(), type);
    // The pointer leads into _common's items, so it must not be kept past the next Take or Clear.
    return index < 0 ? nullptr : &std::get<PlayerEventLeaderboardItem>(Items()[size_t(index)]);
}

EventLeaderboardItemView* EventLeaderboardScrollView::OwnView() const {
    return dynamic_cast<EventLeaderboardItemView*>(_list->List().ViewOf(_list->OwnIndex()));
}

void EventLeaderboardScrollView::SetShownValues(CompetitionGameEvent& event) {
    if (!_common) return;
    const auto* submitted = OwnItem(PlayerItemType::OwnSubmitted);
    // An event that submits by itself is followed by its submitted row, others by the unsubmitted
    // run. The score noted here comes back as LastScoreShown in the next view model and decides
    // where the climb starts.
    const auto* moving = event.ShouldAutoSubmit() ? submitted : OwnItem(PlayerItemType::OwnUnsubmitted);
    if (submitted) event.SetLastRankShownInCurrentLeague(submitted->Place);
    if (moving) event.SetLastScoreShownInCurrentLeague(moving->Score);
}

// Where the score that the player saw last would stand today.
int EventLeaderboardScrollView::StartOfClimb(int own) const {
    const int lastShown = _common->Event.LastScoreShown;
    if (!_animate || own < 0 || lastShown >= std::get<PlayerEventLeaderboardItem>(Items()[size_t(own)]).Score)
        return own;
    // The own row starts just above the first item below the old score: an index of 5 gives 4. If
    // there is none, it starts at the very end, so 30 items give 29.
    const int below = IndexOfFirstBelow(Items(), lastShown);
    return (below < 0 ? int(Items().size()) : below) - 1;
}

base::Async<> EventLeaderboardScrollView::Introduce(int from, int own, bool celebrates) {
    std::vector<ListItemData> rows = Rows();
    // Takes the own row out of its place and puts it at from, while the rows between move up by
    // one. With own 2 and from 5, rows 3, 4 and 5 go to 2, 3 and 4, and the own row to 5. Only
    // this local copy changes; Items() keeps the true order.
    if (from > own) std::rotate(rows.begin() + own, rows.begin() + own + 1, rows.begin() + from + 1);

    co_await base::NextFrame();
    while (!IsActive()) co_await base::NextFrame();
    _loadingIndicator->SetActive(false);
    _list->Show(std::move(rows), from);

    if (from > own) {
        co_await Climb(from, own);
    } else if (auto* view = _animate ? OwnView() : nullptr) {
        view->CountScoreFrom(_common->Event.LastScoreShown, _throbDuration);
        view->Throb(_throbScale, _throbDuration, _throbLoops);
        if (celebrates && _leagueUpEffect) _leagueUpEffect->SetActive(true);
    }
    ShowWhetherReadyToSubmit();
    _list->Pinned().SetTargetListItemsIndex(IndexOf(Items(), PlayerItemType::OwnSubmitted));
    IntroComplete();
}

base::Async<> EventLeaderboardScrollView::Climb(int from, int to) {
    constexpr float windowArrives = 0.35f;
    const int lastScore = std::max(0, _common->Event.LastScoreShown);
    // Counts the players in items 0 to from, the own one included since it ranks above from in
    // Items(). That is the rank the row holds before it climbs.
    const auto above = std::span(Items()).first(size_t(from) + 1);
    const int lastRank = int(PlayersIn({above.begin(), above.end()}).size());
    const float duration = SmoothMoveDuration(from, to);
    if (auto* view = OwnView()) {
        view->SetScore(lastScore);
        view->SetRank(lastRank);
    }
    co_await base::Seconds(windowArrives);

    // The move takes its length from the controller's settings, so this must be set before
    // ClimbTo. The callbacks count score and rank over the same duration, to keep the figures in
    // step with the row.
    _list->GetComponent<LoopScrollAnimaionController>()->Settings.animatedMoveFarSmoothDuration = duration;
    HighlightedMoveCallbacks callbacks;
    callbacks.onBeforeItemScaleUp = [=](LoopScrollListItem& row) {
        AudioProxy::PlaySound("GameEventProgressBar");
        auto& view = static_cast<EventLeaderboardItemView&>(row);
        view.CountScoreFrom(lastScore, duration);
        view.CountRankFrom(lastRank, duration);
    };
    callbacks.onBeforeItemScaleBack = [](LoopScrollListItem& row) {
        static_cast<EventLeaderboardItemView&>(row).SetPlayRankProgressFx(true);
        AudioProxy::PlaySound("QuestHud_Settle");
        AudioProxy::PlaySound("GenericBurst");
    };
    const auto climb = _list->ClimbTo(to, callbacks);
    co_await climb;
    if (auto* view = OwnView()) view->SetPlayRankProgressFx(true);  // the list has filled its rows anew
}

float EventLeaderboardScrollView::SmoothMoveDuration(int from, int to) const {
    const LoopScroll& list = _list->List();
    const float distance = std::abs(list.GetListItemContentTargetAnchoredPosition(from).y -
                                    list.GetListItemContentTargetAnchoredPosition(to).y);
    // Longer climbs take longer, within limits. With the header's defaults a distance of 707.5 is
    // half way from 115 to 1300, which gives 3.25 seconds; shorter than 115 stays at 0.5 and
    // longer than 1300 at 6. The two distances must differ, as their difference is the divisor.
    const float share = std::clamp((distance - _minMoveDistance) / (_maxMoveDistance - _minMoveDistance), 0.f, 1.f);
    return std::lerp(_minMoveDuration, _maxMoveDuration, share);
}

void EventLeaderboardScrollView::ShowWhetherReadyToSubmit() {
    const auto *run = OwnItem(PlayerItemType::OwnUnsubmitted), *submitted = OwnItem(PlayerItemType::OwnSubmitted);
    if (!run) return;
    // A run has to beat the submitted score: 80 against 50 is ready, 50 against 50 is not. With
    // nothing submitted, a run of 1 is enough.
    _common->IsReadyToSubmit = submitted ? submitted->Score >= 1 && run->Score > submitted->Score : run->Score > 0;
    const int index = IndexOf(Items(), PlayerItemType::OwnUnsubmitted);
    // The flag reaches rows through the shared data, but a view already on screen has to be told.
    // The cast gives null when the list has no view for that row.
    auto* view = dynamic_cast<EventLeaderboardItemView*>(_list->List().ViewOf(index));
    if (view && _common->IsReadyToSubmit) view->ChangeToReadyToSubmitState();
}

}  // namespace Zelk
