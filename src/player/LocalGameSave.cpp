/*
 * Writes the player's bytes to a folder on a worker thread and reads them back as a player.
 * StoreAsync puts a store in a shared queue, and one thread at a time empties that queue in order.
 * Each successful write leaves its tag and user id in the queue, from where NoteWritten moves them
 * to the preferences. Load and Delete call Finish first, so that they meet no half-done write and
 * the preferences match the folder.
 */
#include "player/LocalGameSave.h"

#include "base/Clock.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/log/BDebug.h"
#include "core/time/TimeText.h"
#include "player/InventoryIds.h"
#include "player/wallet/WalletCurrencies.h"

#include <condition_variable>
#include <deque>
#include <mutex>

namespace Zelk {

namespace {

// The tag of the last noted write goes back to the folder on Load. The user key also shows by its
// mere presence that a player was stored before.
constexpr const char* SaveHmacKey = "SaveHMAC";
constexpr const char* SaveUserKey = "SaveUser";

// Enough to tell two users apart. The whole id would open the account.
std::string Shortened(const std::string& userId) {
    // At most half of the id is shown, and never more than 4 bytes: an id of 6 shows 3, one of 20
    // shows 4, an empty one only the dots.
    return userId.substr(0, std::min<size_t>(userId.size() / 2, 4)) + "…";
}

}  // namespace

// Held by shared pointer, so a worker can finish its writing even when the LocalGameSave is gone.
// The mutex guards waiting, written and isWriting; the folder and makeRoom are const and used
// without it.
struct LocalGameSave::Queue {
    struct Store {
        std::shared_ptr<const std::string> bytes;
        std::string userId;
        base::Promise<> done;
    };
    struct Written {
        std::string tag, userId;
    };

    Queue(SaveFolder folder, std::function<void()> makeRoom)
        : folder(std::move(folder)), makeRoom(std::move(makeRoom)) {}

    // One thread writes at a time; the others leave their stores to it.
    void Write() {
        std::unique_lock lock(mutex);
        // Nothing is lost by leaving: a store is pushed under this mutex before Write is called,
        // and the writing thread looks at the list again under the mutex before it clears
        // isWriting.
        if (isWriting) return;
        isWriting = true;
        while (!waiting.empty()) {
            Store store = std::move(waiting.front());
            waiting.pop_front();
            // The disk is slow, and new stores must be able to join meanwhile. WriteOne also takes
            // this mutex itself, so holding it here would deadlock.
            lock.unlock();
            WriteOne(store);
            lock.lock();
        }
        isWriting = false;
        idle.notify_all();
    }

    void WriteOne(const Store& store) {
        try {
            std::string tag = WriteToFolder(*store.bytes);
            std::lock_guard lock(mutex);
            // Set before the promise resolves, so that whoever awaits it finds the tag. If two
            // stores end before NoteWritten runs, only the later pair is kept, which is the one
            // for the newest save.
            written = {std::move(tag), store.userId};
        } catch (...) {
            // The error goes to the one who awaits this store. The pair of the last good write
            // stays, and the loop in Write goes on with the next store.
            return store.done.Reject(std::current_exception());
        }
        store.done.Resolve();
    }

    // Tries once more after making room, but only when the folder reports Unavailable. Other
    // errors, and a second refusal, go up to WriteOne.
    std::string WriteToFolder(const std::string& bytes) const {
        try {
            return folder.Write(bytes);
        } catch (const base::Unavailable&) {
            if (!makeRoom) throw;
        }
        makeRoom();
        return folder.Write(bytes);
    }

    const SaveFolder folder;
    const std::function<void()> makeRoom;
    std::mutex mutex;
    std::condition_variable idle;
    std::deque<Store> waiting;
    std::optional<Written> written;  // the last one, until the preferences know of it
    bool isWriting = false;
};

LocalGameSave::LocalGameSave(SaveFolder folder, std::shared_ptr<Preferences> preferences,
                             std::function<void()> makeRoom)
    : _queue(std::make_shared<Queue>(std::move(folder), std::move(makeRoom))), _preferences(std::move(preferences)) {}

base::Async<bool> LocalGameSave::StoreAsync(std::shared_ptr<const std::string> pbBytes, std::string userId) {
    base::Promise<> stored;
    {
        std::lock_guard lock(_queue->mutex);
        _queue->waiting.push_back({std::move(pbBytes), std::move(userId), stored});
    }
    // The worker gets the queue and not this object, which may be destroyed before the worker
    // runs.
    base::RunOnWorker([queue = _queue] { queue->Write(); });
    try {
        co_await stored.Future();
        // The tag also stands in the folder, so the main thread need not wait for the preferences to be flushed.
        NoteWritten();
        _hasStoreFailed = false;
        co_return true;
    } catch (const base::Cancelled&) {
        // Being cancelled says nothing about the disk, so _hasStoreFailed keeps its value. The
        // bytes stay queued and are still written.
        throw;
    } catch (const std::exception& error) {
        BDebug::LogError(LogCat::General, "Error saving game to local file: {}", error.what());
    }
    _hasStoreFailed = true;
    co_return false;
}

void LocalGameSave::NoteWritten() {
    std::lock_guard lock(_queue->mutex);
    // Taking the pair out makes a second call do nothing, so StoreAsync and Finish can both call
    // this in either order.
    auto written = std::exchange(_queue->written, std::nullopt);
    if (!written) return;
    _preferences->SetString(SaveHmacKey, written->tag);
    _preferences->SetString(SaveUserKey, written->userId);
}

void LocalGameSave::Finish() {
    // Empties the queue on the calling thread instead of waiting for a worker to start. If a
    // worker is already writing, this returns at once and the wait below lasts until that one is
    // done.
    _queue->Write();
    {
        std::unique_lock lock(_queue->mutex);
        _queue->idle.wait(lock, [&] { return !_queue->isWriting && _queue->waiting.empty(); });
    }
    NoteWritten();
    _preferences->Save();
}

std::shared_ptr<PBGame::PBPlayer> LocalGameSave::Load(const std::string& userId) {
    Finish();
    CrashLoggerService::Log(fmt::format("LocalSaveGame.LoadAsync cachedUid:{} userId:{}",
                                        Shortened(_preferences->GetString(SaveUserKey)), Shortened(userId)));
    const bool hadPlayer = _preferences->HasKey(SaveUserKey);
    if (const std::string storedBy = _preferences->GetString(SaveUserKey); hadPlayer && storedBy != userId) {
        BDebug::LogError(LogCat::General, "UserId Miss-match uId:{} cached:{} hasKey:True", Shortened(userId),
                         Shortened(storedBy));
    }
    const auto loaded = _queue->folder.Load(_preferences->GetString(SaveHmacKey));
    // Once true it stays true, even if a later Load finds a whole save.
    _wasSaveSetAside |= loaded.wasDamaged;
    if (loaded.player) {
        base::Clock::GoOnFrom(FromUnixTimeSeconds(loaded.player->SaveTime));
        return loaded.player;
    }
    // Without the user key this is simply a first start, and no error is logged.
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

// A store still in the queue would bring the save back after the deletion, so the queue is emptied
// first.
void LocalGameSave::Delete() {
    Finish();
    _queue->folder.Delete();
    _preferences->DeleteKey(SaveHmacKey);
    _preferences->DeleteKey(SaveUserKey);
    _preferences->Save();
}

}  // namespace Zelk
