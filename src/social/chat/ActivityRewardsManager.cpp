/*
 * Rolls the dice for a coin reward and pays it through PayTeamReward, on the condition that fewer
 * than five rewards were noted within the last 86400 seconds.
 */
#include "social/chat/ActivityRewardsManager.h"

#include "core/time/TimeText.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "social/teams/TeamRewards.h"

namespace Zelk {

void ActivityRewardsManager::Roll(float chance, int minCoins, int maxCoins, const std::string& analyticsItem) {
    if (_dice.Range(0.0f, 1.0f) <= chance) TryToGiveReward(_dice.Range(minCoins, maxCoins + 1), analyticsItem);
}

bool ActivityRewardsManager::TryToGiveReward(int coins, const std::string& analyticsItem) {
    constexpr size_t dailyCap = 5;
    constexpr int capLengthInSeconds = 86400;
    return PayTeamReward(_context, {{"regular", coins}}, "activity_reward", analyticsItem, [this] {
        const auto now = double(ServerSeconds());
        auto& rewarded = _context.Resolve<IPlayerManager>()->Player()->PlayerDO().LastRewardedMessageTimestamps;
        // The window slides with the clock instead of starting anew at midnight: expired
        // timestamps go before the count, so five that remain refuse a sixth reward until the
        // oldest has run out.
        std::erase_if(rewarded, [now](double time) { return time + capLengthInSeconds < now; });
        if (rewarded.size() >= dailyCap) return false;
        rewarded.push_back(now);
        return true;
    });
}

}  // namespace Zelk
