/*
 * Collects the visible changes in lists by tag and adds them up on request. The sums are made anew
 * from the lists each time, so removing a tag needs no other bookkeeping.
 */
#include "player/wallet/TransactionsDeltaPool.h"

#include "core/log/BDebug.h"

namespace Zelk {

void TransactionsDeltaPool::AddDelta(const TransactionDelta& delta) {
    if (delta.IsHidden) return;
    if (delta.Tag.empty()) {
        BDebug::LogError(LogCat::Wallet,
                         "Transaction tag is empty, that should not be the case for non hidden trasactions");
    }
    // An empty tag is stored too, as a group like the others. This comes before the event, so that
    // a listener already finds the delta here.
    _pool[delta.Tag].push_back(delta);
    DeltaAdded.Guarded(delta);
}

TransactionDelta TransactionsDeltaPool::GetAllDeltasWithTag(const std::string& tag) const {
    TransactionDelta sum{.Tag = tag};
    if (const auto* deltas = _pool.Find(tag)) {
        for (const TransactionDelta& delta : *deltas) sum.AddOther(delta);
    }
    return sum;
}

TransactionDelta TransactionsDeltaPool::GetAllDeltas() const {
    TransactionDelta sum;
    for (const auto& [tag, deltas] : _pool) sum.AddOther(GetAllDeltasWithTag(tag));
    return sum;
}

int64_t TransactionsDeltaPool::GetPendingGain(std::string_view id) const {
    int64_t sum = 0;
    for (const auto& [tag, deltas] : _pool) {
        // Cut off at 0 per delta, not per sum: +50 and -30 give 50, not 20.
        for (const auto& delta : deltas) sum = AddAmounts(sum, std::max<int64_t>(delta.CurrenciesDelta.Amount(id), 0));
    }
    return sum;
}

}  // namespace Zelk
