#pragma once

#include <algorithm>
#include <functional>
#include <optional>

// For records that hold lists or maps whose order means nothing, as in the answers of servers. An absent list equals
// only another absent one.
namespace Zelk {

template <class Items>
bool SafeEqualsBasedOnItems(const std::optional<Items>& first, const std::optional<Items>& second) {
    if (!first || !second) return !first && !second;
    return std::is_permutation(first->begin(), first->end(), second->begin(), second->end());
}

// The same for all that are equal by the above.
template <class Items>
size_t HashBasedOnItems(const std::optional<Items>& items) {
    if (!items) return 0;
    auto scattered = []<class T>(const T& value) {
        const uint64_t hash = (std::hash<T>()(value) + 1) * 0x9E3779B97F4A7C15ull;
        return size_t(hash ^ hash >> 29);
    };
    size_t sum = 1;
    for (const auto& item : *items) {
        if constexpr (requires { item.second; }) {
            sum += scattered(scattered(item.first) * 31 + scattered(item.second));
        } else {
            sum += scattered(item);
        }
    }
    return sum;
}

}  // namespace Zelk
