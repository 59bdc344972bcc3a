#include "player/wallet/WalletManager.h"

#include "core/context/Services.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/wallet/WalletCurrencies.h"

namespace Zelk {

SERVICE(WalletManager, IWalletManager);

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

void WalletManager::Restart() {
    _observers.clear();
    _notices.clear();
}

void WalletManager::SetVipCoins(int64_t coins) {
    const std::string vip = WalletCurrencies::VipCurrency;
    Balance().GetWalletByCurrency(vip)->Balance.SetCurrency(vip, 0, coins, 0);
    Balance().SaveWallet();
}

void WalletManager::MakeTransaction(const Transaction& transaction) {
    // Whoever hears of it may replace the player.
    auto wallets = Ready(_wallets);
    auto doctor = _doctor;
    GiveToInventory(wallets->Add(transaction.Balance));
    base::Guard([&] { doctor->AssessBalances(*wallets, &transaction); });
    SendToObservers(transaction, false);
}

void WalletManager::GiveToInventory(const Zelk::Balance& amounts) {
    auto player = _playerManager->Player();
    _unfinishedTransactions++;  // the inventory keeps its listeners' failures to itself
    for (const auto& changes : {amounts.EarnedDictionary, amounts.BoughtDictionary, -amounts.SpentDictionary}) {
        for (const auto& [id, change] : changes) player->Inventory().AddBoosterOrItem(id, change);
    }
    _unfinishedTransactions--;
}

void WalletManager::SubscribeToTransactions(IWalletTransactionObserver* observer) {
    if (std::find(_observers.begin(), _observers.end(), observer) == _observers.end()) _observers.push_back(observer);
}

void WalletManager::UnsubscribeToTransactions(IWalletTransactionObserver* observer) {
    std::erase_if(_observers, [&](const auto& held) { return !held || held == observer; });
    std::erase_if(_notices, [&](const Notice& notice) { return notice.observer == observer; });
}

void WalletManager::MoveToEnd(IWalletTransactionObserver* observer) {
    if (!observer) return;
    std::erase_if(_observers, [&](const auto& held) { return held == observer; });
    _observers.push_back(observer);
}

// An observer may answer with a transaction of its own. That call first tells the others of the earlier one, so all
// hear of both in the order in which they were made, and no notice outlives the call that made it.
void WalletManager::SendToObservers(const Transaction& transaction, bool isOnlyVisual) {
    for (const auto& observer : _observers) {
        if (!observer || (isOnlyVisual && observer->IgnoreVisualTransactions())) continue;
        _notices.push_back({observer, &transaction});
    }
    while (!_notices.empty()) {
        Notice notice = std::move(_notices.front());
        _notices.pop_front();
        // One that fails must not keep the others from hearing, least of all the one who saves.
        if (notice.observer) base::Guard([&] { notice.observer->TransactionMade(*notice.transaction); });
    }
}

}  // namespace Zelk
