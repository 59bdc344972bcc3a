#pragma once

#include "base/Clock.h"
#include "base/Enum.h"
#include "config/tables/Shop.h"
#include "core/formats/RewardsUtility.h"

namespace Zelk {

ENUM(BasketState, NotPurchased, ReadyToClaim, Claimed);

// A basket as it stands at one moment; ask IAPBasketManager again for a later one. It pays on the day of its purchase
// and on each of the DurationInDays that follow, by UTC. A day that is missed is lost. A clock that stands before the
// purchase costs no day: its gifts are counted, so that going back and forth brings none that was not bought.
class IAPBasket {
public:
    static constexpr int MinutesInDebugDay = 5;
    static inline bool Debug = false;  // for testers: short days

    std::shared_ptr<const IAPBasketConfig> Config;
    std::optional<base::Moment> LastPurchase, LastClaim;
    base::Moment Now;
    int GiftsTaken = 0;

    const std::string& Uid() const { return Config->Uid; }
    int DurationInDays() const { return Config->DaysDuration; }
    int BasketCategory() const { return Config->Order - 1; }
    RewardDict Reward() const;            // of each day
    RewardDict RandomizedReward() const;  // one of these comes with it
    int GetTotalCoins() const;

    BasketState State() const;
    int GiftDays() const { return DurationInDays() + 1; }  // the day of the purchase is the first
    int GetNumberOfPassedDays() const;                     // which of them today is
    int GetRemainingNumberOfDays() const;                  // after today
    double GetRemainingTimeToDayRefresh() const;           // in seconds

private:
    static std::chrono::minutes DayLength();
    static int64_t TotalDays(base::Moment moment);
    int DaysSincePurchase() const;
};

}  // namespace Zelk
