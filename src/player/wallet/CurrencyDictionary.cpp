/*
 * Does arithmetic on amounts id by id, with sums that stop at the ends of the range instead of
 * wrapping.
 */
#include "player/wallet/CurrencyDictionary.h"

#include <algorithm>

namespace Zelk {

CurrencyDictionary& CurrencyDictionary::operator+=(const CurrencyDictionary& other) {
    for (const auto& [id, amount] : other) {
        // An id that is new here starts from 0.
        int64_t& sum = (*this)[id];
        sum = AddAmounts(sum, amount);
    }
    return *this;
}

CurrencyDictionary& CurrencyDictionary::operator-=(const CurrencyDictionary& other) {
    for (const auto& [id, amount] : other) {
        // An id found only on the right ends up negative: nothing minus 5 is -5, which is how the
        // unary minus works.
        int64_t& difference = (*this)[id];
        difference = SubtractAmounts(difference, amount);
    }
    return *this;
}

bool CurrencyDictionary::ContainsIncome() const {
    return std::any_of(begin(), end(), [](const auto& entry) { return entry.second > 0; });
}

std::string CurrencyDictionary::ToString() const {
    std::string text;
    for (const auto& [id, amount] : *this) text += id + ":" + std::to_string(amount) + " ";
    return text;
}

}  // namespace Zelk
