#pragma once

#include "player/wallet/Transaction.h"

namespace Zelk {

// Hears of every transaction once, after it was made, in the order in which the observers came.
class IWalletTransactionObserver {
public:
    virtual ~IWalletTransactionObserver() = default;
    virtual void TransactionMade(const Transaction& transaction) = 0;
    // True: not told of what is only shown.
    virtual bool IgnoreVisualTransactions() const = 0;
};

}  // namespace Zelk
