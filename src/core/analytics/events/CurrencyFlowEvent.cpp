/*
 * Builds the event for currency gained or spent, and names the families that are computed rather
 * than given.
 */
#include "core/analytics/events/CurrencyFlowEvent.h"

#include <algorithm>
#include <cstdlib>

namespace Zelk {

// An amount of -3000000000 is clamped to -2147483647 and sent as 2147483647. The lower bound is
// -INT32_MAX because the absolute value of INT32_MIN would not fit 32 bits.
BaseEvent CurrencyFlowEvent(std::string_view category, std::string_view family, std::string_view item,
                            std::string_view movement, std::string_view currencyName, int64_t currencyAmount) {
    // The services take 32 bits, and the movement tells the direction.
    const int64_t amount = std::abs(std::clamp<int64_t>(currencyAmount, -INT32_MAX, INT32_MAX));
    return {"currency_flow",
            {{"category", category},
             {"family", family},
             {"item", item},
             {"currency_movement", movement},
             {"currency_name", currencyName},
             {"currency_amount", amount}}};
}

// Only a bundle's uid is looked at, "basket" before "endlesstreasure"; other bundles and unknown
// types are a "pack".
const char* CurrencyFlow::GetTypeFromIapConfig(int type, std::string_view uid) {
    constexpr int coins = 0, gems = 1, bundle = 2;
    if (type == coins) return "coins";
    if (type == gems) return "gems";
    if (type == bundle && uid.find("basket") != uid.npos) return "basket";
    if (type == bundle && uid.find("endlesstreasure") != uid.npos) return "endless_treasure";
    return "pack";
}

std::string CurrencyFlow::GetFromStreak(int streak) { return std::to_string(streak) + "X"; }

}  // namespace Zelk
