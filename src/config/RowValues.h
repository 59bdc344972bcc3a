#pragma once

#include "base/Days.h"
#include "config/tables/Records.h"

#include <algorithm>

namespace Zelk {

// Whether amounts by name, as rows give them, pay anything at all.
bool IsValidReward(const auto& amounts) {
    return std::ranges::any_of(amounts, [](const auto& amount) { return amount.second > 0; });
}

// The day as rows write it.
inline PBConfig::DayMonthYear ToDayMonthYear(base::Day day) {
    const std::chrono::year_month_day date(day);
    return {int(unsigned(date.day())), int(unsigned(date.month())), int(date.year())};
}

}  // namespace Zelk
