#pragma once

#include "core/context/IContext.h"
#include "core/messages/MessageDispatcher.h"
#include "level/LevelMessages.h"
#include "player/wallet/IWalletTransactionObserver.h"

namespace Zelk {

// Tells analytics of every currency that comes or goes.
class AnalyticsWalletMonitor : public base::Service, public IWalletTransactionObserver {
public:
    void TransactionMade(const Transaction& transaction) override;
    bool IgnoreVisualTransactions() const override { return true; }
};

// … and of every booster that is used.
class AnalyticsInventoryMonitor : public base::Service, public IContextInitializable, public IContextReleasable {
public:
    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext&) override { _messages->Unsubscribe(this); }

private:
    void OnBoosterSpent(const BoosterSpentEvent& spent);

    base::Ref<MessageDispatcher> _messages;
};

}  // namespace Zelk
