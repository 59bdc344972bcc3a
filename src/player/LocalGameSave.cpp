#include "player/LocalGameSave.h"

#include "core/BDebug.h"
#include "core/TimeText.h"
#include "player/InventoryIds.h"
#include "player/wallet/WalletCurrencies.h"

#include <condition_variable>
#include <deque>
#include <mutex>

namespace Zelk {

namespace {

constexpr const char* SaveHmacKey = "SaveHMAC";
constexpr const char* SaveUserKey = "SaveUser";

}  // namespace

struct LocalGameSave::Queue {
    struct Store {
        std::shared_ptr<const std::string> bytes;
        base::Promise<std::string> tag;
    };

    explicit Queue(SaveFolder folder) : folder(std::move(folder)) {}

    // One thread writes at a time; the others leave their stores to it.
    void Write() {
        std::unique_lock lock(mutex);
        if (isWriting) return;
        isWriting = true;
        while (!waiting.empty()) {
            Store store = std::move(waiting.front());
            waiting.pop_front();
            lock.unlock();
            try {
                store.tag.Resolve(folder.Write(*store.bytes));
            } catch (...) {
                store.tag.Reject(std::current_exception());
            }
            lock.lock();
        }
        isWriting = false;
        idle.notify_all();
    }

    const SaveFolder folder;
    std::mutex mutex;
    std::condition_variable idle;
    std::deque<Store> waiting;
    bool isWriting = false;
};

LocalGameSave::LocalGameSave(SaveFolder folder, std::shared_ptr<Preferences> preferences)
    : _queue(std::make_shared<Queue>(std::move(folder))), _preferences(std::move(preferences)) {}

base::Async<bool> LocalGameSave::StoreAsync(std::shared_ptr<const std::string> pbBytes, std::string userId) {
    base::Promise<std::string> stored;
    {
        std::lock_guard lock(_queue->mutex);
        _queue->waiting.push_back({std::move(pbBytes), stored});
    }
    base::RunOnWorker([queue = _queue] { queue->Write(); });
    try {
        std::string tag = co_await stored.Future();
        // The tag also stands in the folder, so these need not be flushed here.
        _preferences->SetString(SaveHmacKey, tag);
        _preferences->SetString(SaveUserKey, userId);
        co_return true;
    } catch (const base::Error& error) {
        BDebug::LogError(LogCat::General, "Error saving game to local file: {}", error.what());
    }
    co_return false;
}

void LocalGameSave::Finish() {
    _queue->Write();
    std::unique_lock lock(_queue->mutex);
    _queue->idle.wait(lock, [&] { return !_queue->isWriting && _queue->waiting.empty(); });
}

std::shared_ptr<PBGame::PBPlayer> LocalGameSave::Load(const std::string& userId) {
    Finish();
    bool hadPlayer = _preferences->HasKey(SaveUserKey);
    if (hadPlayer && _preferences->GetString(SaveUserKey) != userId) {
        BDebug::LogError(LogCat::General, "UserId Miss-match: the save was stored by another user");
    }
    if (auto player = _queue->folder.Load(_preferences->GetString(SaveHmacKey))) return player;
    if (hadPlayer) BDebug::LogError(LogCat::General, "Sync: Couldn't load local save, a new player starts");
    auto player = GetInitialPbPlayer();
    player->InstallDate = double(ToUnixTimeSeconds(base::Clock::Now()));
    return player;
}

std::shared_ptr<PBGame::PBPlayer> LocalGameSave::GetInitialPbPlayer() {
    auto player = std::make_shared<PBGame::PBPlayer>();
    auto& currencies = player->Wallet.emplace().WalletCurrency;
    currencies[WalletCurrencies::RegularCurrency].Earned = 1000;
    currencies[WalletCurrencies::PremiumCurrency].Earned = 50;
    currencies[WalletCurrencies::LifeCurrency].Earned = 5;
    auto& boosters = player->Inventory.emplace().Boosters;
    boosters[InventoryBoosters::ShovelBooster] = 3;
    boosters[InventoryBoosters::VerticalBooster] = 3;
    boosters[InventoryBoosters::HorizontalBooster] = 3;
    player->WorldCity.emplace();
    player->IsLocalDailyTrivia = true;
    player->UpdatedEconomy = true;
    return player;
}

bool LocalGameSave::HasSave() const { return _queue->folder.HasSave(); }

void LocalGameSave::Delete() {
    Finish();
    _queue->folder.Delete();
}

}  // namespace Zelk
