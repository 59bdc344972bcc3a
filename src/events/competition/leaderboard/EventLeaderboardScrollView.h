#pragma once

#include "events/competition/leaderboard/EventLeaderboardItemView.h"
#include "hud/widgets/InfoBubble.h"
#include "ui/widgets/lists/RankedList.h"

namespace Zelk {

// The rows of a leaderboard, in whatever form a window shows them.
class IEventLeaderboardMembersView {
public:
    virtual ~IEventLeaderboardMembersView() = default;
    base::Event<> IntroComplete;  // the rows stand where they belong

    // Without items it shows that they load. Prize boxes open that bubble.
    virtual void Refresh(const EventLeaderboardViewModel& viewModel, base::Ref<InfoBubble> rewardBubble) = 0;
    // Newer figures in the same place. False while there are no rows that stand: then it is too early.
    virtual bool Renew(const EventLeaderboardViewModel& viewModel) = 0;
    virtual void HandleContentChangeStarted() = 0;                                          // a score is on its way
    virtual void HandleContentChangeEnded(const EventLeaderboardViewModel& viewModel) = 0;  // it has arrived
    virtual void SetShownValues(CompetitionGameEvent& event) = 0;  // notes what the player has now seen
    virtual void Clear() = 0;
};

// The whole group as a list. The own row starts where the player saw it last, and climbs to its place.
class EventLeaderboardScrollView : public engine::Component, public IEventLeaderboardMembersView {
public:
    DESCRIBED;
    void Refresh(const EventLeaderboardViewModel& viewModel, base::Ref<InfoBubble> rewardBubble) override;
    bool Renew(const EventLeaderboardViewModel& viewModel) override;
    void HandleContentChangeStarted() override;
    void HandleContentChangeEnded(const EventLeaderboardViewModel& viewModel) override;
    void SetShownValues(CompetitionGameEvent& event) override;
    void Clear() override;

protected:
    void OnCreate() override;
    void OnDisable() override { HideEffect(); }

private:
    void Take(const EventLeaderboardViewModel& viewModel);
    const EventLeaderboardItems& Items() const { return *_common->Event.Items; }
    const PlayerEventLeaderboardItem* OwnItem(PlayerItemType type) const;
    EventLeaderboardItemView* OwnView() const;
    std::vector<ListItemData> Rows() const;
    int StartOfClimb(int own) const;
    base::Async<> Introduce(int from, int own, bool celebrates);
    base::Async<> Climb(int from, int to);
    void ShowWhetherReadyToSubmit();
    float SmoothMoveDuration(int from, int to) const;
    void HideEffect();

    std::vector<base::Ref<LoopScrollListItem>> _itemPrefabsList;  // in the order of EventLeaderboardItem's kinds
    base::Ref<RankedList> _list;
    base::Ref<engine::SceneObject> _loadingIndicator, _leagueUpEffect;
    bool _animate = true;
    float _throbScale = 1.05f, _throbDuration = 0.5f;
    int _throbLoops = 3;
    float _minMoveDistance = 115, _maxMoveDistance = 1300, _minMoveDuration = 0.5f, _maxMoveDuration = 6;

    std::shared_ptr<EventLeaderboardCommonViewData> _common;  // null while there are no rows
    base::Ref<InfoBubble> _rewardBubble;
    base::Async<> _introduction;
    bool _scrollEnded = false;
};

}  // namespace Zelk
