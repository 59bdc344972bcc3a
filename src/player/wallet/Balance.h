#pragma once

#include "player/wallet/CurrencyDictionary.h"

namespace Zelk {

// Running totals in three directions. What is there now always follows from them: earned + bought - spent.
struct Balance {
    CurrencyDictionary SpentDictionary;
    CurrencyDictionary EarnedDictionary;
    CurrencyDictionary BoughtDictionary;

    void SetCurrency(const std::string& id, int64_t spent, int64_t earned, int64_t bought);
    int64_t GetSpent(std::string_view id) const { return SpentDictionary.Amount(id); }
    int64_t GetEarned(std::string_view id) const { return EarnedDictionary.Amount(id); }
    int64_t GetBought(std::string_view id) const { return BoughtDictionary.Amount(id); }

    int64_t GetCurrencyDelta(std::string_view id) const {
        return SubtractAmounts(AddAmounts(GetEarned(id), GetBought(id)), GetSpent(id));
    }
    CurrencyDictionary GetCurrenciesDelta() const { return EarnedDictionary + BoughtDictionary - SpentDictionary; }
    // What is spent without being there, as negative amounts.
    CurrencyDictionary GetInsufficient() const;

    Balance& operator+=(const Balance& other);
    friend Balance operator+(Balance left, const Balance& right) { return left += right; }
    Balance& operator-=(const Balance& other);
    friend Balance operator-(Balance left, const Balance& right) { return left -= right; }
    void Clear() { *this = {}; }
    std::string ToString() const;
};

}  // namespace Zelk
