#pragma once

#include "base/Enum.h"
#include "player/wallet/Balance.h"

namespace Zelk {

ENUM(TransactionType, None = 0, Spend = 2, Earn = 4, Buy = 8)
FLAGS(TransactionType)

// How a change is shown once its screen animates it.
struct VisualOptionsContainer {
    bool IsShowFlyingIcons = true;
    bool IsShowFloatingIcons = false;
    bool IsShowWalletBarIncrement = true;

    bool IsHidden() const { return !IsShowFlyingIcons && !IsShowFloatingIcons && !IsShowWalletBarIncrement; }
    void SetIsHidden(bool isHidden) { IsShowFlyingIcons = IsShowFloatingIcons = IsShowWalletBarIncrement = !isHidden; }
};

// What a transaction, or several of one tag, change in all.
struct TransactionDelta {
    std::string Tag;
    bool IsHidden = false;
    bool IsShowFloatingIcons = false;
    bool IsShowFlyingIcons = false;
    bool IsShowWalletBarIncrement = false;
    bool IsBlockingModalsDisplayDuringFlyAnimation = false;
    std::string GameEventUid;
    CurrencyDictionary CurrenciesDelta;

    void AddOther(const TransactionDelta& other);
    std::string ToString() const;
};

// One change of what the player owns: currencies, resources, boosters and items. Nothing else changes them.
//
//     wallet->TryToMakeTransaction(
//         Transaction().Spend("premium", 10).Earn("shovel", 1).AddTag(TransactionTag::Basket));
class Transaction {
public:
    Transaction() = default;
    explicit Transaction(Zelk::Balance balance) : Balance(std::move(balance)) {}

    // The amount replaces one that was set for that id before.
    Transaction& Spend(const std::string& id, int64_t amount) {
        return Set(TransactionType::Spend, Balance.SpentDictionary, id, amount);
    }
    Transaction& Earn(const std::string& id, int64_t amount) {
        return Set(TransactionType::Earn, Balance.EarnedDictionary, id, amount);
    }
    Transaction& Buy(const std::string& id, int64_t amount) {
        return Set(TransactionType::Buy, Balance.BoughtDictionary, id, amount);
    }
    // All amounts of that kind at once.
    Transaction& Spend(CurrencyDictionary amounts);
    Transaction& Earn(CurrencyDictionary amounts);
    Transaction& Buy(CurrencyDictionary amounts);
    // A reward as the tables have it: other ids keep their amounts.
    Transaction& Earn(const base::OrderedMap<std::string, int>& amounts);
    // On top of what is there. The type stays as it is.
    Transaction& AppendSpent(const CurrencyDictionary& amounts) { return Append(Balance.SpentDictionary, amounts); }
    Transaction& AppendEarned(const CurrencyDictionary& amounts) { return Append(Balance.EarnedDictionary, amounts); }
    Transaction& AppendBought(const CurrencyDictionary& amounts) { return Append(Balance.BoughtDictionary, amounts); }
    void Clear() { Balance.Clear(); }  // only the amounts

    // Of the amounts alone: tags, labels and options are those of a new transaction.
    friend Transaction operator+(const Transaction& a, const Transaction& b) {
        return Transaction(a.Balance + b.Balance);
    }
    friend Transaction operator-(const Transaction& a, const Transaction& b) {
        return Transaction(a.Balance - b.Balance);
    }

    Transaction& AddTag(std::string tag);
    Transaction& SetExtraData(std::string gameEventUid);
    Transaction& SetAnalyticsData(std::string category, std::string family, std::string item);
    Transaction& SetDebug(bool isDebug);
    Transaction& SetIsHidden(bool isHidden);
    Transaction& SetIsShowFlyingIcons(bool allow);
    Transaction& SetIsShowFloatingIcons(bool allow);
    Transaction& SetIsShowWalletBarIncrement(bool allow);
    Transaction& SetVisualOptions(VisualOptionsContainer options);

    TransactionDelta ToDelta() const;
    std::string ToString() const;

    Zelk::Balance Balance;
    Zelk::TransactionType TransactionType = Zelk::TransactionType::None;
    std::string Tag;                     // groups what is shown together: see TransactionTag
    std::string Category, Family, Item;  // for analytics, which passes over transactions without a category
    std::string ExtraData;               // the event whose score changes
    bool IsBlockingModalsDisplay = true;
    bool IsDebug = false;
    VisualOptionsContainer VisualOptions;

private:
    Transaction& Set(Zelk::TransactionType type, CurrencyDictionary& amounts, const std::string& id, int64_t amount);
    Transaction& Append(CurrencyDictionary& amounts, const CurrencyDictionary& more);
};

}  // namespace Zelk
