#pragma once

#include "base/Event.h"
#include "player/wallet/IWalletTransactionObserver.h"

namespace Zelk {

// What the player has already, but has not seen arrive: the visible changes by tag, until some screen animates them.
// Counters show the amount less what waits here.
class TransactionsDeltaPool : public base::Object, public IWalletTransactionObserver {
public:
    void TransactionMade(const Transaction& transaction) override { AddDelta(transaction.ToDelta()); }
    bool IgnoreVisualTransactions() const override { return false; }

    void AddDelta(const TransactionDelta& delta);  // a hidden one is dropped
    TransactionDelta GetAllDeltasWithTag(const std::string& tag) const;
    TransactionDelta GetAllDeltas() const;              // only its amounts mean something
    int64_t GetPendingGain(std::string_view id) const;  // what is spent does not count
    const std::string* GetOldestTag() const { return _pool.empty() ? nullptr : &_pool.begin()->first; }
    void RemoveDeltasWithTag(const std::string& tag) { _pool.erase(tag); }

    base::Event<const TransactionDelta&> DeltaAdded;

private:
    base::OrderedMap<std::string, std::vector<TransactionDelta>> _pool;
};

}  // namespace Zelk
