#pragma once

#include "base/OrderedMap.h"

#include <cstdint>

namespace Zelk {

// Stops at the ends of the range: a save may hold any number.
inline int64_t AddAmounts(int64_t a, int64_t b) {
    int64_t sum;
    if (__builtin_add_overflow(a, b, &sum)) return a < 0 ? INT64_MIN : INT64_MAX;
    return sum;
}
inline int64_t SubtractAmounts(int64_t a, int64_t b) {
    int64_t difference;
    if (__builtin_sub_overflow(a, b, &difference)) return a < 0 ? INT64_MIN : INT64_MAX;
    return difference;
}

// Amounts by currency, booster or item id, in the order in which the ids came. No amount is ever held back at 0.
class CurrencyDictionary : public base::OrderedMap<std::string, int64_t> {
public:
    using OrderedMap::OrderedMap;

    int64_t Amount(std::string_view id) const {
        const int64_t* amount = Find(id);
        return amount ? *amount : 0;
    }
    CurrencyDictionary& operator+=(const CurrencyDictionary& other);
    CurrencyDictionary& operator-=(const CurrencyDictionary& other);
    friend CurrencyDictionary operator+(CurrencyDictionary left, const CurrencyDictionary& right) {
        return left += right;
    }
    friend CurrencyDictionary operator-(CurrencyDictionary left, const CurrencyDictionary& right) {
        return left -= right;
    }

    CurrencyDictionary operator-() const { return CurrencyDictionary() - *this; }

    bool ContainsIncome() const;  // at least one amount above 0
    std::string ToString() const;
};

}  // namespace Zelk
