/*
 * Builds transactions step by step and turns them into deltas for display. The setters return the
 * transaction itself, so calls can be chained, and the amounts gather in its Balance while the
 * type collects one flag for each direction used. ToDelta then nets the three directions into one
 * amount per id, and AddOther merges such deltas into one.
 */
#include "player/wallet/Transaction.h"

#include <fmt/format.h>

namespace Zelk {

// Tag, hidden state and a non-empty event uid come from the latest delta, while the show flags
// stay on once any delta has set them.
void TransactionDelta::AddOther(const TransactionDelta& other) {
    Tag = other.Tag;
    IsHidden = other.IsHidden;
    IsShowFloatingIcons |= other.IsShowFloatingIcons;
    IsShowFlyingIcons |= other.IsShowFlyingIcons;
    IsShowWalletBarIncrement |= other.IsShowWalletBarIncrement;
    if (!other.GameEventUid.empty()) GameEventUid = other.GameEventUid;
    CurrenciesDelta += other.CurrenciesDelta;
    // Only what brings the player something holds dialogs back.
    IsBlockingModalsDisplayDuringFlyAnimation |= other.IsBlockingModalsDisplayDuringFlyAnimation;
    // Must follow the sum above, as it judges the merged amounts: -10 merged with +10 leaves 0,
    // which is no income, so the flag goes off.
    IsBlockingModalsDisplayDuringFlyAnimation &= CurrenciesDelta.ContainsIncome();
}

std::string TransactionDelta::ToString() const {
    return fmt::format("Tag= {} ; Currencies = {}", Tag, CurrenciesDelta.ToString());
}

// Types add up as flags: a transaction that spends and earns has 2 | 4 = 6.
Transaction& Transaction::Set(Zelk::TransactionType type, CurrencyDictionary& amounts, const std::string& id,
                              int64_t amount) {
    TransactionType |= type;
    amounts[id] = amount;
    return *this;
}

Transaction& Transaction::Append(CurrencyDictionary& amounts, const CurrencyDictionary& more) {
    amounts += more;
    return *this;
}

// Replaces the whole dictionary, so amounts spent by id have to be set after this call, not
// before.
Transaction& Transaction::Spend(CurrencyDictionary amounts) {
    TransactionType |= Zelk::TransactionType::Spend;
    Balance.SpentDictionary = std::move(amounts);
    return *this;
}

Transaction& Transaction::Earn(CurrencyDictionary amounts) {
    TransactionType |= Zelk::TransactionType::Earn;
    Balance.EarnedDictionary = std::move(amounts);
    return *this;
}

Transaction& Transaction::Buy(CurrencyDictionary amounts) {
    TransactionType |= Zelk::TransactionType::Buy;
    Balance.BoughtDictionary = std::move(amounts);
    return *this;
}

// Writes id by id instead of swapping the dictionary. An id that is already there gets the new
// amount, not the sum.
Transaction& Transaction::Earn(const base::OrderedMap<std::string, int>& amounts) {
    TransactionType |= Zelk::TransactionType::Earn;
    for (const auto& [id, amount] : amounts) Balance.EarnedDictionary[id] = amount;
    return *this;
}

Transaction& Transaction::AddTag(std::string tag) {
    Tag = std::move(tag);
    return *this;
}

Transaction& Transaction::SetExtraData(std::string gameEventUid) {
    ExtraData = std::move(gameEventUid);
    return *this;
}

Transaction& Transaction::SetAnalyticsData(std::string category, std::string family, std::string item) {
    Category = std::move(category);
    Family = std::move(family);
    Item = std::move(item);
    return *this;
}

Transaction& Transaction::SetDebug(bool isDebug) {
    IsDebug = isDebug;
    return *this;
}

// Sets all three show flags at once. Passing false therefore also turns on floating icons, which
// are off by default, and a later call for a single flag can make a hidden transaction visible
// again.
Transaction& Transaction::SetIsHidden(bool isHidden) {
    VisualOptions.SetIsHidden(isHidden);
    return *this;
}

Transaction& Transaction::SetIsShowFlyingIcons(bool allow) {
    VisualOptions.IsShowFlyingIcons = allow;
    return *this;
}

Transaction& Transaction::SetIsShowFloatingIcons(bool allow) {
    VisualOptions.IsShowFloatingIcons = allow;
    return *this;
}

Transaction& Transaction::SetIsShowWalletBarIncrement(bool allow) {
    VisualOptions.IsShowWalletBarIncrement = allow;
    return *this;
}

Transaction& Transaction::SetVisualOptions(VisualOptionsContainer options) {
    VisualOptions = options;
    return *this;
}

// An id earned and spent in equal amounts stays in the delta with 0. The blocking flag is copied
// as it is; the test for income comes only when deltas are merged. The initializers have to keep
// the order in which the members are declared.
TransactionDelta Transaction::ToDelta() const {
    return {.Tag = Tag,
            .IsHidden = VisualOptions.IsHidden(),
            .IsShowFloatingIcons = VisualOptions.IsShowFloatingIcons,
            .IsShowFlyingIcons = VisualOptions.IsShowFlyingIcons,
            .IsShowWalletBarIncrement = VisualOptions.IsShowWalletBarIncrement,
            .IsBlockingModalsDisplayDuringFlyAnimation = IsBlockingModalsDisplay,
            .GameEventUid = ExtraData,
            .CurrenciesDelta = Balance.GetCurrenciesDelta()};
}

std::string Transaction::ToString() const {
    std::string types;
    // Tests the flags one by one, since a combined value such as 6 is no single enumerator. None
    // is printed when no flag is set, as in a transaction made straight from a Balance, even if it
    // has amounts.
    for (auto type : {Zelk::TransactionType::Spend, Zelk::TransactionType::Earn, Zelk::TransactionType::Buy}) {
        if (Has(TransactionType, type)) types += (types.empty() ? "" : ", ") + std::string(base::NameOf(type));
    }
    return fmt::format(
        "TransactionType: {} Tag: {} Category: {} Family: {} Item: {} ExtraData: {} IsBlockingModalsDisplay:{} "
        "Balance: {}",
        types.empty() ? "None" : types, Tag, Category, Family, Item, ExtraData,
        IsBlockingModalsDisplay ? "True" : "False", Balance.ToString());
}

}  // namespace Zelk
