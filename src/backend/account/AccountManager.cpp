// Loading the player, and putting the server's save in that one's place.
#include "backend/account/AccountManager.h"

#include "backend/identity/RaveController.h"
#include "backend/rpc/ServerDemands.h"
#include "base/Clock.h"
#include "base/Hash.h"
#include "base/Patience.h"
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
#include "player/Ownership.h"
#include "player/Player.h"
#include "player/profile/LevelProgress.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/WalletCurrencies.h"

namespace Zelk {

SERVICE(AccountManager, IAccountManager, IPlayerKeeper, ISaveArrival);

namespace {

// It serves twice: as the limit of the waits in AskForNewerPlayer, and in TryUpdatePlayer as the
// age from which a waiting save is no longer taken for the newest.
constexpr double longestAnswer = 3;  // for which a player waits to go on

void LogoutAccount(IContext& context) {
    if (const auto account = context.Find<AccountManager>()) account->Logout();
}

// Null if it cannot be read.
std::shared_ptr<Player> PlayerOfGameData(std::string_view gameData) {
    // Bad Base64 and data that fails to decode with BadData end alike, in one log entry and null,
    // which the callers treat as if no save had come.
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

// It does not know the coins of a wonder that it has not heard of.
bool KnowsVipCoins(const PBGame::PBPlayer& record) { return record.NotValidatedVIPWonders.empty(); }

void WriteVipData(PBGame::PBPlayer& record, const BCSaveGameDataResponse& data) {
    // The entry is replaced, not added to, so the same answer may come twice without doubling the
    // coins.
    if (KnowsVipCoins(record)) record.Wallet->WalletCurrency[WalletCurrencies::VipCurrency] = {.Earned = data.VipCoins};
    // Locations that only this record knows stay, and those in both are not entered again.
    for (const std::string& location : data.VipClaimedLocations) {
        if (!std::ranges::count(record.ClaimedLocations, location)) record.ClaimedLocations.push_back(location);
    }
}

}  // namespace

GAME_HOOK(Ending, Account, LogoutAccount);

void AccountManager::InitializeByContext(IContext& context) {
    // This comes first because Memory() finds the preferences through it, and the uploader below
    // is built with Memory().
    _context = &context;
    _config = context.Resolve<IConfig>();
    _device = context.Resolve<MultiDevice>();
    _localGameSave = context.Resolve<LocalGameSave>();
    _profile = context.Resolve<Zelk::Profile>();
    _backend = context.Resolve<BrainCloudManager>();
    _rave = context.Resolve<RaveController>();
    _uploader.emplace(_backend, _localGameSave, Memory());
    // The player has to be there before the listeners below are added, for an answer of the server
    // is written into `_player`.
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
    const auto record = _localGameSave->Load(UserId());
    TurnToServer(Memories(), record->ServerId.Or(""));
    _player = std::make_shared<Player>(record);
    HandOver(*record, Memory().Device());
    // Noted before MigratePlayerProgress, so it describes the record without what that step
    // changes.
    Memory().Note(BelongingsOf(*record), SavesHere(*record));
    MigratePlayerProgress(*_player, *_config);
    _profile->Set(&ProfileDataModel::Uid, UserId());
    if (_profile->Country().empty()) _profile->Set(&ProfileDataModel::Country, _device->GetCountryCode());
    CheckDefaultAvatar();
    CheckDisplayName();
    // A sign-in was cut short and has left its name here. The backend still has the guest's.
    if (_rave->IsGuest() && !_profile->Data().RaveDisplayName.empty()) NoteSharedLook();
}

void AccountManager::Logout() {
    // Coroutines that are still waiting look at this flag when they go on: Authenticate then gives
    // up, and LocalGameSaved passes nothing to the uploader any more.
    _hasLoggedOut = true;
    _serverProgress.reset();
    _uploader->Forget();
}

void AccountManager::OnConnectivityChanged(bool isReachable) {
    if (!isReachable) return;
    // A login that succeeds sends the profile and resumes the uploader itself, so nothing else is
    // started here.
    if (_hasLoginFailed) return RetryFailedLogin();
    UpdateRemoteUserProfileIfNeeded();
    if (_processing.IsDone() && _login.IsDone()) _uploader->Resume();
}

void AccountManager::ValidatePlayerState(Player& player) {
    UpdateMetagameProgression(player);
    // Every save validated here gets the next number of this device; LocalGameSaved attaches it to
    // the bytes.
    SavesHere(player.PlayerDO())++;
    // An answer of the server or the end of an animation may have come between a tap and what follows from it.
    constexpr double longestOutcome = 15;
    const double now = base::Clock::RealTime(), former = std::exchange(_lastSave, now);
    // A save counts as a deed if one was noted since the save before, or less than 15 ago. With a
    // deed at 100 and saves at 104, 112 and 120, the first two count; at 120 the former save was
    // at 112 and the deed is 20 old.
    if (_lastDeed >= former || now - _lastDeed < longestOutcome) DeedsOf(player.PlayerDO())++;
}

void AccountManager::NoteDeed() { _lastDeed = base::Clock::RealTime(); }

int& AccountManager::SavesHere(PBGame::PBPlayer& record) const { return SavesOfDevice(record, Memory().Device()); }

SaveMemory AccountManager::Memory() const { return SaveMemory(*_context->Resolve<Preferences>()); }

void AccountManager::LocalGameSaved(PlayerSavedGame savedGame) {
    if (_hasLoggedOut) return;
    NumberedSave save{std::move(savedGame), SavesHere(_player->PlayerDO())};
    // While the server's choice is pending, nothing is uploaded. Only the latest save is kept, for
    // HasGoneOnMeanwhile to judge.
    if (!RemoteProgressSelected()) return _uploader->Upload(std::move(save));
    _savedMeanwhile = std::move(save);
}

base::Async<bool> AccountManager::UntilSaveArrived() {
    const auto player = _player;
    NoteDeed();  // the server will forget it, so no other device gets it in any other way
    auto saving = _context->Resolve<IPlayerManager>()->ForceSave();
    const bool isSaved = co_await saving;
    if (!isSaved || RemoteProgressSelected()) co_return false;
    const bool isAccepted = co_await _uploader->UntilAccepted();
    // If another player was put in place during the wait, the accepted save says nothing about the
    // present one.
    if (player != _player) co_return false;
    co_return isAccepted;
}

// Once the player's services stand, only they know whether the record is in the middle of a change.
void AccountManager::UploadPlayer() {
    if (IsLoggedIn()) {
        _context->Resolve<IPlayerManager>()->ForceSave();
        return;
    }
    // Before LoginQuillon the record is encoded here and goes the way of any local save, so it too
    // is set aside if the server's save waits.
    LocalGameSaved({.Bytes = std::make_shared<std::string>(base::Encode(_player->PlayerDO())),
                    .MaxLevel = TryGetPlayerProgress(*_player)});
}

void AccountManager::LookForNewerPlayer() {
    if (_asking.IsDone()) _asking = AskForNewerPlayer();
}

// Any answer to a save or a sign-in tells.
base::Async<> AccountManager::AskForNewerPlayer() {
    // One patience serves both loops: what the wait for the login uses up is missing for the
    // answer to the save.
    base::Patience patience("word of the player's other devices", longestAnswer);
    while (!_login.IsDone() && !RemoteProgressSelected() && patience.Lasts()) co_await base::NextFrame();
    if (!IsSignedIn() || RemoteProgressSelected()) co_return;
    auto saving = _context->Resolve<IPlayerManager>()->ForceSave();
    co_await saving;
    // Not awaited directly, because it may take longer than the patience lasts; the loop looks
    // once a frame instead. The answer itself arrives through UpdateLocalPlayerWithServerData.
    const auto answer = _uploader->UntilAccepted();
    while (!answer.IsDone() && patience.Lasts()) co_await base::NextFrame();
}

base::Async<bool> AccountManager::HasNewerPlayer() {
    while (!_asking.IsDone()) co_await base::NextFrame();
    co_return RemoteProgressSelected();
}

// One that is further ahead is no older state of this player: he may have come back to an account.
bool AccountManager::IsOwnLatecomer(std::string_view gameData) const {
    // Data that this uploader has not sent is not even decoded. With the player at level 40, a
    // sent save of level 38 or 40 is a latecomer, but one of level 43 is not.
    const auto player = _uploader->HasSent(gameData) ? PlayerOfGameData(gameData) : nullptr;
    return player && TryGetPlayerProgress(*player) <= TryGetPlayerProgress(*_player);
}

// There are three ways out: an own latecomer is answered with the present player, any other save
// waits in `_serverProgress`, and an answer without a save leaves the local player in place.
void AccountManager::UpdateLocalPlayerWithServerData(const BCSaveGameDataResponse& data) {
    _bucketId = data.VantorBucketId.Or("");
    if (!data.GameData.IsEmpty() && IsOwnLatecomer(*data.GameData)) {
        Memory().Forget();
        return UploadPlayer();
    }
    if (!data.GameData.IsEmpty()) {
        _serverProgress = data;
        _serverProgressCame = base::Clock::Stopwatch();
        _prefersServer = false;
        // Only what is saved after this answer may count as having gone on, so an earlier save
        // must not remain.
        _savedMeanwhile.reset();
        _uploader->Forget();
        // A save that the memory already knows by its hash waits like others, but calls for no
        // curtain.
        const bool isKnown = Memory().UntouchedSave() == base::Hash(*data.GameData);
        if (IsLoggedIn() && !isKnown) NewerPlayerWaits.Guarded();
        return;
    }
    _serverProgress.reset();  // it may have been another account's
    UpdateVipCoins(data);
    LocalPlayerKept.Guarded();
    SetAdminGifts(data);
}

// Once the wallets stand, the record only follows them.
void AccountManager::UpdateVipCoins(const BCSaveGameDataResponse& data) {
    WriteVipData(_player->PlayerDO(), data);
    if (IsLoggedIn() && KnowsVipCoins(_player->PlayerDO()))
        _playerContext->Resolve<IWalletManager>()->SetVipCoins(data.VipCoins);
}

void AccountManager::SetAdminGifts(const BCSaveGameDataResponse& data) {
    // Both are stored before the event, so a listener that asks for the list finds the one that
    // belongs to these totals.
    _adminGifts = data.AdminGifts;
    _adminGiftList = data.AdminGiftList;
    AdminGiftsUpdated.Guarded(_adminGifts);
}

// Since the server has preferred its save.
base::Async<bool> AccountManager::HasGoneOnMeanwhile() {
    if (!IsLoggedIn()) co_return false;
    // The present state has to be saved first, so that the exchange below finds it in
    // `_savedMeanwhile`.
    auto saving = _context->Resolve<IPlayerManager>()->ForceSave();
    co_await saving;
    const auto saved = std::exchange(_savedMeanwhile, std::nullopt);
    if (!saved) co_return false;
    // The work holds its own share of the encoded bytes and does not touch the record, which may
    // change meanwhile.
    auto comparing = base::Work([bytes = saved->game.Bytes] { return BelongingsOf(*bytes); });
    const Belongings belongings = co_await comparing;
    Memory().Note(belongings, saved->number);
    co_return !Memory().IsUntouched();
}

base::Async<> AccountManager::TryUpdatePlayer() {
    co_await HasNewerPlayer();
    if (!_nextServer.empty()) co_await TurnToNextServer();
    if (Connectivity::Reachable) RetryFailedLogin();
    if (!_serverProgress) co_return;
    // Measured before the save is taken up, which may wait. A save that came 2 ago is taken and
    // that is all; after 10 it is taken, the server is asked once more, and what that brings is
    // taken too.
    const bool isNewest = base::Clock::Stopwatch() - _serverProgressCame < longestAnswer;
    co_await TakeUpServersSave();
    if (isNewest) co_return;
    co_await AskForNewerPlayer();  // it was when it came
    co_await TakeUpServersSave();
}

base::Async<> AccountManager::TakeUpServersSave() {
    if (!_serverProgress) co_return;
    bool hasGoneOn = false;
    if (!_prefersServer) hasGoneOn = co_await HasGoneOnMeanwhile();
    // Taken out only after the wait, during which a newer answer may have replaced it or Logout
    // may have cleared it. An unreadable save is dropped here too, and the local player stays.
    const auto data = std::exchange(_serverProgress, std::nullopt);
    const auto player = data ? PlayerOfGameData(*data->GameData) : nullptr;
    if (!player) co_return;

    TurnToServer(player->PlayerDO(), _player->PlayerDO().ServerId.Or(""));
    KeepLaterStates(player->PlayerDO(), _player->PlayerDO());
    WriteVipData(player->PlayerDO(), *data);
    MigratePlayerProgress(*player, *_config);
    // The device may have overtaken it while it waited.
    const auto own = TryGetPlayerProgress(*_player), servers = TryGetPlayerProgress(*player);
    // Compared only now, when both have been migrated. Level 13 against 12 keeps the device's
    // player even if the newer one was preferred; 12 against 12 keeps him only if he has gone on;
    // 12 against 13 takes the server's.
    if (own > servers || (own == servers && hasGoneOn)) {
        // `_serverProgress` is empty by now, so it no longer keeps this save from being uploaded.
        UploadPlayer();
        UpdateRemoteUserProfileIfNeeded();
        co_return;
    }
    PBGame::PBPlayer& record = player->PlayerDO();
    // The record still holds the server's count of this device's saves here. The test has to come
    // before that count is raised and before TakeUp renews the memory.
    if (own > 0 && Memory().HasMoreThanAfter(SavesHere(record))) Memory().NoteLostDeeds();
    HandOver(record, Memory().Device());
    // What he has chosen for his next level.
    record.Inventory->EquippedAutoBoosters = _player->Inventory().EquippedAutoBoosters();
    player->Inventory().BonusBooster = _player->Inventory().BonusBooster;
    // The count must not fall, or numbers would be given out twice: with 30 in the server's record
    // and 34 here, the next save is 35.
    SavesHere(record) = std::max(SavesHere(record), SavesHere(_player->PlayerDO()));
    Memory().TakeUp(*data->GameData, BelongingsOf(record));
    // UpdateLocalPlayerWithServerData returns before announcing gifts when a save waits, so they
    // are told only now that it is adopted.
    SetAdminGifts(*data);
    co_await PutInPlace(player);
}

base::Async<> AccountManager::PutInPlace(std::shared_ptr<Player> player) {
    const auto replaced = std::exchange(_player, player);  // lives until all have turned to the new one
    // Encoded before the hooks and listeners below can change the record. Storing starts at once
    // but is awaited last, so the services turn to the new player without waiting for it.
    const auto bytes = std::make_shared<std::string>(base::Encode(player->PlayerDO()));
    auto storing = _localGameSave->StoreAsync(bytes, UserId());
    if (IsLoggedIn()) RunGameHooks(GameMoment::PlayerServicesMade, *_playerContext);
    ProfileUpdated.Guarded(*player);
    co_await storing;
}

}  // namespace Zelk
