/*
 * Keeps the player's lives: the count is a wallet balance, while the maximum and the times are
 * fields of the player's record. Init does a first Update and then hooks it to the frame; each
 * Update takes up a changed player, repairs a negative balance, adds the lives that are due and
 * reports when endless lives begin or end. Times are stored as server seconds, so a refill goes on
 * while the game is closed. Items for endless lives are turned into an end time as soon as they
 * arrive.
 */
#include "player/LivesManager.h"

#include "base/Frame.h"
#include "config/tables/Boosters.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "core/time/TimeText.h"
#include "player/InventoryIds.h"
#include "player/Player.h"
#include "player/wallet/TransactionTag.h"
#include "player/wallet/WalletCurrencies.h"

namespace Zelk {

SERVICE(LivesManager, ILivesManager);

static void InitLives(IContext& context) { context.Resolve<LivesManager>()->Init(); }
GAME_HOOK(PlayerServicesMade, Lives, InitLives);

namespace {

// 24 * 60 minutes make 86400 seconds, the furthest ahead that applying an item can move the end.
constexpr int64_t MaxInfiniteSeconds = InventoryItems::MostEndlessMinutes * 60;
constexpr int MostLives = 1'000'000;  // a save may hold any number
constexpr const char* LifeLifterIAPUid = "com.kestrune.ag.others.lifelifter";

}  // namespace

void LivesManager::InitializeByContext(IContext& context) {
    _playerManager = context.Resolve<IPlayerManager>();
    _walletManager = context.Resolve<IWalletManager>();
    _config = context.Resolve<IConfig>();
    _config->OnConfigUpdated.Add(this, &LivesManager::SetupConfig);
}

void LivesManager::ReleaseByContext(IContext&) {
    base::Frame::Update.Remove(this, &LivesManager::Update);
    if (_config) _config->OnConfigUpdated.Remove(this, &LivesManager::SetupConfig);
    // The player may be gone by now, so the listener is removed only if he still exists.
    if (auto player = _followed.lock()) player->Inventory().OnAddedItemToInventoryEvent.RemoveAll(this);
    _walletManager = nullptr;
    _playerManager = nullptr;
}

void LivesManager::Init() {
    // Makes Update treat the current player as new, so that his config values and refill state are
    // set up before the first frame.
    _followed.reset();
    Update();
    base::Frame::Update.Add(this, &LivesManager::Update);
}

void LivesManager::SetupConfig(const ConfigUpdate& update) {
    // Without a player there is no record to hold the maximum; FollowPlayer reads the config once
    // there is one.
    if (update.Has<LivesConfig>() && _playerManager && _playerManager->Player()) ReadConfig();
}

void LivesManager::ReadConfig() {
    auto rows = _config->Get<LivesConfig>();
    if (rows.empty()) return;
    const LivesConfig& row = *rows.begin()->second;
    _refillDurationInSec = row.LifeRefillDurationInSeconds;
    if (row.LifeLifterPackExtraLives > 0) _lifeLifterExtraLives = row.LifeLifterPackExtraLives;
    int& maxLives = _playerManager->Player()->PlayerDO().MaxLives;
    maxLives = std::max(maxLives, row.MaxLives);  // what a player once had is not taken away
}

// --- What there is ---

int LivesManager::NumberOfLives() const {
    // Without a wallet the count equals the maximum, so no life seems to be missing.
    if (!_walletManager) return MaxLives();
    int64_t lives = _walletManager->Balance().GetCurrencyDelta(WalletCurrencies::LifeCurrency);
    // Both this and MaxLives stay within a million, so their difference fits an int whatever the
    // save holds.
    return int(std::clamp<int64_t>(lives, -MostLives, MostLives));
}

int LivesManager::MaxLives() const {
    auto player = _playerManager ? _playerManager->Player() : nullptr;
    if (!player) return 0;
    // Adding in 64 bits lets a huge saved maximum reach the clamp without overflowing.
    int64_t extra = player->PlayerDO().LifeLifterApplied ? _lifeLifterExtraLives : 0;
    return int(std::clamp<int64_t>(player->PlayerDO().MaxLives + extra, 0, MostLives));
}

bool LivesManager::IsInfiniteLivesActive() const { return TimeTillInfiniteLivesEnd() > 0; }

int64_t LivesManager::TimeTillInfiniteLivesEnd() const {
    return std::max<int64_t>(_playerManager->Player()->PlayerDO().InfiniteLifeEndTimestamp - ServerSeconds(), 0);
}

int64_t LivesManager::TimeTillLifeRefill() const {
    // Can be 0 or less while a due life still waits for the next Update.
    return HasMaxLives() ? 0 : _playerManager->Player()->PlayerDO().NextLifeTimestamp - ServerSeconds();
}

int64_t LivesManager::TimeTillAllLivesRefill() const {
    // The next life has its own time, and each further one takes a full interval. With 2 of 5
    // lives, 100 seconds to go and an interval of 1800, that is 100 + 2 * 1800 = 3700.
    return HasMaxLives() ? 0 : TimeTillLifeRefill() + (MaxLives() - NumberOfLives() - 1) * _refillDurationInSec;
}

bool LivesManager::LifeLifterApplied() const { return _playerManager->Player()->PlayerDO().LifeLifterApplied; }

int LivesManager::LossStreak() const { return _playerManager->Player()->PlayerDO().Stats->GlobalLossStreak; }
void LivesManager::AddLossToStreak() { _playerManager->Player()->IncLossStreak(); }
void LivesManager::ResetLossStreak() { _playerManager->Player()->ResetLossStreak(); }

// --- Giving and taking ---

void LivesManager::AddLife(const LivesData& livesData) {
    if (livesData.Count < 1) return;
    int room = (livesData.IsIgnoreCap ? MaxLivesWithCap() : MaxLives()) - NumberOfLives();
    Transaction transaction;
    // With 7 lives and a maximum of 5 the room is -2; raising it to 0 keeps a gift from taking
    // lives away. The transaction and the events below follow even when nothing is added.
    transaction.Earn(WalletCurrencies::LifeCurrency, std::min(livesData.Count, std::max(room, 0)))
        .SetIsHidden(livesData.Hidden);
    if (!livesData.Category.empty()) {
        transaction.SetAnalyticsData(livesData.Category, livesData.Family, livesData.Item);
    }
    const std::string& tag = livesData.OverridenTransactionTag;
    if (!livesData.Hidden) transaction.AddTag(tag.empty() ? TransactionTag::Lives : tag);
    _walletManager->MakeTransaction(transaction);
    LifeCountChangeEvent.Guarded(livesData.Hidden);
    if (HasMaxLives()) LivesFullyRefilledEvent.Guarded(livesData.Hidden);
}

void LivesManager::SpendLife(bool hidden) {
    _walletManager->MakeTransaction(Transaction().Spend(WalletCurrencies::LifeCurrency, 1).SetIsHidden(hidden));
    LifeCountChangeEvent.Guarded(true);
}

void LivesManager::ApplyLifeLifter() {
    // Has to come first, because MaxLives counts the extra lives only with this flag: 3 of 5 lives
    // and 3 extra make 8 - 3 = 5 to add.
    _playerManager->Player()->PlayerDO().LifeLifterApplied = true;
    AddLife({.Count = MaxLives() - NumberOfLives(), .OverridenTransactionTag = TransactionTag::IAP});
    _playerManager->Save();  // also when there was nothing to fill up
}

// --- Time ---

void LivesManager::Update() {
    if (!_playerManager || !_playerManager->Player()) return;
    // The order counts: FollowPlayer sets the interval and the refill state for this player, and a
    // negative balance is lifted before due lives are added.
    FollowPlayer();
    CheckForNegativeLives();
    UpdateRefilling();
    UpdateInfiniteLives();
}

// The player may be another one than in the last frame.
void LivesManager::FollowPlayer() {
    auto player = _playerManager->Player();
    if (_followed.lock() == player) return;
    _followed = player;
    ReadConfig();
    // A damaged clock may have left any number.
    for (int64_t* time : {&player->PlayerDO().NextLifeTimestamp, &player->PlayerDO().InfiniteLifeEndTimestamp}) {
        *time = std::clamp<int64_t>(*time, 0, ServerSeconds() + MaxInfiniteSeconds * 365);
    }
    // Raises the maximum, so it has to come before the refill state is worked out below. Unlike
    // ApplyLifeLifter, it adds no lives.
    if (player->HasPurchased(LifeLifterIAPUid)) player->PlayerDO().LifeLifterApplied = true;
    player->Inventory().OnAddedItemToInventoryEvent.Add(this, &LivesManager::ApplyInfiniteLivesFromInventory);
    // Turns items that were there before the listener into time; the arguments are not used.
    ApplyInfiniteLivesFromInventory("", 0);
    _isRefilling = !HasMaxLives();  // a refill that was under way when this player was saved goes on from its own time
}

void LivesManager::CheckForNegativeLives() {
    int lives = NumberOfLives();
    if (lives >= 0) return;
    if (lives == -1) {
        BDebug::LogError(LogCat::General, "Negative lives detected: -1, restoring to 0");
        AddLife({.Count = 1, .Hidden = true});
    } else {
        BDebug::LogError(LogCat::General, "Negative lives are too big: {}, full restore", lives);
        // AddLife cuts this down to the room there is: from -4 with a maximum of 5, it earns 9.
        AddLife({.Count = INT_MAX, .Hidden = true});
    }
}

void LivesManager::UpdateRefilling() {
    // RefillDueLives divides by the interval, so it must be positive by then.
    if (_refillDurationInSec <= 0) return;
    int64_t& next = _playerManager->Player()->PlayerDO().NextLifeTimestamp;
    int64_t now = ServerSeconds();
    if (HasMaxLives()) {
        // While lives are full, no refill time may lie ahead. It is set to now when they have just
        // become full or when it is not yet past; an older time stays.
        if (_isRefilling || now <= next) next = now;
        _isRefilling = false;
    } else if (!_isRefilling) {
        _isRefilling = true;
        // The first life missing after a full count starts a whole interval.
        next = now + _refillDurationInSec;
        LifeRefillScheduledEvent.Guarded(true);
    } else if (now >= next) {
        RefillDueLives(now);
    } else if (next - now > _refillDurationInSec) {
        next = now + _refillDurationInSec;  // the clock went back
    }
}

// One life for each interval that has passed, also while the game was closed.
void LivesManager::RefillDueLives(int64_t now) {
    int64_t& next = _playerManager->Player()->PlayerDO().NextLifeTimestamp;
    // The life at the stored time is due as well, hence the + 1. With an interval of 1800 and 4000
    // seconds past that time, 2 + 1 = 3 lives are due; the time moves on by 5400, which leaves
    // 1400 until the next.
    int64_t due = (now - next) / _refillDurationInSec + 1;
    next += due * _refillDurationInSec;
    // The time has already moved on, so listeners called by AddLife see the coming refill and not
    // the one just booked.
    AddLife({.Count = int(std::min<int64_t>(due, INT_MAX)), .Hidden = true});
}

void LivesManager::UpdateInfiniteLives() {
    // Acts only on a change, so listeners hear once when endless lives begin and once when they
    // run out.
    if (_isInfinite == IsInfiniteLivesActive()) return;
    _isInfinite = !_isInfinite;
    LifeCountChangeEvent.Guarded(true);
}

// Each such item is a minute. Spending them comes back here and finds none.
void LivesManager::ApplyInfiniteLivesFromInventory(const std::string&, int64_t) {
    auto player = _playerManager ? _playerManager->Player() : nullptr;
    int minutes = player ? player->Inventory().GetItemCount(InventoryItems::InfLife) : 0;
    if (minutes < 1) return;
    player->Inventory().SpendItem(InventoryItems::InfLife, minutes);
    int64_t& end = player->PlayerDO().InfiniteLifeEndTimestamp;
    // Running time is extended, while time that has run out counts from now. With 23 hours left,
    // 120 more minutes would make 25 hours and are cut to 24.
    end = std::min(std::max(ServerSeconds(), end) + int64_t(minutes) * 60, ServerSeconds() + MaxInfiniteSeconds);
    // The items and the end time were changed without a transaction, so the save has to be asked
    // for.
    _playerManager->Save();
}

}  // namespace Zelk
