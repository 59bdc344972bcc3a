/*
 * Works out what a purchase gives to team mates, and pays rewards for deeds in the team through
 * Rewards, under the Teams tag.
 */
#include "social/teams/TeamRewards.h"

#include "config/IConfig.h"
#include "config/tables/Store.h"
#include "core/formats/RewardsUtility.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/wallet/TransactionTag.h"

namespace Zelk {

base::OrderedMap<std::string, int> SharedRewardOf(const IConfig& config, const std::string& productUid) {
    const auto product = config.Get<IAPStoreMarketItemConfig>(productUid);
    const bool hasItsOwn = product && !product->SocialSharedReward.empty();
    // A product that is unknown, or has no reward of its own, gives 25 of "regular".
    return RewardsUtility::RewardStringsToDict({hasItsOwn ? product->SocialSharedReward : "regular=25"});
}

bool PayTeamReward(IContext& context, const base::OrderedMap<std::string, int>& amounts, std::string family,
                   std::string item, const RewardMark& mark) {
    Transaction reward;
    reward.Earn(amounts).SetAnalyticsData("social", std::move(family), std::move(item)).AddTag(TransactionTag::Teams);
    // If the grant is turned down, nothing flies to the wallet and the caller gets false.
    if (!context.Resolve<Rewards>()->Grant(reward, mark)) return false;
    context.Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::Teams);
    return true;
}

}  // namespace Zelk
