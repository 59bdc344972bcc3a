#pragma once

#include "events/team/TeamCoopLeaderboardData.h"
#include "hud/social/TeamLogoView.h"
#include "hud/widgets/InfoBubble.h"
#include "hud/widgets/RankBadgePosition.h"
#include "ui/images/AsyncAvatar.h"
#include "ui/widgets/lists/LoopScrollListItem.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"

#include <variant>

namespace Zelk {

class GameEventResourceManager;
class TeamVsTeamNudgeManager;

// What all rows of a list share.
struct TeamEventLeaderboardCommonViewData {
    std::string eventUid;
    int prizePlaces = 0;
    base::Ref<GameEventResourceManager> resources;
    base::Ref<TeamVsTeamNudgeManager> nudges;
    base::Ref<InfoBubble> rewardBubble;
    base::Ref<GenericSpeechBubble> speechBubble;
};

// A separator, a member or a team.
struct TeamEventLeaderboardRow {
    std::variant<std::monostate, TeamCoopLeaderboardEntryData, TeamVsTeamLeaderboardEntryData> entry = {};
    bool isOwnEntry = false;
    std::shared_ptr<const TeamEventLeaderboardCommonViewData> common = {};

    bool IsSeparator() const { return entry.index() == 0; }
};

// What the rows of members and of teams share: place, name, score, and a prize of one thing.
class TeamEventLeaderboardStandardItemView : public LoopScrollListItem {
public:
    DESCRIBED;

    void CountFrom(int score, int rank, float duration);  // to its own
    void ShowFigures(int score, int rank);
    void Throb(float scale, float duration, int loops);

protected:
    void OnCreate() override;
    void OnDisable() override { StopMoving(); }
    void Setup(const TeamEventLeaderboardRow& row, const std::string& name, int score, int rank);
    // False if the row has no room for that reward, which then needs a box.
    bool ShowSinglePrize(const RewardDict& reward);
    virtual void ShowRewardButtonHandler() = 0;

    base::Ref<engine::Button> _showRewardButton;
    std::shared_ptr<const TeamEventLeaderboardCommonViewData> _common;

private:
    void StopMoving();

    base::Ref<engine::SceneObject> _ownBackground;
    base::Ref<RankBadgePosition> _rankBadge;
    base::Ref<engine::Label> _nameText, _scoreText;
    base::Ref<engine::Image> _eventImage;
    base::Ref<UIRewardComponent> _rewardInfo;  // may be missing

    int _score = 0, _rank = 0;
    engine::Tween _throb, _count;
};

// A member of the own team. In a battle its template has a nudge button.
class TeamEventMemberItemView : public TeamEventLeaderboardStandardItemView {
public:
    DESCRIBED;
    void OnInit(int index, const std::any& model) override;

protected:
    void OnCreate() override;
    void ShowRewardButtonHandler() override;

private:
    void RefreshNudgeView();
    void NudgeButtonHandler();

    base::Ref<AsyncAvatar> _asyncAvatar;
    base::Ref<engine::Image> _boxImage, _ribbonImage;
    base::Ref<engine::Button> _nudgeButton;
    base::Ref<engine::SceneObject> _canBeNudgedHolder, _canNotBeNudgedHolder;

    TeamCoopLeaderboardEntryData _member;
};

class TeamEventTeamItemView : public TeamEventLeaderboardStandardItemView {
public:
    DESCRIBED;
    void OnInit(int index, const std::any& model) override;

protected:
    void ShowRewardButtonHandler() override;

private:
    base::Ref<TeamLogoView> _teamLogoView;
};

}  // namespace Zelk
