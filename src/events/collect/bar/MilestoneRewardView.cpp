#include "events/collect/bar/MilestoneRewardView.h"

#include "ui/views/IPlayerFacts.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

DESCRIBE(MilestoneRewardView, BASE(ContextedUiBehaviour), FIELD(_rewardIcon), FIELD(_rewardAmount));

void MilestoneRewardView::InitWithContextInternal(IContext& context) { _player = context.Find<IPlayerFacts>(); }

void MilestoneRewardView::Show(const GameEventMilestone& milestone) {
    Show(milestone.RewardUid(), milestone.RewardNumber());
    _rewardIcon->sprite = CurrencyIcon(milestone.RewardSpriteName());
    if (milestone.IsGiftBoxReward()) _rewardAmount->text = "";
}

void MilestoneRewardView::Show(const std::string& currencyUid, int amount) {
    LazyInit();
    _rewardIcon->sprite = CurrencyIcon(currencyUid);
    _rewardAmount->text = _player ? _player->RewardText(currencyUid, amount) : std::to_string(amount);
}

}  // namespace Zelk
