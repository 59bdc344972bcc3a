/*
 * Declares what a list row is given and the two kinds of row that show it. A RankRow travels
 * through the list as std::any, and RankListItem unpacks it in OnInit and passes it to the Show of
 * the subclass. The model has to be of exactly this type, or the cast throws.
 */
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "social/ranks/boards/Scores.h"
#include "ui/widgets/lists/LoopScrollListItem.h"

namespace Zelk {

class AsyncAvatar;
class RankBadgePosition;
class TeamLogoView;

// The model of a row.
struct RankRow {
    Score score;
    std::string name, status;  // as they are read
    bool isWeekly = false;
    // Handed to the place badge; weekly rows may raise it.
    int prizePlaces = 3;
    base::Delegate<engine::SceneObject&> showReward = {};  // none: this place wins nothing
};

// What the rows of players and of teams share: plate, place, name and score.
class RankListItem : public LoopScrollListItem {
public:
    DESCRIBED;
    // Places from here on are flagged to the badge; team rows set theirs again without the limit.
    static constexpr int PositionLimit = 99;

    void OnInit(int index, const std::any& model) override;
    void DecrementPositionInstant(int delta);
    void SetPlayRankProgressFx(bool active) { _rankProgressFx->SetActive(active); }

protected:
    // Called at the end of OnInit, when the shared parts are filled.
    virtual void Show(const RankRow& row) = 0;
    void OnDisable() override;

    base::Ref<RankBadgePosition> _badgePosition;

private:
    base::Ref<engine::Image> _plate;
    engine::Asset<engine::Sprite> _otherPlate{"rank_row"}, _ownPlate{"rank_row_own"};
    base::Ref<engine::Label> _nameText, _trophiesText;
    base::Ref<engine::SceneObject> _rankProgressFx;
};

class RankUiItem : public RankListItem {
public:
    DESCRIBED;

protected:
    void Show(const RankRow& row) override;

private:
    // Needs a reward to be set, which holds because Show hides the button without one.
    void OnRewardClicked() { _showReward(_rewardButton->Owner()); }

    base::Ref<AsyncAvatar> _asyncAvatar;
    base::Ref<engine::Label> _statusText;
    base::Ref<engine::SceneObject> _weeklyIcon, _topPlayersIcon;
    base::Ref<engine::Button> _rewardButton;
    base::Ref<engine::Image> _rewardBoxImage, _rewardRibbonImage;
    engine::Color _outOfThreeTintColor;
    base::Delegate<engine::SceneObject&> _showReward;
};

class TeamLeaderboardItem : public RankListItem {
public:
    DESCRIBED;

protected:
    void Show(const RankRow& row) override;

private:
    base::Ref<TeamLogoView> _teamLogoView;
    base::Ref<AsyncAvatar> _flag;
};

}  // namespace Zelk
