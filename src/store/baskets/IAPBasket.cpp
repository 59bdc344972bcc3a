/*
 * Works out what a basket owes at the moment Now from its purchase and claim stamps and the count
 * of gifts taken. The moments are turned into whole day numbers, so the turn of the day counts,
 * not the hours since the purchase.
 */
#include "store/baskets/IAPBasket.h"

#include "player/wallet/WalletCurrencies.h"

#include <algorithm>

namespace Zelk {

RewardDict IAPBasket::Reward() const { return RewardsUtility::RewardStringsToDict({Config->Reward}); }

RewardDict IAPBasket::RandomizedReward() const {
    return RewardsUtility::RewardStringsToDict({Config->RandomizedReward});
}

int IAPBasket::GetTotalCoins() const { return Reward()[WalletCurrencies::RegularCurrency] * GiftDays(); }

std::chrono::minutes IAPBasket::DayLength() { return std::chrono::minutes(Debug ? MinutesInDebugDay : 24 * 60); }

int64_t IAPBasket::TotalDays(base::Moment moment) { return moment.time_since_epoch() / DayLength(); }

int IAPBasket::DaysSincePurchase() const { return int(TotalDays(Now) - TotalDays(LastPurchase.value_or(Now))); }

// With a DurationInDays of 6, days 0 to 6 after the purchase can pay, 7 gifts in all. After a
// claim, days 0 to 5 are Claimed, but day 6 is NotPurchased, so the basket can be bought again at
// once.
BasketState IAPBasket::State() const {
    if (!LastPurchase || DaysSincePurchase() > DurationInDays() || GiftsTaken >= GiftDays())
        return BasketState::NotPurchased;
    // The >= also covers a claim stamped on a later day than Now, as after the clock went back.
    const bool isClaimedToday = LastClaim && TotalDays(*LastClaim) >= TotalDays(Now);
    if (!isClaimedToday) return BasketState::ReadyToClaim;
    return DaysSincePurchase() < DurationInDays() ? BasketState::Claimed : BasketState::NotPurchased;
}

int IAPBasket::GetNumberOfPassedDays() const {
    // A waiting gift counts as today's. On day 4 after the purchase, with 2 taken and one waiting,
    // the result is max(5, 3) = 5. With the clock two days before the purchase and 3 taken, the
    // last of them today, it is max(-1, 3) = 3.
    const int gifts = GiftsTaken + (State() == BasketState::ReadyToClaim);
    return std::clamp(std::max(DaysSincePurchase() + 1, gifts), 1, GiftDays());
}

int IAPBasket::GetRemainingNumberOfDays() const { return GiftDays() - GetNumberOfPassedDays(); }

double IAPBasket::GetRemainingTimeToDayRefresh() const {
    return std::chrono::duration<double>(DayLength() - Now.time_since_epoch() % DayLength()).count();
}

}  // namespace Zelk
