/*
 * Keeps spent, earned and bought amounts apart and works on each direction by itself; only the
 * delta brings them together.
 */
#include "player/wallet/Balance.h"

namespace Zelk {

void Balance::SetCurrency(const std::string& id, int64_t spent, int64_t earned, int64_t bought) {
    SpentDictionary[id] = spent;
    EarnedDictionary[id] = earned;
    BoughtDictionary[id] = bought;
}

// Looks only at ids with a spent entry. Spent 10, earned 3 and bought 5 give -2; a delta of
// exactly 0 is enough and is left out.
CurrencyDictionary Balance::GetInsufficient() const {
    CurrencyDictionary missing;
    for (const auto& [id, spent] : SpentDictionary) {
        int64_t delta = GetCurrencyDelta(id);
        if (delta < 0) missing[id] = delta;
    }
    return missing;
}

Balance& Balance::operator+=(const Balance& other) {
    SpentDictionary += other.SpentDictionary;
    EarnedDictionary += other.EarnedDictionary;
    BoughtDictionary += other.BoughtDictionary;
    return *this;
}

// Totals may go below 0 here, as nothing clamps them.
Balance& Balance::operator-=(const Balance& other) {
    SpentDictionary -= other.SpentDictionary;
    EarnedDictionary -= other.EarnedDictionary;
    BoughtDictionary -= other.BoughtDictionary;
    return *this;
}

std::string Balance::ToString() const {
    return "\nSpent:\n" + SpentDictionary.ToString() + "\nEarned:\n" + EarnedDictionary.ToString() + "\nBought:\n" +
           BoughtDictionary.ToString();
}

}  // namespace Zelk
