/*
 * Turns the backend's payout rules into a table with one reward per rank, where index 0 is rank 1.
 * UpdateRewards rebuilds the whole table, and GetRewardFor reads it.
 */
#include "social/ranks/boards/WeeklyPayouts.h"

#include "core/log/BDebug.h"
#include "protocol/backend/Leaderboards.h"

namespace Zelk {

void WeeklyPayouts::UpdateRewards(const std::vector<BCPayoutRule>& rules, int multiplier) {
    constexpr int mostRanks = 10'000;  // the rules come from outside
    _rewards.clear();
    for (const BCPayoutRule& rule : rules) {
        if (!rule.Rank || !rule.Reward) {
            BDebug::LogError(LogCat::General,
                             "One of the {} objects in payout rules is null which is not supposed to happen",
                             rule.Rank ? "reward" : "rank");
            continue;
        }
        Reward reward;
        for (const auto& [uid, amount] : rule.Reward->GetRewards()) {
            // Multiplied in 64 bits and capped at INT_MAX. Amounts below 1 are left out, so a
            // reward can end up empty.
            if (amount > 0) reward[uid] = int(std::min<int64_t>(int64_t(amount) * multiplier, INT_MAX));
        }
        const bool isOneRank = rule.Rank->RankAbs > 0;
        const int last = isOneRank ? rule.Rank->RankAbs : rule.Rank->RankUpTo;
        if (last < 1 || last > mostRanks) continue;
        if (last > LastRewardedRank()) _rewards.resize(size_t(last));
        // With "up to 3" before "up to 10", ranks 1 to 3 keep the first reward and 4 to 10 get the
        // second.
        for (int rank = isOneRank ? last : 1; rank <= last; rank++) {
            if (isOneRank || _rewards[rank - 1].empty()) _rewards[rank - 1] = reward;
        }
    }
}

WeeklyPayouts::Reward WeeklyPayouts::GetRewardFor(int rank) const {
    return rank >= 1 && rank <= LastRewardedRank() ? _rewards[rank - 1] : Reward();
}

}  // namespace Zelk
