#pragma once

#include "core/analytics/Analytics.h"

namespace Zelk {

// `movement` is "Spend", "Earn" or "Buy". What passes through the wallet is reported by the wallet's monitor, from the
// transaction's SetAnalyticsData; features log only what does not, such as cards.
BaseEvent CurrencyFlowEvent(std::string_view category, std::string_view family, std::string_view item,
                            std::string_view movement, std::string_view currencyName, int64_t currencyAmount);

// The families that are computed.
namespace CurrencyFlow {
// Of a store item, by its Type and Uid.
const char* GetTypeFromIapConfig(int type, std::string_view uid);
// Of the daily trivia: "3X".
std::string GetFromStreak(int streak);
}  // namespace CurrencyFlow

}  // namespace Zelk
