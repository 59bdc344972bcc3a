#include "app/monitors/CurrencyMonitors.h"

#include "app/monitors/AnalyticsPropertiesMonitor.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "player/wallet/WalletManager.h"

#include <algorithm>
#include <cstdint>

namespace Zelk {

SERVICE(AnalyticsWalletMonitor);
SERVICE(AnalyticsInventoryMonitor);

// The wallet stands over the player from here on, and tells the monitors first and last.
static void InitWallet(IContext& context) {
    context.Resolve<WalletManager>()->Init(context.Resolve<AnalyticsWalletMonitor>().Get(),
                                           context.Resolve<AnalyticsPropertiesMonitor>().Get());
}
GAME_HOOK(PlayerServicesMade, 10, InitWallet);

namespace {

// What a flow is about: all five texts, and an amount that fits in 32 bits.
void LogFlow(IAnalytics& analytics, const std::string& category, const std::string& family, const std::string& item,
             const char* movement, const std::string& currency, int64_t amount) {
    const int64_t size = amount == INT64_MIN ? INT64_MAX : std::abs(amount);
    analytics.LogEvent("currency_flow", {{"category", category},
                                         {"family", family},
                                         {"item", item},
                                         {"currency_movement", movement},
                                         {"currency_name", currency},
                                         {"currency_amount", std::to_string(std::min<int64_t>(size, INT32_MAX))}});
}

}  // namespace

void AnalyticsWalletMonitor::TransactionMade(const Transaction& transaction) {
    if (transaction.IsDebug || transaction.Category.empty()) return;
    const auto& balance = transaction.Balance;
    for (const auto& [movement, amounts] : {std::pair("Spend", &balance.SpentDictionary),
                                            {"Earn", &balance.EarnedDictionary},
                                            {"Buy", &balance.BoughtDictionary}}) {
        for (const auto& [currency, amount] : *amounts) {
            LogFlow(*_analytics, transaction.Category, transaction.Family, transaction.Item, movement, currency,
                    amount);
        }
    }
}

void AnalyticsInventoryMonitor::InitializeByContext(IContext& context) {
    _analytics = context.Resolve<IAnalytics>();
    _messages = context.Resolve<MessageDispatcher>();
    _messages->AddListener(this, &AnalyticsInventoryMonitor::OnBoosterSpent);
}

void AnalyticsInventoryMonitor::OnBoosterSpent(const BoosterSpentEvent& spent) {
    LogFlow(*_analytics, spent.place, spent.levelUid, "1", "Spend", spent.booster, 1);
}

}  // namespace Zelk
