/*
 * Shows one place's physical prize, or hides its whole object if the reward has none, and reports
 * which, so that the caller can fit its panel.
 */
#include "events/competition/modals/LeagueTopRewardItem.h"

#include "events/competition/CompetitionArt.h"
#include "events/competition/CompetitionRewardsContainer.h"

namespace Zelk {

DESCRIBE(LeagueTopRewardItem, BASE(engine::Component), FIELD(_rewardImage), FIELD(_rewardTitle),
         FIELD(_rewardSubtitle));

bool LeagueTopRewardItem::Setup(const CompetitionArt& art, int place, const RewardDict& reward) {
    const bool hasPrize = !PhysicalPrizeIn(reward).empty();
    // Set both ways, so an item hidden by an earlier Setup comes back.
    Owner().SetActive(hasPrize);
    if (!hasPrize) return false;
    // Place 1 takes the sprite "place1_reward".
    _rewardImage->sprite = art.Sprite(fmt::format("place{}_reward", place));
    _rewardTitle->SetTextId(art.PlaceRewardText(place, "TITLE"));
    if (_rewardSubtitle) _rewardSubtitle->SetTextId(art.PlaceRewardText(place, "SUBTITLE"));
    return true;
}

}  // namespace Zelk
