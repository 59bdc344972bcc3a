/*
 * Loads the player's saved amounts into running totals, changes those, and writes them back on
 * SaveWallet. One template serves both kinds of record, with the field for bought amounts as its
 * parameter. Slot 0 holds the currencies and slot 1 the resources, and the lookup by id depends on
 * that order. Spent, earned and bought amounts stay three separate totals throughout.
 */
#include "player/wallet/Wallets.h"

#include "player/wallet/WalletCurrencies.h"

namespace Zelk {

namespace {

// Currencies keep what was bought in Bought, resources in Exchanged.
template <class Record, int64_t Record::* Bought>
class SavedWallet : public IWallet {
    using Records = base::OrderedMap<std::string, Record>;

public:
    template <class Ids>
    SavedWallet(WalletType type, std::shared_ptr<Records> records, const Ids& ids)
        : IWallet(type), _records(std::move(records)) {
        for (const auto& [id, record] : *_records) Balance.SetCurrency(id, record.Spent, record.Earned, record.*Bought);
        // Adds an empty record for each listed id that the player lacks; try_emplace leaves the
        // existing ones alone.
        for (std::string_view id : ids) _records->try_emplace(std::string(id));
    }

    void SaveWallet() override {
        // Overwrites the records with the totals instead of adding to them, so saving twice does
        // no harm. An id that has no record yet gets one here.
        for (const auto& [id, amount] : Balance.SpentDictionary) (*_records)[id].Spent = amount;
        for (const auto& [id, amount] : Balance.EarnedDictionary) (*_records)[id].Earned = amount;
        for (const auto& [id, amount] : Balance.BoughtDictionary) (*_records)[id].*Bought = amount;
    }

private:
    std::shared_ptr<Records> _records;
};

using CurrencyWallet = SavedWallet<PBGame::PBWalletCurrency, &PBGame::PBWalletCurrency::Bought>;
using ResourceWallet = SavedWallet<PBGame::PBWalletResource, &PBGame::PBWalletResource::Exchanged>;

}  // namespace

Wallets::Wallets(std::shared_ptr<PBGame::PBWallet> record) {
    // The maps keep the whole player alive.
    _wallets[0] = std::make_unique<CurrencyWallet>(
        WalletType::CurrencyWallet, std::shared_ptr<decltype(record->WalletCurrency)>(record, &record->WalletCurrency),
        WalletCurrencies::CurrenciesUids);
    _wallets[1] = std::make_unique<ResourceWallet>(
        WalletType::ResourcesWallet, std::shared_ptr<decltype(record->WalletResource)>(record, &record->WalletResource),
        WalletResources::ResourcesUids);
}

// LocalResourcesWallet gives null, as neither slot has that type.
IWallet* Wallets::GetWalletByType(WalletType type) const {
    for (const auto& wallet : _wallets) {
        if (wallet->Type == type) return wallet.get();
    }
    return nullptr;
}

IWallet* Wallets::GetWalletByCurrency(std::string_view id) const {
    const auto& resources = WalletResources::ResourcesUids;
    if (WalletCurrencies::IsCurrency(id)) return _wallets[0].get();
    return std::find(resources.begin(), resources.end(), id) != resources.end() ? _wallets[1].get() : nullptr;
}

bool Wallets::ContainsType(const CurrencyDictionary& amounts, WalletType type) const {
    // Ids without a wallet are passed over; an amount of 0 still counts as contained.
    return std::any_of(amounts.begin(), amounts.end(), [&](const auto& entry) {
        const IWallet* wallet = GetWalletByCurrency(entry.first);
        return wallet && wallet->Type == type;
    });
}

int64_t Wallets::GetCurrencyDelta(std::string_view id) const {
    int64_t sum = 0;
    for (const auto& wallet : _wallets) sum = AddAmounts(sum, wallet->Balance.GetCurrencyDelta(id));
    return sum;
}

Balance Wallets::GetBalance() const { return _wallets[0]->Balance + _wallets[1]->Balance; }

// Changes the totals in memory and does not check that the player can pay. If 100 regular and 2 of
// an id without a wallet are earned, the Earned total of regular rises by 100 and the returned
// balance has the 2 under Earned.
Balance Wallets::Add(const Balance& change) {
    Balance others;
    auto add = [&](CurrencyDictionary Balance::* direction) {
        for (const auto& [id, amount] : change.*direction) {
            IWallet* wallet = GetWalletByCurrency(id);
            // The same dictionary is used on both sides: 30 spent raises the Spent total by 30 and
            // leaves Earned as it is.
            int64_t& total = ((wallet ? wallet->Balance : others).*direction)[id];
            total = AddAmounts(total, amount);
        }
    };
    add(&Balance::SpentDictionary);
    add(&Balance::EarnedDictionary);
    add(&Balance::BoughtDictionary);
    return others;
}

void Wallets::SaveWallet() {
    for (const auto& wallet : _wallets) wallet->SaveWallet();
}

}  // namespace Zelk
