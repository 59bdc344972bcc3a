/*
 * Turns movements of currencies and boosters into one kind of analytics event. Wallet transactions
 * arrive through the observer interface, once InitWallet has given the monitor to the wallet; used
 * boosters arrive as messages from the dispatcher. The two paths share no state.
 */
#include "app/monitors/CurrencyMonitors.h"

#include "app/monitors/AnalyticsPropertiesMonitor.h"
#include "core/analytics/events/CurrencyFlowEvent.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "player/wallet/WalletManager.h"

namespace Zelk {

SERVICE(AnalyticsWalletMonitor);
SERVICE(AnalyticsInventoryMonitor);

// The wallet stands over the player from here on, and tells the monitors first and last.
static void InitWallet(IContext& context) {
    context.Resolve<WalletManager>()->Init(context.Resolve<AnalyticsWalletMonitor>().Get(),
                                           context.Resolve<AnalyticsPropertiesMonitor>().Get());
}
GAME_HOOK(PlayerServicesMade, Wallet, InitWallet);

void AnalyticsWalletMonitor::TransactionMade(const Transaction& transaction) {
    // Debug transactions would distort the figures, and an event without a category could not be
    // told apart by its source.
    if (transaction.IsDebug || transaction.Category.empty()) return;
    const auto& balance = transaction.Balance;
    // One transaction can give several events: spending 100 of one currency and earning 5 of
    // another gives a "Spend" and an "Earn". Pointers keep the dictionaries from being copied.
    for (const auto& [movement, amounts] : {std::pair("Spend", &balance.SpentDictionary),
                                            {"Earn", &balance.EarnedDictionary},
                                            {"Buy", &balance.BoughtDictionary}}) {
        for (const auto& [currency, amount] : *amounts) {
            Analytics::LogEvent(CurrencyFlowEvent(transaction.Category, transaction.Family, transaction.Item, movement,
                                                  currency, amount));
        }
    }
}

void AnalyticsInventoryMonitor::InitializeByContext(IContext& context) {
    _messages = context.Resolve<MessageDispatcher>();
    _messages->AddListener(this, &AnalyticsInventoryMonitor::OnBoosterSpent);
}

void AnalyticsInventoryMonitor::OnBoosterSpent(const BoosterSpentEvent& spent) {
    // The level takes the place that the family has in a wallet event, and the amount is 1 since a
    // message stands for one booster.
    Analytics::LogEvent(CurrencyFlowEvent(spent.place, spent.levelUid, "1", "Spend", spent.booster, 1));
}

}  // namespace Zelk
