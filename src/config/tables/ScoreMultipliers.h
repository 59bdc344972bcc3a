#pragma once

#include "base/OrderedMap.h"

namespace Zelk {

using ScoreMultipliers = base::OrderedMap<int, int>;  // by the wins in a row from which each holds

// That of the longest streak that is reached, else that of the shortest; 1 without any.
inline int GetScoreMultiplier(int winStreak, const ScoreMultipliers& multipliers) {
    const std::pair<const int*, int> none{nullptr, 1};
    auto reached = none, shortest = none;
    for (const auto& [wins, multiplier] : multipliers) {
        if (wins <= winStreak && (!reached.first || wins > *reached.first)) reached = {&wins, multiplier};
        if (!shortest.first || wins < *shortest.first) shortest = {&wins, multiplier};
    }
    return reached.first ? reached.second : shortest.second;
}

}  // namespace Zelk
