// Loading the player, and putting the server's save in that one's place.
#include "backend/account/AccountManager.h"

#include "backend/identity/RaveController.h"
#include "backend/rpc/ServerDemands.h"
#include "base/Record.h"
#include "config/ProtobufSerializer.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/device/ResetPlayer.h"
#include "core/formats/Base64.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/profile/LevelProgress.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/WalletCurrencies.h"

namespace Zelk {

SERVICE(AccountManager, IAccountManager, IPlayerKeeper);

namespace {

void LogoutAccount(IContext& context) {
    if (const auto account = context.Find<AccountManager>()) account->Logout();
}

// Null if it cannot be read.
std::shared_ptr<Player> PlayerOfGameData(std::string_view gameData) {
    try {
        const auto packed = FromBase64(gameData);
        if (!packed) throw base::BadData("it is no Base64");
        const auto record = std::make_shared<PBGame::PBPlayer>();
        base::Decode(ProtobufSerializer::Decompress(*packed), *record);
        return std::make_shared<Player>(record);
    } catch (const base::BadData& error) {
        BDebug::LogError(LogCat::General, "The server's save cannot be read: {}", error.what());
        return nullptr;
    }
}

void WriteVipData(PBGame::PBPlayer& record, const BCSaveGameDataResponse& data) {
    if (data.VipCoins > 0) record.Wallet->WalletCurrency[WalletCurrencies::VipCurrency] = {.Earned = data.VipCoins};
    for (const std::string& location : data.VipClaimedLocations) {
        if (!std::ranges::count(record.ClaimedLocations, location)) record.ClaimedLocations.push_back(location);
    }
}

}  // namespace

GAME_HOOK(Ending, Account, LogoutAccount);

void AccountManager::InitializeByContext(IContext& context) {
    _context = &context;
    _config = context.Resolve<IConfig>();
    _device = context.Resolve<MultiDevice>();
    _localGameSave = context.Resolve<LocalGameSave>();
    _profile = context.Resolve<Zelk::Profile>();
    _backend = context.Resolve<BrainCloudManager>();
    _rave = context.Resolve<RaveController>();
    _uploader.emplace(_backend, _localGameSave);
    LoadAccount();

    _uploader->Answered.Add(this, &AccountManager::UpdateLocalPlayerWithServerData);
    Connectivity::Changed.Add(this, &AccountManager::OnConnectivityChanged);
    const auto messages = context.Resolve<MessageDispatcher>();
    messages->AddListener<ForceSyncEvent>(this, [this](const ForceSyncEvent&) { Synchronize(); });
    messages->AddListener<SessionRenewEvent>(this, [this](const SessionRenewEvent&) { Synchronize(); });
    context.Resolve<ResetPlayer>()->DeleteLocalData.Add(this, [this] {
        Logout();
        _backend->Logout();
    });
}

void AccountManager::LoadAccount() {
    _player = std::make_shared<Player>(_localGameSave->Load(UserId()));
    MigratePlayerProgress(*_player, *_config);
    _profile->Set(&ProfileDataModel::Uid, UserId());
    if (_profile->Country().empty()) _profile->Set(&ProfileDataModel::Country, _device->GetCountryCode());
    CheckDefaultAvatar();
    CheckDisplayName();
}

void AccountManager::Logout() {
    _hasLoggedOut = true;
    _serverProgress.reset();
    _uploader->Forget();
}

void AccountManager::OnConnectivityChanged(bool isReachable) {
    if (!isReachable) return;
    if (_hasLoginFailed) return RetryFailedLogin();
    UpdateRemoteUserProfileIfNeeded();
    if (_processing.IsDone() && _login.IsDone()) _uploader->Resume();
}

void AccountManager::ValidatePlayerState(Player& player) { UpdateMetagameProgression(player); }

void AccountManager::LocalGameSaved(PlayerSavedGame savedGame) {
    if (!RemoteProgressSelected() && !_hasLoggedOut) _uploader->Upload(std::move(savedGame));
}

// Once the player's services stand, only they know whether the record is in the middle of a change.
void AccountManager::UploadPlayer() {
    if (IsLoggedIn()) {
        _context->Resolve<IPlayerManager>()->ForceSave();
        return;
    }
    LocalGameSaved({.Bytes = std::make_shared<std::string>(base::Encode(_player->PlayerDO())),
                    .MaxLevel = TryGetPlayerProgress(*_player)});
}

void AccountManager::UpdateLocalPlayerWithServerData(const BCSaveGameDataResponse& data) {
    _bucketId = data.VantorBucketId.Or("");
    if (!data.GameData.IsEmpty()) {
        _serverProgress = data;
        _uploader->Forget();
        return;
    }
    _serverProgress.reset();  // it may have been another account's
    UpdateVipCoins(data);
    LocalPlayerKept.Guarded();
    SetAdminGifts(data.AdminGifts);
}

// Once the wallets stand, the record only follows them.
void AccountManager::UpdateVipCoins(const BCSaveGameDataResponse& data) {
    WriteVipData(_player->PlayerDO(), data);
    if (IsLoggedIn()) _playerContext->Resolve<IWalletManager>()->SetVipCoins(data.VipCoins);
}

void AccountManager::SetAdminGifts(const AdminGiftTotals& gifts) {
    _adminGifts = gifts;
    AdminGiftsUpdated.Guarded(_adminGifts);
}

base::Async<> AccountManager::TryUpdatePlayer() {
    if (Connectivity::Reachable) RetryFailedLogin();
    const auto data = std::exchange(_serverProgress, std::nullopt);
    const auto player = data ? PlayerOfGameData(*data->GameData) : nullptr;
    if (!player) co_return;

    WriteVipData(player->PlayerDO(), *data);
    MigratePlayerProgress(*player, *_config);
    // The device may have overtaken it while it waited.
    if (TryGetPlayerProgress(*_player) > TryGetPlayerProgress(*player)) {
        UploadPlayer();
        UpdateRemoteUserProfileIfNeeded();
        co_return;
    }
    const auto replaced = std::exchange(_player, player);  // lives until all have turned to the new one
    auto storing =
        _localGameSave->StoreAsync(std::make_shared<std::string>(base::Encode(player->PlayerDO())), UserId());
    if (IsLoggedIn()) RunGameHooks(GameMoment::PlayerServicesMade, *_playerContext);
    SetAdminGifts(data->AdminGifts);
    ProfileUpdated.Guarded(*player);
    co_await storing;
}

}  // namespace Zelk
