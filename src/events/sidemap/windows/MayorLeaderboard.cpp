// The mayor's leaderboard is a poll: the first few candidates with a bar each, and one more row below them.
#include "events/competition/CompetitionGameEvent.h"
#include "events/competition/leaderboard/EventLeaderboardItemView.h"
#include "events/sidemap/windows/SideMapLeaderboardViewPresenter.h"

#include <algorithm>
#include <span>

namespace Zelk {

// A candidate's row whose bar shows his score as a share of MaxScore.
class MayorEventLeaderboardItemView : public EventLeaderboardItemView {
public:
    DESCRIBED;

    // Has to be set before SetScore, which divides by it. Show gives the rows the score of the
    // first player in the list.
    int MaxScore = 100;

    void SetScore(int score) override {
        EventLeaderboardItemView::SetScore(score);
        // Scores beyond the maximum fill the bar and negative ones count as 0. A maximum of 0 or
        // less gives a share of 0 instead of a division by zero.
        const float share = MaxScore > 0 ? std::clamp(float(score) / float(MaxScore), 0.f, 1.f) : 0;
        // The bar keeps a minimum length. With the default 0.3, a score of 50 out of 200 is a
        // share of 0.25, and the anchor goes to 0.3 + 0.7 * 0.25 = 0.475.
        _bar->SetAnchorMax({engine::Lerp(_minSliderValue, 1.f, share), 1});
    }

private:
    base::Ref<engine::RectTransform> _bar;
    float _minSliderValue = 0.3f;
};
DESCRIBE(MayorEventLeaderboardItemView, BASE(EventLeaderboardItemView), FIELD(_bar), FIELD(_minSliderValue));

// Shows the poll and animates what has changed. Refresh starts afresh and counts from the scores
// the event has on record; Renew updates rows already shown and counts from the scores they had.
// Both go through Show, and SetShownValues writes the record that the next Refresh compares with.
class MayorEventLeaderboardItemsView : public ContextedUiBehaviour, public IEventLeaderboardMembersView {
public:
    DESCRIBED;

    void Refresh(const EventLeaderboardViewModel& viewModel, base::Ref<InfoBubble> rewardBubble) override;
    bool Renew(const EventLeaderboardViewModel& viewModel) override;
    void HandleContentChangeStarted() override;
    void HandleContentChangeEnded(const EventLeaderboardViewModel& viewModel) override {
        Refresh(viewModel, _rewardBubble);
    }
    void SetShownValues(CompetitionGameEvent& event) override;
    void Clear() override;

protected:
    void InitWithContextInternal(IContext& context) override { _services = &context; }

private:
    // A row that still shows an old score, and the number it has to count up from.
    struct CountUp {
        base::Ref<MayorEventLeaderboardItemView> row;
        int from;
    };

    // The rows count up from the scores that the second argument tells.
    void Show(const EventLeaderboardViewModel& viewModel,
              const std::function<int(const PlayerEventLeaderboardItem&)>& scoreSeen);
    // Points into _players, so the result is good just until that list changes.
    const PlayerEventLeaderboardItem* BottomRow() const;
    // Takes the list by value, because the coroutine goes on after Show has returned.
    base::Async<> CountFromBelow(std::vector<CountUp> countUps);

    std::vector<base::Ref<MayorEventLeaderboardItemView>> _playerViews;
    base::Ref<MayorEventLeaderboardItemView> _lastPlayerView;
    base::Ref<engine::SceneObject> _loadingIndicator;
    float _animationDuration = 1;

    base::Ref<IContext> _services;
    base::Ref<InfoBubble> _rewardBubble;
    std::vector<PlayerEventLeaderboardItem> _players;
    base::Async<> _counting;
};
DESCRIBE(MayorEventLeaderboardItemsView, BASE(ContextedUiBehaviour), FIELD(_playerViews), FIELD(_lastPlayerView),
         FIELD(_loadingIndicator), FIELD(_animationDuration));

void MayorEventLeaderboardItemsView::Refresh(const EventLeaderboardViewModel& viewModel,
                                             base::Ref<InfoBubble> rewardBubble) {
    LazyInit();
    // Kept for Show, which ties the reward buttons to it, and for HandleContentChangeEnded, which
    // has no bubble to pass.
    _rewardBubble = rewardBubble;
    HandleContentChangeStarted();
    const CompetitionGameEvent* event = FindCompetition(*_services, viewModel.EventUid);
    // Leaves the rows hidden and the loading indicator on until a later call brings the items.
    if (!viewModel.Items || !event) return;
    _loadingIndicator->SetActive(false);
    Show(viewModel,
         [event](const PlayerEventLeaderboardItem& player) { return event->GetLastScoreSeenFor(player.Uid); });
    IntroComplete();
}

bool MayorEventLeaderboardItemsView::Renew(const EventLeaderboardViewModel& viewModel) {
    // Refuses while there is nothing to compare with or a count is still running, and changes
    // nothing then.
    if (!viewModel.Items || _players.empty() || !_counting.IsDone()) return false;
    // The old list is captured as a copy, because Show replaces _players before it asks for the
    // scores seen. A player who wasn't listed before gets his present score, so his row doesn't
    // count.
    Show(viewModel, [shown = _players](const PlayerEventLeaderboardItem& player) {
        const auto before = std::ranges::find(shown, player.Uid, &PlayerEventLeaderboardItem::Uid);
        return before == shown.end() ? player.Score : before->Score;
    });
    return true;
}

void MayorEventLeaderboardItemsView::Show(const EventLeaderboardViewModel& viewModel,
                                          const std::function<int(const PlayerEventLeaderboardItem&)>& scoreSeen) {
    _players = PlayersIn(*viewModel.Items);
    const auto common = std::make_shared<EventLeaderboardCommonViewData>(EventLeaderboardCommonViewData{viewModel});
    common->RewardButtonPressed = {_rewardBubble.Get(), &InfoBubble::ShowHideRewardButtonPressed};
    std::vector<CountUp> countUps;
    const auto show = [&](MayorEventLeaderboardItemView& row, const PlayerEventLeaderboardItem& player) {
        row.Owner().SetActive(true);
        // Show calls this for players taken from _players, so the list can't be empty here.
        row.MaxScore = _players.front().Score;
        row.Setup(player, common);
        const int seen = scoreSeen(player);
        if (seen == player.Score) return;
        // Puts the row back to the old score after Setup. It stays there until its turn in
        // CountFromBelow.
        row.SetScore(seen);
        countUps.push_back({&row, seen});
    };
    for (size_t i = 0; i < std::min(_players.size(), _playerViews.size()); i++) show(*_playerViews[i], _players[i]);
    // Added last, and so the first to count.
    if (const auto* last = BottomRow()) show(*_lastPlayerView, *last);
    _counting = CountFromBelow(std::move(countUps));
}

// The player; if he stands above, the best of his team mates, or else the last but one.
const PlayerEventLeaderboardItem* MayorEventLeaderboardItemsView::BottomRow() const {
    // If there is a row for everyone, the extra row isn't needed.
    if (_players.size() <= _playerViews.size()) return nullptr;
    const auto rest = std::span(_players).subspan(_playerViews.size());
    if (const auto own = std::ranges::find_if(rest, &PlayerEventLeaderboardItem::IsOwn); own != rest.end())
        return &*own;
    for (size_t i = 0; i < rest.size(); i++) {
        // The rest is searched from the top. With 10 players and 3 rows the rest has 7, so unless
        // a Friend comes earlier the search ends at i = 5, the ninth player.
        if (rest[i].Type == PlayerItemType::Friend || i + 2 == rest.size()) return &rest[i];
    }
    // Reached when a single player is left over who is neither the own one nor a Friend; the extra
    // row then gets nobody.
    return nullptr;
}

base::Async<> MayorEventLeaderboardItemsView::CountFromBelow(std::vector<CountUp> countUps) {
    // Works from the back of the list, one row at a time, so the leader's count comes last. Three
    // changed rows at a duration of 1 take three seconds.
    for (; !countUps.empty(); countUps.pop_back()) {
        countUps.back().row->CountScoreFrom(countUps.back().from, _animationDuration);
        co_await base::Seconds(_animationDuration);
    }
}

void MayorEventLeaderboardItemsView::HandleContentChangeStarted() {
    Clear();
    _loadingIndicator->SetActive(true);
}

void MayorEventLeaderboardItemsView::SetShownValues(CompetitionGameEvent& event) {
    // Covers the whole list, including players without a row, so one who moves up later counts
    // from the score known now.
    for (const PlayerEventLeaderboardItem& player : _players) event.SetLastScoreSeenFor(player.Uid, player.Score);
    const auto own = std::ranges::find_if(_players, &PlayerEventLeaderboardItem::IsOwn);
    if (own == _players.end()) return;
    // The rank is frozen once the event has ended, while the score below is still updated.
    if (!event.IsEnded()) event.SetLastRankShownInCurrentLeague(own->Place);
    event.SetLastScoreShownInCurrentLeague(own->Score);
}

void MayorEventLeaderboardItemsView::Clear() {
    // Stopped before the rows are hidden, or the coroutine would go on counting in them.
    _counting.Stop();
    _players.clear();
    for (const auto& row : _playerViews) row->Owner().SetActive(false);
    _lastPlayerView->Owner().SetActive(false);
}

class MayorLeaderboardViewPresenter : public SideMapLeaderboardViewPresenter {
public:
    DESCRIBED;

private:
    IEventLeaderboardMembersView& MembersView() const override { return *_membersView; }

    base::Ref<MayorEventLeaderboardItemsView> _membersView;
};
DESCRIBE(MayorLeaderboardViewPresenter, BASE(SideMapLeaderboardViewPresenter), FIELD(_membersView));

}  // namespace Zelk
