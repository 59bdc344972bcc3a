#pragma once

#include "base/Random.h"

#include <fmt/core.h>

#include <algorithm>
#include <functional>
#include <string>

namespace Zelk {

// One of the numbers from min to max, both included, each as likely as its weight in whole hundredths. If none of them
// weighs anything, `onError` is told and the number is any from min to below max.
template <class WeightsByNumber>
int GetRandomWeightedNumber(int min, int max, const WeightsByNumber& weights,
                            const std::function<void(const std::string&)>& onError = {},
                            base::Random& random = base::Random::Shared()) {
    const auto lotsOf = [&](int number, float weight) {
        constexpr float heaviest = 10000;  // so that a mistyped weight cannot overflow the sum
        return number >= min && number <= max && weight > 0 ? int(std::min(weight, heaviest) * 100) : 0;
    };
    int lots = 0;
    for (const auto& [number, weight] : weights) lots += lotsOf(number, weight);
    int drawn = random.Range(0, lots);
    for (const auto& [number, weight] : weights) {
        drawn -= lotsOf(number, weight);
        if (drawn < 0) return number;
    }
    if (onError) onError(fmt::format("Weights numbers are out of range [{}, {}]", min, max));
    return random.Range(min, max);
}

}  // namespace Zelk
