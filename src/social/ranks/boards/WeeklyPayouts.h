#pragma once
#include <vector>

#include "base/OrderedMap.h"

namespace Zelk {

struct BCPayoutRule;

// What each rank of the weekly tournament wins.
class WeeklyPayouts {
public:
    using Reward = base::OrderedMap<std::string, int>;

    // A rule for one rank beats any range, and of two ranges the first keeps the ranks that they share.
    void UpdateRewards(const std::vector<BCPayoutRule>& rules, int multiplier);
    Reward GetRewardFor(int rank) const;  // empty if it wins nothing
    int LastRewardedRank() const { return int(_rewards.size()); }

private:
    std::vector<Reward> _rewards;  // from rank 1 on
};

}  // namespace Zelk
