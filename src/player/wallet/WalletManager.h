/*
 * Carries out transactions on the current player's wallets. The wallet totals change first, what
 * no wallet holds goes to the inventory, then the doctor looks for negative totals, and last the
 * observers are told in the order of their list. Init must come before the first use of the
 * balance or the pool.
 */
#pragma once

#include "core/context/IContext.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/WalletDoctor.h"

#include <deque>

namespace Zelk {

class IPlayerManager;

class WalletManager : public base::Service, public IWalletManager, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // Builds the wallets over the current player; again whenever another record becomes the player's. The observers
    // named here and the player manager, which saves, move behind those that are there already.
    void Init(IWalletTransactionObserver* analyticsWalletMonitor = nullptr,
              IWalletTransactionObserver* analyticsPropertiesMonitor = nullptr);
    // Forgets the observers and their pending notices but keeps the wallets and the pool. The pool
    // hears nothing more until it is added again, as Init does.
    void Restart();

    Wallets& Balance() const override { return *Ready(_wallets); }
    Zelk::TransactionsDeltaPool& TransactionsDeltaPool() const override { return *Ready(_deltaPool); }
    void MakeTransaction(const Transaction& transaction) override;
    void MakeOnlyVisualTransaction(const Transaction& transaction) override { SendToObservers(transaction, true); }
    // True while the inventory is being given its share, but no longer when the observers are
    // told.
    bool IsMakingTransaction() const override { return _unfinishedTransactions > 0; }
    void SetVipCoins(int64_t coins) override;
    void SubscribeToTransactions(IWalletTransactionObserver* observer) override;
    void UnsubscribeToTransactions(IWalletTransactionObserver* observer) override;

private:
    struct Notice {
        base::Ref<IWalletTransactionObserver> observer;
        // Borrowed from the caller. It stays valid because SendToObservers empties the queue
        // before it returns.
        const Transaction* transaction;
    };

    template <class T>
    static const T& Ready(const T& part) {
        if (!part) throw base::BadCall("there is no player yet whose wallet this could be");
        return part;
    }
    void GiveToInventory(const Zelk::Balance& amounts);
    void MoveToEnd(IWalletTransactionObserver* observer);
    void SendToObservers(const Transaction& transaction, bool isOnlyVisual);

    base::Ref<IPlayerManager> _playerManager;
    base::Ref<IClientIssues> _issues;
    // Shared, so that MakeTransaction can hold on to the old wallets if an observer causes another
    // Init meanwhile.
    std::shared_ptr<Wallets> _wallets;
    std::shared_ptr<Zelk::TransactionsDeltaPool> _deltaPool;
    std::shared_ptr<WalletDoctor> _doctor;
    std::vector<base::Ref<IWalletTransactionObserver>> _observers;
    std::deque<Notice> _notices;  // who has yet to hear of what
    int _unfinishedTransactions = 0;
};

}  // namespace Zelk
