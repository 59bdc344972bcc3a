#include "player/wallet/Balance.h"

namespace Zelk {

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

std::string Balance::ToString() const {
    return "\nSpent:\n" + SpentDictionary.ToString() + "\nEarned:\n" + EarnedDictionary.ToString() + "\nBought:\n" +
           BoughtDictionary.ToString();
}

}  // namespace Zelk
