/*
 * Shows one prize as an icon with an amount, taken either from a milestone or from a currency and
 * a count. Both Show overloads begin with LazyInit, because they rely on the interfaces that
 * InitWithContextInternal looks up. Either interface may be absent, and the text then stays empty
 * or falls back to a plain amount.
 */
#include "events/collect/bar/MilestoneRewardView.h"

#include "core/text/ILocalizationManager.h"
#include "core/text/TextUtility.h"
#include "player/RewardsAmountStringFormatDefinitions.h"
#include "ui/views/IPlayerFacts.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

DESCRIBE(MilestoneRewardView, BASE(ContextedUiBehaviour), FIELD(_rewardIcon), FIELD(_rewardAmount));

void MilestoneRewardView::InitWithContextInternal(IContext& context) {
    _player = context.Find<IPlayerFacts>();
    _localization = context.Find<ILocalizationManager>();
}

void MilestoneRewardView::Show(const GameEventMilestone& milestone) {
    LazyInit();
    const std::string number = std::to_string(milestone.RewardNumber());
    _rewardIcon->sprite = CurrencyIcon(milestone.RewardSpriteName());
    // Cleared first, so that a gift box, or a view without localization, keeps no amount from an
    // earlier milestone.
    _rewardAmount->text = "";
    if (milestone.IsGiftBoxReward() || !_localization) return;
    _rewardAmount->text = RewardsAmountStringFormatDefinitions::LocalizeCurrencyCount(milestone.RewardUid(), number,
                                                                                      *_localization, true, false);
}

void MilestoneRewardView::Show(const std::string& currencyUid, int amount) {
    LazyInit();
    _rewardIcon->sprite = CurrencyIcon(currencyUid);
    _rewardAmount->text = _player ? _player->RewardText(currencyUid, amount) : ToCurrency(amount);
}

}  // namespace Zelk
