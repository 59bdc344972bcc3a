#pragma once

#include "player/wallet/CurrencyDictionary.h"

namespace Zelk {

// Running totals in three directions. What is there now always follows from them: earned + bought - spent.
struct Balance {
    CurrencyDictionary SpentDictionary;
    CurrencyDictionary EarnedDictionary;
    CurrencyDictionary BoughtDictionary;

    int64_t GetCurrencyDelta(std::string_view id) const {
        return SubtractAmounts(AddAmounts(EarnedDictionary.Amount(id), BoughtDictionary.Amount(id)),
                               SpentDictionary.Amount(id));
    }
    CurrencyDictionary GetCurrenciesDelta() const { return EarnedDictionary + BoughtDictionary - SpentDictionary; }
    // What is spent without being there, as negative amounts.
    CurrencyDictionary GetInsufficient() const;

    Balance& operator+=(const Balance& other);
    friend Balance operator+(Balance left, const Balance& right) { return left += right; }
    void Clear() { *this = {}; }
    std::string ToString() const;
};

}  // namespace Zelk
