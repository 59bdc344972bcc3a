#include "player/PlayerManager.h"

#include "base/Record.h"
#include "core/BDebug.h"
#include "core/TimeText.h"
#include "player/Player.h"

namespace Zelk {

namespace {

constexpr double SaveDelay = 0.1;

base::Async<bool> Refused() { co_return false; }

}  // namespace

void PlayerManager::InitializeByContext(IContext& context) {
    _accountManager = context.Resolve<IAccountManager>();
    _walletManager = context.Resolve<IWalletManager>();
    _locationManager = context.Find<ILocationManager>();
    _config = context.Find<IConfig>();
    _messages = context.Find<MessageDispatcher>();
    _resetPlayer = context.Find<ResetPlayer>();
    if (_resetPlayer) _resetPlayer->DeleteLocalData.Add(_localGameSave.get(), &LocalGameSave::Delete);
}

bool PlayerManager::CanSave() const {
    bool wasReset = _resetPlayer && _resetPlayer->IsPlayerResetInThisSession;
    return _initialized && !DisableSave && !wasReset && Player();
}

base::Async<bool> PlayerManager::Save() {
    if (!CanSave()) return Refused();
    if (!_pendingSave) _pendingSave = SaveSoon();
    return _pendingSave;
}

base::Async<bool> PlayerManager::ForceSave() { return CanSave() ? Store() : Refused(); }

base::Async<bool> PlayerManager::SaveSoon() {
    co_await base::RealSeconds(SaveDelay);
    if (!CanSave()) co_return false;  // the player was reset meanwhile
    if (_pendingSave) Store();        // otherwise somebody was in more of a hurry
    bool saved = co_await _lastStore;
    co_return saved;
}

base::Async<bool> PlayerManager::Store() {
    _pendingSave = {};  // what changes from here on belongs to the next one
    PlayerSavedGame game;
    try {
        game = TakeState();
    } catch (const std::exception& error) {
        BDebug::LogError(LogCat::General, "Sync: Failed to save game: {}", error.what());
        return _lastStore = Refused();
    }
    _lastStore = _localGameSave->StoreAsync(game.Bytes, _accountManager->UserId());
    _accountManager->LocalGameSaved(game);
    return _lastStore;
}

void PlayerManager::SaveSync() {
    if (CanSave()) Store();
    _localGameSave->Finish();
    if (_messages) _messages->TriggerEvent(OnSyncSavedEvent());
}

// The record is read here, on the main thread, so that nobody changes it meanwhile. What takes longer (hashing,
// compressing, writing) works on the bytes.
PlayerSavedGame PlayerManager::TakeState() {
    auto player = Player();
    _walletManager->Balance().SaveWallet();
    player->PlayerDO().SaveTime = double(ToUnixTimeSeconds(base::Clock::Now()));
    _accountManager->ValidatePlayerState(*player);
    auto progress = _accountManager->TryGetPlayerProgress(*player);
    // New memory of this size takes longer than filling it, so that of an earlier save is used when nobody reads it.
    if (!_bytes || _bytes.use_count() > 1) _bytes = std::make_shared<std::string>();
    std::atomic_thread_fence(std::memory_order_acquire);
    base::Encode(player->PlayerDO(), *_bytes);
    return {_bytes, progress};
}

// --- Where the player is ---

bool PlayerManager::IsOnMap(std::string_view uid) const {
    auto location = _locationManager ? _locationManager->GetLocation(uid) : nullptr;
    return location && !location->IsSideMapLocation();
}

std::string PlayerManager::CurrentLocationUid() {
    auto player = Player();
    if (!player) return "";
    if (auto city = _locationManager ? _locationManager->GetPopupCity() : nullptr) return city->Uid();
    auto& current = player->PlayerDO().CurrentLocationUid;
    if (_locationManager && !IsOnMap(current.View())) current = _locationManager->GetLastUnlockedLocationUid();
    return std::string(current.View());
}

std::shared_ptr<Location> PlayerManager::CurrentLocation() {
    if (!_locationManager) return nullptr;
    if (auto city = _locationManager->GetPopupCity()) return city;
    return _locationManager->GetLocation(CurrentLocationUid());
}

void PlayerManager::SetCurrentLocation(const std::string& uid) {
    if (IsOnMap(uid)) Player()->PlayerDO().CurrentLocationUid = uid;
}

}  // namespace Zelk
