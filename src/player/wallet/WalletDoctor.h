#pragma once

#include "base/Object.h"
#include "player/wallet/Wallets.h"

namespace Zelk {

class Transaction;

// Takes reports of what went wrong on this device to the people who run the game.
class IClientIssues {
public:
    virtual ~IClientIssues() = default;
    virtual void Report(const std::string& text) = 0;
};

// Looks for a currency below 0, which no wallet prevents. Reports the first one it finds and then keeps silent. It
// repairs nothing.
class WalletDoctor {
public:
    explicit WalletDoctor(base::Ref<IClientIssues> issues) : _issues(std::move(issues)) {}
    // The transaction that was just made; null for the wallets as they were loaded.
    void AssessBalances(const Wallets& wallets, const Transaction* transaction);

private:
    void AssessBalance(const IWallet& wallet, const Transaction* transaction);
    base::Ref<IClientIssues> _issues;
    bool _alreadyFoundThisSession = false;
};

}  // namespace Zelk
