/*
 * Tests the four ids of CurrenciesUids in both wallets; the ids of resources are not looked at.
 * The first total below 0 ends the search for as long as this object lives.
 */
#include "player/wallet/WalletDoctor.h"

#include "player/wallet/Transaction.h"
#include "player/wallet/WalletCurrencies.h"

#include <fmt/format.h>

namespace Zelk {

void WalletDoctor::AssessBalances(const Wallets& wallets, const Transaction* transaction) {
    for (const auto& wallet : wallets.GetAllWallets()) AssessBalance(*wallet, transaction);
}

void WalletDoctor::AssessBalance(const IWallet& wallet, const Transaction* transaction) {
    for (std::string_view id : WalletCurrencies::CurrenciesUids) {
        // Tested inside the loop, so that a find in one wallet also ends the search in the next.
        if (_alreadyFoundThisSession) return;
        int64_t delta = wallet.Balance.GetCurrencyDelta(id);
        if (delta >= 0) continue;
        // Set even if nobody takes reports; later calls then return early as well.
        _alreadyFoundThisSession = true;
        if (!_issues) return;
        _issues->Report(fmt::format("For wallet {} currency {} has negative value {} Balance: {}\n"
                                    "Caught while making transaction: {}\n"
                                    "StackTrace: \n",
                                    base::ToText(wallet.Type), id, delta, wallet.Balance.ToString(),
                                    transaction ? transaction->ToString() : "initial wallet state"));
    }
}

}  // namespace Zelk
