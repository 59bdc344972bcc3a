#include "social/teams/TeamRewards.h"

#include "hud/wallet/IUIWalletManager.h"
#include "player/wallet/TransactionTag.h"

namespace Zelk {

bool PayTeamReward(IContext& context, const base::OrderedMap<std::string, int>& amounts, std::string family,
                   std::string item, const RewardMark& mark) {
    Transaction reward;
    reward.Earn(amounts).SetAnalyticsData("social", std::move(family), std::move(item)).AddTag(TransactionTag::Teams);
    if (!context.Resolve<Rewards>()->Grant(reward, mark)) return false;
    context.Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::Teams);
    return true;
}

}  // namespace Zelk
