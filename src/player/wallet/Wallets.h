#pragma once

#include "base/Enum.h"
#include "player/schema/WalletRecords.h"
#include "player/wallet/Balance.h"

#include <array>
#include <memory>

namespace Zelk {

ENUM(WalletType, CurrencyWallet, ResourcesWallet, LocalResourcesWallet)

// Running totals in memory, and the records that they are saved in. The totals are the truth: the records lag behind
// until SaveWallet.
class IWallet {
public:
    explicit IWallet(WalletType type) : Type(type) {}
    virtual ~IWallet() = default;
    virtual void SaveWallet() = 0;

    const WalletType Type;
    Zelk::Balance Balance;
};

// The player's wallets, and which currency lies in which. Boosters, items, stars and all other ids lie in none.
class Wallets {
public:
    explicit Wallets(std::shared_ptr<PBGame::PBWallet> record);

    const std::array<std::unique_ptr<IWallet>, 2>& GetAllWallets() const { return _wallets; }
    // Null if there is none.
    IWallet* GetWalletByType(WalletType type) const;
    IWallet* GetWalletByCurrency(std::string_view id) const;
    // Whether one of the ids lies in that wallet.
    bool ContainsType(const CurrencyDictionary& amounts, WalletType type) const;

    // What the player has now.
    int64_t GetCurrencyDelta(std::string_view id) const;
    CurrencyDictionary GetCurrenciesDelta() const { return GetBalance().GetCurrenciesDelta(); }
    Balance GetBalance() const;

    // Puts the amounts that lie in a wallet there, and returns the others.
    Balance Add(const Balance& change);
    void SaveWallet();

private:
    std::array<std::unique_ptr<IWallet>, 2> _wallets;
};

}  // namespace Zelk
