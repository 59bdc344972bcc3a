#pragma once

#include "base/Enum.h"
#include "store/wheels/ProbWeightedList.h"

#include <string>

namespace Zelk {

struct GachaConfig;

ENUM(GachaType, FreeSpin = 0, OutOfMoves = 1);  // the first follows a purchase
// Other is a gift card for a friend.
ENUM(GachaPrizeType, None = 0, Regular = 1, Premium = 2, Booster = 4, Life = 8, Moves = 16, NoPrize = 32, Other = 64,
     All = 2147483647);

// What lies in one slot of a wheel.
struct Prize {
    GachaPrizeType Type = GachaPrizeType::None;
    int Value = 0;  // of a gift card: the coins that its sender gets
    int Weight = 0;
    std::string TypeData = {};  // a booster's uid
    std::string ExtraUid = {};  // the product on a gift card

    bool IsGiftCard() const { return !ExtraUid.empty(); }
    // What the winner himself has of it.
    Prize Kept() const { return IsGiftCard() ? Prize{GachaPrizeType::Regular, Value, Weight} : *this; }
    std::string CurrencyUid() const;  // empty for what is no coins, gems or booster
};
using PrizeList = ProbWeightedList<Prize>;

// One slot as the table has it, before its amount is drawn.
struct PrizeProbability {
    GachaPrizeType Type = GachaPrizeType::None;
    int Weight = 0, WinWeight = 0;  // only the second decides
    std::vector<int> Range = {};
    std::string TypeData = {}, ExtraUid = {};

    // In the order of the wheel's slots.
    static std::vector<PrizeProbability> AllOf(const GachaConfig& wheel);
    // Both ends of its range may come. 0 for what has no amount.
    int GetRandomValue(base::Random& random) const;
    // Coins come in round numbers: 567 is 560, 12345 is 12300.
    static int RoundedCoins(int coins);
};

// One row of the odds: all slots that hold the same.
struct PrizeOdds {
    Prize prize;
    int percent = 0;
};
std::vector<PrizeOdds> OddsOf(const PrizeList& prizes);

}  // namespace Zelk
