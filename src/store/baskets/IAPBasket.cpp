#include "store/baskets/IAPBasket.h"

#include "player/wallet/WalletCurrencies.h"

#include <algorithm>

namespace Zelk {

RewardDict IAPBasket::Reward() const { return RewardsUtility::RewardStringsToDict({Config->Reward}); }

RewardDict IAPBasket::RandomizedReward() const {
    return RewardsUtility::RewardStringsToDict({Config->RandomizedReward});
}

int IAPBasket::GetTotalCoins() const { return Reward()[WalletCurrencies::RegularCurrency] * DurationInDays(); }

std::chrono::minutes IAPBasket::DayLength() { return std::chrono::minutes(Debug ? MinutesInDebugDay : 24 * 60); }

int64_t IAPBasket::TotalDays(base::Moment moment) { return moment.time_since_epoch() / DayLength(); }

int IAPBasket::DaysSincePurchase() const { return int(TotalDays(Now) - TotalDays(LastPurchase.value_or(Now))); }

BasketState IAPBasket::State() const {
    if (!LastPurchase || DaysSincePurchase() > DurationInDays()) return BasketState::NotPurchased;
    if (DaysSincePurchase() < 0) return BasketState::Claimed;  // until the clock is right again
    // A claim from before the purchase belongs to the last basket.
    const bool isClaimedToday = LastClaim && *LastClaim >= *LastPurchase && TotalDays(*LastClaim) == TotalDays(Now);
    if (!isClaimedToday) return BasketState::ReadyToClaim;
    return DaysSincePurchase() < DurationInDays() ? BasketState::Claimed : BasketState::NotPurchased;
}

int IAPBasket::GetNumberOfPassedDays() const {
    return std::max(1, std::min(DaysSincePurchase() + 1, DurationInDays()));
}

int IAPBasket::GetRemainingNumberOfDays() const { return DurationInDays() - std::max(0, DaysSincePurchase()); }

double IAPBasket::GetRemainingTimeToDayRefresh() const {
    return std::chrono::duration<double>(DayLength() - Now.time_since_epoch() % DayLength()).count();
}

}  // namespace Zelk
