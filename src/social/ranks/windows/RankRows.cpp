/*
 * Fills the rows of the leaderboard list from a RankRow. RankListItem::OnInit sets the parts that
 * all rows share and then calls Show, where player and team rows add their own. Optional parts
 * such as icons and the gift button are switched on or off at each filling, so a row can take
 * another model without showing parts of the one before.
 */
#include "social/ranks/windows/RankRows.h"

#include "core/text/TextUtility.h"
#include "hud/social/TeamLogoView.h"
#include "hud/widgets/RankBadgePosition.h"
#include "ui/images/AsyncAvatar.h"

namespace Zelk {

DESCRIBE(RankListItem, BASE(LoopScrollListItem), FIELD(_plate), FIELD(_otherPlate), FIELD(_ownPlate),
         FIELD(_badgePosition), FIELD(_nameText), FIELD(_trophiesText), FIELD(_rankProgressFx));
DESCRIBE(RankUiItem, BASE(RankListItem), FIELD(_asyncAvatar), FIELD(_statusText), FIELD(_weeklyIcon),
         FIELD(_topPlayersIcon), FIELD(_rewardButton), FIELD(_rewardBoxImage), FIELD(_rewardRibbonImage),
         FIELD(_outOfThreeTintColor));
DESCRIBE(TeamLeaderboardItem, BASE(RankListItem), FIELD(_teamLogoView), FIELD(_flag));

void RankListItem::OnInit(int index, const std::any& model) {
    LoopScrollListItem::OnInit(index, model);
    const auto& row = std::any_cast<const RankRow&>(model);
    const Score& score = row.score;
    _plate->sprite = score.IsOwnPlayer ? _ownPlate : _otherPlate;
    _badgePosition->Init(row.prizePlaces);
    // Places from 99 on are passed with the limit flag set: 98 goes without it, 120 with it.
    _badgePosition->SetPosition(score.Position, score.Position >= PositionLimit, PositionLimit);
    _nameText->SetLiteral(row.name);
    _trophiesText->text = ToCurrency(std::max(score.Trophies, 0));
    // Comes last, so that a subclass can replace what was set above, as the team row does with its
    // place.
    Show(row);
}

void RankListItem::DecrementPositionInstant(int delta) {
    // Changes the badge alone: 17 with a delta of 5 becomes 12, while the model keeps its place.
    _badgePosition->SetPosition(_badgePosition->CurrentPosition() - delta);
}

void RankListItem::OnDisable() {
    // A row may be disabled in the middle of a climb, scaled up and with its effect on, and must
    // not come back that way.
    ScalingRoot().SetLocalScale({1, 1, 1});
    if (_rankProgressFx) SetPlayRankProgressFx(false);
}

void RankUiItem::Show(const RankRow& row) {
    _asyncAvatar->Setup({row.score.Avatar, row.score.Country});
    _statusText->text = row.status;
    _weeklyIcon->SetActive(row.isWeekly);
    _topPlayersIcon->SetActive(!row.isWeekly);
    _showReward = row.showReward;
    _rewardButton->Owner().SetActive(bool(_showReward));
    if (!_showReward) return;

    constexpr std::pair<const char*, const char*> gifts[] = {{"generic_box_red", "generic_ribbon_yellow"},
                                                             {"generic_box_blue", "generic_ribbon_purple"},
                                                             {"generic_box_bronze", "generic_ribbon_yellow"},
                                                             {"generic_box_grey", "generic_ribbon_blue"}};
    const bool isOnPodium = row.score.Position >= 1 && row.score.Position <= 3;
    // Place 2 takes entry 1, the blue box. Place 7, like any other off the podium, takes entry 3,
    // the grey one.
    const auto [box, ribbon] = gifts[isOnPodium ? row.score.Position - 1 : 3];
    _rewardBoxImage->sprite = engine::Asset<engine::Sprite>(box);
    _rewardRibbonImage->sprite = engine::Asset<engine::Sprite>(ribbon);
    _rewardBoxImage->color = _rewardRibbonImage->color = isOnPodium ? engine::Color{1, 1, 1, 1} : _outOfThreeTintColor;
    _rewardButton->Clicked.Add(this, &RankUiItem::OnRewardClicked);
}

void TeamLeaderboardItem::Show(const RankRow& row) {
    _badgePosition->SetPosition(row.score.Position);  // however far down
    _teamLogoView->Setup(row.score.Avatar);
    _flag->SetupCountry(row.score.Country);
}

}  // namespace Zelk
