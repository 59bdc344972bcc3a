#include "player/wallet/TransactionsDeltaPool.h"

#include "core/log/BDebug.h"

namespace Zelk {

void TransactionsDeltaPool::AddDelta(const TransactionDelta& delta) {
    if (delta.IsHidden) return;
    if (delta.Tag.empty()) {
        BDebug::LogError(LogCat::Wallet,
                         "Transaction tag is empty, that should not be the case for non hidden trasactions");
    }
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

}  // namespace Zelk
