/*
 * Flattens the slot tables of a wheel into options, draws the amount of an option, and sums a
 * finished prize list into rows of odds. AllOf walks the sets and their slots in table order;
 * GetRandomValue turns the range of one option into a number, rounded where it means coins. OddsOf
 * starts from a list of prizes, whose weights it adds up.
 */
#include "store/wheels/Prize.h"

#include "config/tables/Store.h"

#include <cmath>

namespace Zelk {

std::string Prize::CurrencyUid() const {
    if (Type == GachaPrizeType::Regular) return "regular";
    if (Type == GachaPrizeType::Premium) return "premium";
    return Type == GachaPrizeType::Booster ? TypeData : "";
}

// A list that is too short and a negative number both read as 0, so callers need not check the
// size first.
static int NumberAt(const std::vector<int>& numbers, size_t index) {
    return index < numbers.size() ? std::max(numbers[index], 0) : 0;
}

static void AddOptionsOfSlot(std::vector<PrizeProbability>& options, const FBConfig::GachaSlotPrizesConfig& slot) {
    const auto addRanged = [&](GachaPrizeType type, const std::vector<FBConfig::PrizeProb>& entries) {
        for (const auto& entry : entries)
            options.push_back({type, entry.Weight, std::max(entry.WinWeight, 0), entry.Range});
    };
    // Such a list begins with the two weights.
    const auto addListed = [&](GachaPrizeType type, const std::vector<int>& numbers, const std::string& typeData = {},
                               const std::string& extraUid = {}) {
        // A gift card keeps its whole list as range, weights included, which is why GetRandomValue
        // may have to skip two numbers. The other listed types carry no range.
        const auto range = type == GachaPrizeType::Other ? numbers : std::vector<int>();
        if (!numbers.empty())
            options.push_back({type, NumberAt(numbers, 0), NumberAt(numbers, 1), range, typeData, extraUid});
    };

    addRanged(GachaPrizeType::Regular, slot.Regular);
    addRanged(GachaPrizeType::Premium, slot.Premium);
    for (const auto& [booster, numbers] : slot.Booster) addListed(GachaPrizeType::Booster, numbers, booster);
    addListed(GachaPrizeType::Life, slot.Life);
    addRanged(GachaPrizeType::Life, slot.ExtraLife);
    addListed(GachaPrizeType::Moves, slot.Moves);
    addRanged(GachaPrizeType::Moves, slot.ExtraMoves);
    addListed(GachaPrizeType::NoPrize, slot.NoPrize);
    for (const auto& [product, numbers] : slot.Other) addListed(GachaPrizeType::Other, numbers, "BuddyGift", product);
}

std::vector<PrizeProbability> PrizeProbability::AllOf(const GachaConfig& wheel) {
    std::vector<PrizeProbability> options;
    for (const auto& set : wheel.PrizesConfigFb) {
        for (const auto& slot : set.Slots) AddOptionsOfSlot(options, slot);
    }
    return options;
}

int PrizeProbability::GetRandomValue(base::Random& random) const {
    const auto drawFrom = [&](size_t first) {
        // The + 1 lets the upper end come too: {5, 10} asks for Range(5, 11). An empty range gives
        // Range(0, 1), so 0.
        return random.Range(NumberAt(Range, first), NumberAt(Range, first + 1) + 1);
    };
    switch (Type) {
    case GachaPrizeType::Regular:
        return RoundedCoins(drawFrom(0));
    case GachaPrizeType::Premium:
        return drawFrom(0);
    case GachaPrizeType::Moves:
        return std::max(drawFrom(0), 1);  // also without a range the level must go on
    case GachaPrizeType::Other: {
        // With four numbers or more the first two are weights: {10, 5, 200, 300} draws from 200 to
        // 300. With two or three, the first two are the range; with fewer, it is 5 to 10.
        const int amount = Range.size() < 2 ? random.Range(5, 11) : drawFrom(Range.size() >= 4 ? 2 : 0);
        return ExtraUid.find("premium") == std::string::npos ? RoundedCoins(amount) : amount;
    }
    default:
        return 0;
    }
}

int PrizeProbability::RoundedCoins(int coins) {
    if (coins < 100) return coins;
    int step = 1;
    // Half of the digits, rounded down, become zeros: 1999 has four, so the step is 100 and the
    // result 1900.
    for (size_t zeros = std::to_string(coins).size() / 2; zeros > 0; zeros--) step *= 10;
    return coins / step * step;
}

std::vector<PrizeOdds> OddsOf(const PrizeList& prizes) {
    std::vector<PrizeOdds> rows;
    int total = 0;
    for (const Prize* prize : prizes.Items()) {
        // The weight is left out of the comparison, since it is what gets summed. The first slot
        // of its kind gives the row its place.
        const auto same = std::ranges::find_if(rows, [&](const PrizeOdds& row) {
            return row.prize.Type == prize->Type && row.prize.Value == prize->Value &&
                   row.prize.TypeData == prize->TypeData && row.prize.ExtraUid == prize->ExtraUid;
        });
        if (same == rows.end()) {
            rows.push_back({*prize});
        } else {
            same->prize.Weight += prize->Weight;
        }
        total += prize->Weight;
    }
    // Each row is rounded by itself, so the sum may miss 100: three equal weights show 33 each. A
    // total of 0 gives 0 instead of a division by zero.
    for (PrizeOdds& row : rows) row.percent = total > 0 ? int(std::nearbyint(100.0 * row.prize.Weight / total)) : 0;
    return rows;
}

}  // namespace Zelk
