/*
 * Splits the delta waiting under a tag into the wanted share and a rest. The pool is emptied of
 * that tag and gets the share back alone before the flight is asked for; the rest returns
 * afterwards.
 */
#include "hud/wallet/VisualizeShare.h"

#include "hud/wallet/IUIWalletManager.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionsDeltaPool.h"

namespace Zelk {

base::Async<> VisualizeShareOfTag(IContext& context, const std::string& tag, const CurrencyDictionary& share) {
    TransactionsDeltaPool& pool = context.Resolve<IWalletManager>()->TransactionsDeltaPool();
    TransactionDelta others = pool.GetAllDeltasWithTag(tag);
    TransactionDelta own = others;
    own.CurrenciesDelta.clear();
    // No more is taken than waits: 50 wanted with 30 waiting gives 30, and leaves a rest of 0.
    for (const auto& [uid, amount] : share)
        own.CurrenciesDelta[uid] = std::min(amount, others.CurrenciesDelta.Amount(uid));
    others.CurrenciesDelta -= own.CurrenciesDelta;
    pool.RemoveDeltasWithTag(tag);
    if (own.CurrenciesDelta.ContainsIncome()) pool.AddDelta(own);
    auto flight = context.Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(tag);
    if (others.CurrenciesDelta.ContainsIncome()) pool.AddDelta(others);
    return flight;
}

}  // namespace Zelk
