#pragma once

#include "core/context/IContext.h"
#include "events/team/leaderboard/TeamEventLeaderboardItemViews.h"
#include "ui/widgets/lists/RankedList.h"

namespace Zelk {

class TeamEvent;

// One of the two boards as a list. If its score has grown, the own row starts where the player saw it last.
class TeamEventLeaderboardScrollView : public engine::Component {
public:
    DESCRIBED;
    using Rows = std::vector<TeamEventLeaderboardRow>;

    void Init(IContext& context) { _context = &context; }
    void ShowLoading();
    void HandleDataFetched(TeamEvent& event, TeamEventLeaderboardType board);  // it must have its boards
    void Clear();
    bool LeaderboardSetupInProgress() const { return !_introduction.IsDone(); }

    // A separator stands before each group of members but the leading contributors.
    static Rows ConvertToLeaderboardItems(const TeamCoopLeaderboardData& data, TeamEventLeaderboardType board,
                                          std::string_view ownUid, std::string_view teamUid);

protected:
    void OnCreate() override;

private:
    void HideSpeechBubbles();
    base::Async<> IntroduceItem(Rows rows, int prevScore, int from, int to);
    base::Async<> MoveOwnRow(int prevScore, int prevRank, int from, int to);
    TeamEventLeaderboardStandardItemView* OwnView() const;
    float CalculateSmoothMoveDuration(int from, int to) const;

    base::Ref<RankedList> _list;
    base::Ref<LoopScrollListItem> _rowTemplate, _separatorTemplate;
    base::Ref<engine::SceneObject> _loadingIndicator;
    base::Ref<InfoBubble> _rewardInfoController;
    base::Ref<GenericSpeechBubble> _genericSpeechBubble;  // for the lists of a battle
    float _throbScale = 1.05f, _throbDuration = 0.5f;
    int _throbLoops = 3;
    float _minMoveDistance = 115, _maxMoveDistance = 1300, _minMoveDuration = 1, _maxMoveDuration = 2;

    base::Ref<IContext> _context;
    base::Async<> _introduction;
};

}  // namespace Zelk
