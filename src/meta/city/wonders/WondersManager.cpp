/*
 * Builds the list of wonders from the config and works out how each stands from the player's
 * record and levels. The list holds table data only, sorted by level, and queries hand out
 * refreshed copies. Real wonders are restored through TryToRestoreWonder, which passes the reward
 * and the marking of the record to one grant. Wins are noted as levels are passed,
 * ValidateWondersState later restores what was earned but left, and TakeUnseenWonder hands that
 * over to be shown. VIP coins also stay on a list in the record until the server has accepted the
 * claim.
 */
#include "meta/city/wonders/WondersManager.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "base/Clock.h"
#include "config/tables/Map.h"
#include "config/tables/Store.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/flow/FlowMessages.h"
#include "logic/locks/ILockManager.h"
#include "meta/city/PopupCity.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/LevelSelectionHelper.h"
#include "player/OpenDeeds.h"
#include "player/PeriodLedger.h"
#include "player/Player.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "player/wallet/WalletCurrencies.h"
#include "protocol/backend/Vip.h"

namespace Zelk {

SERVICE(WondersManager, IBuilder, IHudCity);

static void ValidateWonders(IContext& context) { context.Resolve<WondersManager>()->ValidateWondersState(); }
GAME_HOOK(PlayerServicesMade, Features, ValidateWonders);

// In place of the moment of the win: the wonder stands and is paid, and nobody has told the player.
constexpr int paidUnseen = -1;

// This needs a loaded player, which is why ValidateWondersState checks for one before it touches
// any wonder.
static PBGame::PBPlayer& RecordIn(const IContext& context) {
    return context.Resolve<IPlayerManager>()->Player()->PlayerDO();
}

// The entry is made if it is missing, so even a question about a wonder can add one to the record.
// NoteAsPaid uses Find to avoid that.
static PBGame::PBMapPlaceable& PlaceableIn(PBGame::PBPlayer& record, const std::string& wonderUid) {
    auto& placeable = record.Placeables[wonderUid];
    placeable.Uid = wonderUid;
    return placeable;
}

void WondersManager::InitializeByContext(IContext& context) {
    _context = &context;
    _config = context.Resolve<IConfig>();
    _locations = context.Resolve<ILocationManager>();
    _config->OnConfigUpdated.Add(this, &WondersManager::OnConfigUpdated);
    _locations->LevelPassed.Add(this, &WondersManager::OnLevelPassed);
    // Only the table is read here. What depends on the player's record waits for the
    // ValidateWonders hook.
    SetupConfigs();
}

// --- From the table ---

static Wonder WonderOfRow(std::shared_ptr<const MapPlaceableConfig> row, int vipCoins) {
    Wonder wonder;
    wonder.Uid = row->Uid;
    wonder.LocationUid = row->LocationUid;
    wonder.LevelUid = row->LevelUid;
    wonder.POIEntityUid = row->BlueprintUid;
    wonder.IsFake = row->Fake;
    std::string_view number = row->LevelUid;
    // A level's uid is its city's uid and a number, so "paris12" in the city "paris" leaves "12".
    if (number.starts_with(row->LocationUid)) number.remove_prefix(row->LocationUid.size());
    wonder.SortOrder = wonder.TargetStars = LevelSelectionHelper::GetLevelIndex(number);
    if (row->RewardFb.empty()) base::LogError("Wonder: {} doesn't have configured reward", row->Uid);
    for (const auto& [id, amount] : row->RewardFb) wonder.Reward[id] = amount;
    // This replaces an amount of the same currency from the row. At zero the row's own rewards
    // stand.
    if (vipCoins > 0) wonder.Reward[WalletCurrencies::VipCurrency] = vipCoins;
    // Moved last, because everything above still reads the row.
    wonder.Config = std::move(row);
    return wonder;
}

void WondersManager::SetupConfigs() {
    constexpr int usualVipCoins = 10;
    const auto vip = _config->TryGetDefaultFromDictionary<VIPProductsMetaConfg>();
    _wonders.clear();
    for (const auto& [uid, row] : _config->Get<MapPlaceableConfig>()) {
        _wonders.push_back(WonderOfRow(row, vip ? vip->VipCoinsPerWonder : usualVipCoins));
    }
    // The price loop below and the walks through a city, which stop at the first match or keep the
    // last, depend on this order.
    std::ranges::stable_sort(_wonders, {}, &Wonder::SortOrder);

    std::map<std::string, const Wonder*> lastOfCity;
    for (Wonder& wonder : _wonders) {
        // Fake wonders stay out of the chain: one at level 8 between real ones at 5 and 12 leaves
        // the later price at 7.
        if (wonder.IsFake) continue;
        // The exchange yields the city's previous wonder and puts this one in its place. For
        // wonders at levels 5 and 12 the prices are 5 and 7; the first unlocks with the city's
        // level 1, the second with level 5. The pointers hold because the list does not grow in
        // this loop.
        const Wonder* before = std::exchange(lastOfCity[wonder.LocationUid], &wonder);
        wonder.UnlockLevelUid = before ? before->LevelUid : wonder.LocationUid + "1";
        wonder.StarsPrice = wonder.TargetStars - (before ? before->TargetStars : 0);
    }
}

void WondersManager::OnConfigUpdated(const ConfigUpdate& update) {
    if (!update.Has<MapPlaceableConfig>() && !update.Has<VIPProductsMetaConfg>()) return;
    SetupConfigs();
    if (update.Has<MapPlaceableConfig>()) ValidateWondersState();
}

// A wonder whose level is no longer passed, or whose city is locked again, also loses its mark in the record.
Wonder WondersManager::Refreshed(Wonder wonder) const {
    const auto level = _locations->GetLevelState(wonder.LevelUid);
    const bool isOpen = level && _locations->IsLocationUnlocked(wonder.LocationUid);
    const bool isPassed = isOpen && level->Stage > 0;
    // A reference into the record, so the assignments below also change what the next save writes.
    bool& restored = PlaceableIn(RecordIn(*_context), wonder.Uid).Inaugurated;
    if (wonder.IsFake) {
        restored = isPassed;
    } else if (_context->Resolve<ILockManager>()->IsLocked(wonder.LocationUid, LockItemType::Location)) {
        restored = false;
    } else if (isOpen) {
        wonder.UnlockLevelReached = _locations->GetLevelStage(wonder.UnlockLevelUid) > 0;
        wonder.TargetLevelReached = isPassed;
        // This can take the mark away but never set it; for a real wonder MarkRestored does that.
        // If an unlocked city has no state for the level, this branch is skipped: the mark stays
        // as it was and both level flags stay false.
        restored &= isPassed;
    }
    wonder.Restored = restored;
    wonder.JustRevealed = restored && _justRevealed.contains(wonder.Uid);
    return wonder;
}

// --- Which there are ---

std::vector<Wonder> WondersManager::WondersOf(std::string locationUid) {
    if (locationUid.empty()) locationUid = _context->Resolve<IPlayerManager>()->CurrentLocationUid();
    std::vector<Wonder> wonders;
    for (const Wonder& wonder : _wonders) {
        if (wonder.LocationUid == locationUid) wonders.push_back(Refreshed(wonder));
    }
    return wonders;
}

std::vector<Wonder> WondersManager::GetWondersByLocationUid(const std::string& locationUid) {
    auto wonders = WondersOf(locationUid);
    if (wonders.empty()) base::LogError("Couldn't find wonders with location {}", locationUid);
    return wonders;
}

std::optional<Wonder> WondersManager::GetWonderByUid(std::string_view uid) {
    const auto found = std::ranges::find(_wonders, uid, &Wonder::Uid);
    if (found != _wonders.end()) return Refreshed(*found);
    // Returned as it is, without Refreshed, so it gets no entry in the record.
    if (uid == FakeWonder.Uid) return FakeWonder;
    base::LogError("Missing data for placeable: {}", uid);
    return std::nullopt;
}

std::optional<Wonder> WondersManager::WonderByLevelUid(std::string_view levelUid) {
    const auto found = std::ranges::find(_wonders, levelUid, &Wonder::LevelUid);
    // A level without a wonder is an ordinary answer here, since OnLevelPassed asks for whatever
    // level was passed, so nothing is logged.
    return found == _wonders.end() ? std::nullopt : std::optional(Refreshed(*found));
}

std::optional<Wonder> WondersManager::GetCurrentWonderOnLocation(const std::string& locationUid, bool ignoreFake) {
    std::optional<Wonder> current;
    for (const Wonder& wonder : WondersOf(locationUid)) {
        if (ignoreFake && wonder.IsFake) continue;
        // Kept before the test, so a city where everything is restored gives its last wonder, and
        // only a city without any gives none.
        current = wonder;
        if (!wonder.Restored) break;
    }
    return current;
}

std::optional<Wonder> WondersManager::GetFirstNotRestoredWonderOnLocation(const std::string& locationUid) {
    const auto wonder = GetCurrentWonderOnLocation(locationUid, true);
    if (wonder && !wonder->Restored) return wonder;
    base::LogWarning("Couldn't find any non completed wonders on location {}", locationUid);
    return std::nullopt;
}

std::optional<Wonder> WondersManager::GetLastRestoredWonderOnLocation(const std::string& locationUid) {
    std::optional<Wonder> last;
    for (const Wonder& wonder : WondersOf(locationUid)) {
        if (wonder.Restored) last = wonder;
    }
    return last;
}

bool WondersManager::IsAnyNotRestoredWondersOnLocation(const std::string& locationUid) {
    // Fake wonders count here, unlike in IsCityFinished, and a city without wonders answers false.
    return !std::ranges::all_of(WondersOf(locationUid), &Wonder::Restored);
}

bool WondersManager::IsCityFinished(const std::string& locationUid) {
    auto wonders = WondersOf(locationUid);
    std::erase_if(wonders, &Wonder::IsFake);
    // Without the first test a city that has only fake wonders, or none, would count as finished.
    return !wonders.empty() && std::ranges::all_of(wonders, &Wonder::Restored);
}

bool WondersManager::HasBuilding(std::string_view buildingUid) const {
    const auto found = std::ranges::find(_wonders, buildingUid, &Wonder::Uid);
    return found != _wonders.end() && Refreshed(*found).Restored;
}

bool WondersManager::IsWonderRestored(std::string_view uid) const {
    // A uid that is not in the table counts as restored here, while HasBuilding says no to it.
    return HasBuilding(uid) || std::ranges::count(_wonders, uid, &Wonder::Uid) == 0;
}

int WondersManager::GetStarsNumberOnLocation(Location& location) {
    int stars = location.BronzeLevelsPassedNumber();
    // Each restored wonder has used up its price: 14 passed levels and one restored wonder at a
    // price of 5 leave 9 stars.
    for (const Wonder& wonder : WondersOf(location.Uid())) stars -= wonder.Restored ? wonder.StarsPrice : 0;
    return stars;
}

// From 1, among the wonders of the player's city that are still to come; 0 for one that is restored.
int WondersManager::RankAmongDue(std::string_view uid) {
    const auto asked = GetWonderByUid(uid);
    if (!asked || asked->Restored) return 0;
    int rank = 0;
    for (const Wonder& wonder : WondersOf()) {
        if (!wonder.IsDue()) continue;
        rank++;
        if (wonder.Uid == uid) break;
    }
    return rank;
}

IHudCity::Wonders WondersManager::GetWonders() {
    Wonders count;
    for (const Wonder& wonder : WondersOf()) {
        if (wonder.IsFake) continue;
        count.total++;
        count.restored += wonder.Restored;
        count.canRestoreNext |= wonder.CanBeRestored();
    }
    return count;
}

// --- Restoring ---

// A city's levels go with its event, which may be over when the game next starts. So the win is also noted with the
// wonder, in the same save.
void WondersManager::OnLevelPassed(std::shared_ptr<PBGame::LevelState> level, bool) {
    const auto wonder = level ? WonderByLevelUid(level->SourceUid.View()) : std::nullopt;
    if (!wonder || !wonder->CanBeRestored()) return;
    const auto now = std::chrono::floor<std::chrono::seconds>(base::Clock::ServerNow().time_since_epoch());
    // The field has three meanings: a positive value is the second of the win, 0 means nothing is
    // noted, and paidUnseen marks a wonder restored without a show.
    PlaceableIn(RecordIn(*_context), wonder->Uid).ConstructionEndTime = int(now.count());
}

bool WondersManager::IsEarned(const Wonder& wonder) const {
    const bool wasWon = PlaceableIn(RecordIn(*_context), wonder.Uid).ConstructionEndTime > 0;
    // The noted win counts even when the level's state is gone and CanBeRestored can no longer be
    // true. IsDue keeps out fake wonders and those already restored.
    return wonder.CanBeRestored() || (wasWon && wonder.IsDue());
}

int64_t WondersManager::PeriodStartOf(const Wonder& wonder) const {
    const auto popup = _context->Find<PopupCity>();
    // Zero stands for no period, and then the ledger is neither asked nor written.
    return popup ? popup->PeriodStartOf(wonder.LocationUid) : 0;
}

bool WondersManager::WasPaidBefore(const Wonder& wonder) const {
    const int64_t start = PeriodStartOf(wonder);
    return start > 0 && PeriodLedger(RecordIn(*_context)).IsPaid(wonder.Uid, start);
}

// The debt to the server is noted in the same save, so that a game that ends before the reply tells it later.
bool WondersManager::MarkRestored(const Wonder& wonder, bool owesVipCoins) {
    PBGame::PBPlayer& record = RecordIn(*_context);
    PBGame::PBMapPlaceable& placeable = PlaceableIn(record, wonder.Uid);
    // If the mark is already there, it returns before the ledger, the debt list or the noted win
    // is touched, so a second call adds nothing.
    if (std::exchange(placeable.Inaugurated, true)) return false;
    placeable.ConstructionEndTime = 0;
    _justRevealed.insert(wonder.Uid);
    if (const int64_t start = PeriodStartOf(wonder)) PeriodLedger(record).MarkPaid(wonder.Uid, start);
    if (owesVipCoins) record.NotValidatedVIPWonders.push_back(wonder.Uid);
    return true;
}

Granted WondersManager::TryToRestoreWonder(const std::string& uid, bool silent, bool claimReward) {
    const auto wonder = uid == FakeWonder.Uid ? std::nullopt : GetWonderByUid(uid);
    if (!wonder) return {};
    if (!wonder->IsDue()) {
        base::LogError("{} {}", uid, wonder->IsFake ? "Attempt to restore fake wonder" : "wonder already restored");
        return {};
    }
    // A silent call skips this check, because a win that was only noted may have no level state
    // left to confirm it.
    if (!silent && !wonder->TargetLevelReached) {
        _context->Resolve<MessageDispatcher>()->TriggerEvent(LevelFlowRequestedEvent{});
        return {};
    }

    // A wonder already paid in this period is restored again without a reward. The transaction
    // still goes to Grant, since the mark is made through it.
    claimReward = claimReward && !WasPaidBefore(*wonder);
    Transaction reward;
    if (claimReward) reward.Earn(wonder->Reward);
    reward.SetAnalyticsData("buildings", "reveal", "wonder_" + wonder->LevelUid);
    reward.AddTag(TransactionTag::WonderReward).SetIsHidden(silent);
    const bool owesVipCoins = claimReward && wonder->Reward.contains(WalletCurrencies::VipCurrency);
    // The lambda refers to locals, so it must not be kept beyond this call.
    const auto mark = [&] { return MarkRestored(*wonder, owesVipCoins); };
    Granted granted = _context->Resolve<Rewards>()->Grant(std::move(reward), mark);
    if (granted && owesVipCoins) ClaimVIPForWonders({uid});
    // Refreshed once more, because the copy above was taken before the mark and would still tell
    // listeners that the wonder is not restored.
    if (granted && !silent) WonderRestorationStarted.Guarded(Refreshed(*wonder));
    return granted;
}

void WondersManager::OnWonderRestorationFinished(const Wonder& wonder) {
    WonderRestorationFinished.Guarded(wonder);
    IHudCity::WonderRestorationFinished.Guarded();
}

std::optional<Wonder> WondersManager::RestoreAllButLast(const std::string& locationUid) {
    std::optional<Wonder> last;
    for (const Wonder& wonder : WondersOf(locationUid)) {
        if (!wonder.CanBeRestored()) continue;
        // Each wonder is restored only when the next one turns up. Of three that are ready, the
        // first two are restored silently and the third is returned untouched, for the caller to
        // restore.
        if (last) TryToRestoreWonder(last->Uid, true);
        last = wonder;
    }
    return last;
}

void WondersManager::ValidateWondersState() {
    const auto players = _context->Resolve<IPlayerManager>();
    if (!players->Player()) return;
    // A copy is walked, so the loop holds even if a grant leads to the list being rebuilt.
    for (const Wonder& wonder : std::vector(_wonders)) {
        if (!IsEarned(Refreshed(wonder))) continue;
        const base::Hold oneSave = players->HoldSaves();
        // Has to be read before the restoration, which itself marks the period as paid.
        const bool wasPaidBefore = WasPaidBefore(wonder);
        if (TryToRestoreWonder(wonder.Uid, true)) {
            // MarkRestored has just set this to 0, so the note can only be made afterwards. A
            // wonder that was paid before brought nothing now, and is not kept to be shown.
            PlaceableIn(RecordIn(*_context), wonder.Uid).ConstructionEndTime = wasPaidBefore ? 0 : paidUnseen;
        } else {
            base::LogError("Couldn't restore wonder: {}", wonder.Uid);
        }
    }
}

std::optional<std::pair<Wonder, Granted>> WondersManager::TakeUnseenWonder(const std::string& locationUid) {
    std::optional<Wonder> unseen;
    for (const Wonder& wonder : WondersOf(locationUid)) {
        int& moment = PlaceableIn(RecordIn(*_context), wonder.Uid).ConstructionEndTime;
        if (!wonder.Restored || moment != paidUnseen) continue;
        // Every unseen wonder of the city is cleared but only the last is returned, so two of them
        // lead to one show.
        moment = 0;
        unseen = wonder;
    }
    if (!unseen) return std::nullopt;
    _context->Resolve<IPlayerManager>()->Save();
    Transaction paid;
    paid.Earn(unseen->Reward).AddTag(TransactionTag::WonderReward);
    // The wallet was paid when the wonder was restored, so this transaction is only for display.
    _context->Resolve<IWalletManager>()->MakeOnlyVisualTransaction(paid);
    return std::pair(*unseen, Granted{.paid = true, .transaction = std::move(paid)});
}

void WondersManager::ResetWondersStateOnLocation(const std::string& locationUid) {
    for (const Wonder& wonder : _wonders) {
        // The whole entry goes, with both the mark and the noted win. The ledger is not touched,
        // so a reset does not make a wonder payable twice in one period.
        if (wonder.LocationUid == locationUid) RecordIn(*_context).Placeables.erase(wonder.Uid);
    }
    _context->Resolve<IPlayerManager>()->Save();
}

void WondersManager::NoteAsPaid(const std::string& locationUid, int64_t periodStart) {
    PBGame::PBPlayer& record = RecordIn(*_context);
    for (const Wonder& wonder : _wonders) {
        const auto* placeable = record.Placeables.Find(wonder.Uid);
        if (wonder.LocationUid == locationUid && placeable && placeable->Inaugurated)
            PeriodLedger(record).MarkPaid(wonder.Uid, periodStart);
    }
}

// --- VIP coins, whose books the server keeps ---

static void ClaimOwedVipCoins(IContext& context) { context.Resolve<WondersManager>()->ValidateFailedWonders(); }
SETTLES_DEEDS(ClaimOwedVipCoins);

void WondersManager::ValidateFailedWonders() {
    const auto& owed = RecordIn(*_context).NotValidatedVIPWonders;
    // One round at a time, or the same uids could be sent again while their reply is still
    // awaited. The list is passed by value, as the reply shortens the one in the record.
    if (_revalidation.IsDone() && !owed.empty()) _revalidation = ClaimVIPForWonders(owed);
}

// The wallet has the coins already. A claim that fails stays in the list, and is sent again.
base::Async<> WondersManager::ClaimVIPForWonders(std::vector<std::string> uids) {
    const auto claim = _context->Resolve<BrainCloudManager>()->Send(Backend::ClaimVipForWonders, uids);
    try {
        co_await claim;
    } catch (const BackendError&) {
        co_return;
    }
    if (!_context) co_return;
    // Only the uids that were sent are removed; a wonder restored during the wait stays on the
    // list for its own claim.
    std::erase_if(RecordIn(*_context).NotValidatedVIPWonders,
                  [&](const std::string& uid) { return std::ranges::count(uids, uid) > 0; });
    _context->Resolve<IPlayerManager>()->Save();
}

}  // namespace Zelk
