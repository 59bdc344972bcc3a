#include "player/PlayerManager.h"

#include "base/Record.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "core/time/TimeText.h"
#include "player/Player.h"
#include "player/profile/LevelProgress.h"

namespace Zelk {

SERVICE(PlayerManager, IPlayerManager).MadeBy([](IContext& game) {
    return std::make_shared<PlayerManager>(Share<LocalGameSave>(game));
});

static void InitPlayer(IContext& context) {
    context.Resolve<PlayerManager>()->Init(*context.Resolve<IWalletManager>());
}
GAME_HOOK(PlayerServicesMade, Player, InitPlayer);

static void CountSession(IContext& context) { context.Resolve<PlayerManager>()->IncSessionsNumber(); }
GAME_HOOK(PlayerReady, Player, CountSession);

namespace {

// In real seconds: a game that stands still saves too.
constexpr double SaveDelay = 0.1;
constexpr double RetryDelay = 0.5;

base::Async<bool> Refused() { co_return false; }

}  // namespace

void PlayerManager::InitializeByContext(IContext& context) {
    _accountManager = context.Resolve<IPlayerKeeper>();
    _locationManager = context.Find<ILocationManager>();
    _config = context.Find<IConfig>();
    _messages = context.Find<MessageDispatcher>();
    _resetPlayer = context.Find<ResetPlayer>();
    if (_resetPlayer) _resetPlayer->DeleteLocalData.Add(_localGameSave.get(), &LocalGameSave::Delete);
}

bool PlayerManager::CanSave() const {
    bool wasReset = _resetPlayer && _resetPlayer->IsPlayerResetInThisSession;
    return _walletManager && !DisableSave && !wasReset && Player();
}

base::Async<bool> PlayerManager::Save() {
    if (!CanSave()) return Refused();
    if (_pendingSave.IsDone()) _pendingSave = SaveSoon();
    return _pendingSave;
}

base::Async<bool> PlayerManager::ForceSave() {
    if (!CanSave()) return Refused();
    return _walletManager->IsMakingTransaction() || _unfinishedChanges.Any() ? Save() : Store();  // never half of one
}

base::Async<bool> PlayerManager::SaveSoon() {
    co_await base::RealSeconds(SaveDelay);
    if (!CanSave()) co_return false;  // the player was reset meanwhile
    if (_pendingSave) Store();        // otherwise somebody was in more of a hurry
    bool saved = co_await _lastStore;
    co_return saved;
}

base::Async<bool> PlayerManager::Store(int attempts) {
    _pendingSave = {};  // what changes from here on belongs to the next one
    PlayerSavedGame game;
    try {
        game = TakeState();
    } catch (const std::exception& error) {
        BDebug::LogError(LogCat::General, "Sync: Failed to save game: {}", error.what());
        return _lastStore = attempts > 1 ? StoreAgain(attempts - 1) : Refused();
    }
    // The server gets it even if the disk refuses.
    _lastStore = _localGameSave->StoreAsync(game.Bytes, _accountManager->UserId());
    base::Guard([&] { _accountManager->LocalGameSaved(game); });
    return _lastStore;
}

// Whoever left the record in a state that cannot be written may not have finished with it.
base::Async<bool> PlayerManager::StoreAgain(int attempts) {
    co_await base::RealSeconds(RetryDelay);
    if (!CanSave()) co_return false;
    bool saved = co_await Store(attempts);
    co_return saved;
}

void PlayerManager::SaveSync() {
    const bool saves = CanSave();
    if (saves) Store();
    _localGameSave->Finish();
    if (saves && _messages) _messages->TriggerEvent(OnSyncSavedEvent());
}

// The record is read here, on the main thread, so that nobody changes it meanwhile. What takes longer (hashing,
// compressing, writing) works on the bytes.
PlayerSavedGame PlayerManager::TakeState() {
    auto player = Player();
    _walletManager->Balance().SaveWallet();
    player->PlayerDO().SaveTime = double(ServerSeconds());
    _accountManager->ValidatePlayerState(*player);
    auto progress = TryGetPlayerProgress(*player);
    // New memory of this size takes longer than filling it, so that of an earlier save is used when nobody reads it.
    if (!_bytes || _bytes.use_count() > 1) _bytes = std::make_shared<std::string>();
    std::atomic_thread_fence(std::memory_order_acquire);
    base::Encode(player->PlayerDO(), *_bytes);
    return {_bytes, progress};
}

// --- Where the player is ---

bool PlayerManager::IsOnMap(std::string_view uid) const {
    auto location = _locationManager && !uid.empty() ? _locationManager->GetLocationByUid(uid) : nullptr;
    return location && !location->IsSideMapLocation() && location->HasLevels();
}

std::string PlayerManager::CurrentLocationUid() {
    auto player = Player();
    if (!player) return "";
    if (auto city = _locationManager ? _locationManager->GetPopupCity() : nullptr) return city->Uid();
    auto& current = player->PlayerDO().CurrentLocationUid;
    if (_locationManager && !IsOnMap(current.View())) {
        const std::string last = _locationManager->GetLastUnlockedLocation();
        current = IsOnMap(last) ? last : LocationConstants::MainProgression;
    }
    return std::string(current.View());
}

std::shared_ptr<Location> PlayerManager::CurrentLocation() {
    if (!_locationManager) return nullptr;
    if (auto city = _locationManager->GetPopupCity()) return city;
    return _locationManager->GetLocationByUid(CurrentLocationUid());
}

void PlayerManager::SetCurrentLocation(const std::string& uid) {
    if (uid.empty()) {
        BDebug::LogError(LogCat::General,
                         "Setting null or empty location instead of {} which is not supposed to happen",
                         CurrentLocationUid());
    }
    if (IsOnMap(uid)) Player()->PlayerDO().CurrentLocationUid = uid;
}

}  // namespace Zelk
