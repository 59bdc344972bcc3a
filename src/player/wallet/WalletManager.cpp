#include "player/wallet/WalletManager.h"

#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/wallet/WalletCurrencies.h"

namespace Zelk {

bool IWalletManager::TryToMakeTransaction(const Transaction& transaction) {
    bool can = CanMakeTransaction(transaction);
    if (can) MakeTransaction(transaction);
    return can;
}

CurrencyDictionary IWalletManager::GetInsufficientForTransaction(const Transaction& transaction) const {
    return (Balance().GetBalance() + transaction.Balance).GetInsufficient();
}

void WalletManager::InitializeByContext(IContext& context) {
    _playerManager = context.Resolve<IPlayerManager>();
    _issues = context.Find<IClientIssues>();
}

void WalletManager::Init(IWalletTransactionObserver* analyticsWalletMonitor,
                         IWalletTransactionObserver* analyticsPropertiesMonitor) {
    auto player = _playerManager->Player();
    if (!player) throw base::BadCall("there is no player yet whose wallet this could be");
    if (_wallets) _wallets->SaveWallet();  // it may be the same player again
    _wallets = std::make_shared<Wallets>(player->Wallet());
    _doctor = std::make_shared<WalletDoctor>(_issues);
    _doctor->AssessBalances(*_wallets, nullptr);
    if (_deltaPool) UnsubscribeToTransactions(_deltaPool.get());
    _deltaPool = std::make_shared<Zelk::TransactionsDeltaPool>();

    MoveToEnd(analyticsWalletMonitor);
    MoveToEnd(_deltaPool.get());
    MoveToEnd(_playerManager.Get());
    MoveToEnd(analyticsPropertiesMonitor);
}

void WalletManager::SetVipCoins(int64_t coins) {
    if (coins <= 0) return;
    auto& balance = Balance().GetWalletByCurrency(WalletCurrencies::VipCurrency)->Balance;
    balance.SpentDictionary[WalletCurrencies::VipCurrency] = 0;
    balance.EarnedDictionary[WalletCurrencies::VipCurrency] = coins;
    balance.BoughtDictionary[WalletCurrencies::VipCurrency] = 0;
    Balance().SaveWallet();
}

void WalletManager::MakeTransaction(const Transaction& transaction) {
    // Whoever hears of it may replace the player.
    auto wallets = Ready(_wallets);
    auto doctor = _doctor;
    auto player = _playerManager->Player();
    Zelk::Balance others = wallets->Add(transaction.Balance);
    auto give = [&](const CurrencyDictionary& amounts, int sign) {
        for (const auto& [id, amount] : amounts) {
            player->Inventory().AddBoosterOrItem(id, sign > 0 ? amount : SubtractAmounts(0, amount));
        }
    };
    give(others.EarnedDictionary, 1);
    give(others.BoughtDictionary, 1);
    give(others.SpentDictionary, -1);
    doctor->AssessBalances(*wallets, &transaction);
    SendToObservers(transaction, false);
}

void WalletManager::SubscribeToTransactions(IWalletTransactionObserver* observer) {
    if (std::find(_observers.begin(), _observers.end(), observer) == _observers.end()) _observers.push_back(observer);
}

void WalletManager::UnsubscribeToTransactions(IWalletTransactionObserver* observer) {
    std::erase_if(_observers, [&](const auto& held) { return !held || held == observer; });
}

void WalletManager::MoveToEnd(IWalletTransactionObserver* observer) {
    if (!observer) return;
    UnsubscribeToTransactions(observer);
    SubscribeToTransactions(observer);
}

void WalletManager::SendToObservers(const Transaction& transaction, bool isOnlyVisual) {
    // They come and go meanwhile. One that fails must not keep the others from hearing, least of all the one who saves.
    for (const auto& observer : std::vector(_observers)) {
        if (!observer || (isOnlyVisual && observer->IgnoreVisualTransactions())) continue;
        base::Guard([&] { observer->TransactionMade(transaction); });
    }
}

}  // namespace Zelk
