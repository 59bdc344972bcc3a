#pragma once

#include "player/wallet/IWalletTransactionObserver.h"
#include "player/wallet/TransactionsDeltaPool.h"
#include "player/wallet/Wallets.h"

namespace Zelk {

// Everything that the player can count: what there is, and the one way to change it. Amounts of ids that lie in no
// wallet, such as boosters, go to the inventory with the same transaction.
class IWalletManager {
public:
    virtual ~IWalletManager() = default;

    // Both are replaced with the player: ask each time.
    virtual Wallets& Balance() const = 0;
    virtual Zelk::TransactionsDeltaPool& TransactionsDeltaPool() const = 0;

    // Makes it and returns true, or changes nothing. Only for what lies in wallets: the inventory spends its own.
    bool TryToMakeTransaction(const Transaction& transaction);
    bool CanMakeTransaction(const Transaction& transaction) const {
        return GetInsufficientForTransaction(transaction).empty();
    }
    // What the player lacks for it, as negative amounts. A currency that is below 0 already always counts.
    CurrencyDictionary GetInsufficientForTransaction(const Transaction& transaction) const;

    // Makes it whether the player can afford it or not.
    virtual void MakeTransaction(const Transaction& transaction) = 0;
    // Only shows it: for amounts that are kept elsewhere, such as the score of an event.
    virtual void MakeOnlyVisualTransaction(const Transaction& transaction) = 0;
    // True for those who hear from the inventory while only a part of the amounts has arrived.
    virtual bool IsMakingTransaction() const { return false; }

    // The server's count of these coins replaces ours; 0 says nothing.
    virtual void SetVipCoins(int64_t coins) = 0;

    virtual void SubscribeToTransactions(IWalletTransactionObserver* observer) = 0;
    virtual void UnsubscribeToTransactions(IWalletTransactionObserver* observer) = 0;
};

}  // namespace Zelk
