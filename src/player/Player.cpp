/*
 * Wraps the saved record and fills its gaps once, in the constructor, so that the methods can
 * reach into its optional parts without a check. The parts are made first there, because the
 * economy step needs the wallet and the inventory object points into the record. After that the
 * methods read and change the shared record directly and keep no copy of what they find.
 */
#include "player/Player.h"

#include "config/tables/System.h"
#include "core/device/PlatformUtil.h"
#include "player/PeriodLedger.h"
#include "player/wallet/WalletCurrencies.h"

#include <algorithm>

namespace Zelk {

namespace {

bool Contains(const std::vector<std::string>& list, std::string_view text) {
    return std::find(list.begin(), list.end(), text) != list.end();
}

// Some records hold others that may be absent in the file.
template <class T>
void MakeMissing(base::OrderedMap<std::string, std::shared_ptr<T>>& records) {
    // Adds no keys: it only replaces null records under keys that are there already.
    for (auto& [uid, record] : records) {
        if (!record) record = std::make_shared<T>();
    }
}

}  // namespace

Player::Player(std::shared_ptr<PBGame::PBPlayer> record) : _record(std::move(record)) {
    CompleteRecord();
    UpdateVersions();
    UpdateEconomy();
    // This pointer leads to the inventory but shares ownership of the whole record, so the record
    // lives at least as long as whoever holds the inventory.
    _inventory = std::make_shared<Zelk::Inventory>(std::shared_ptr<PBGame::PBInventory>(_record, &*_record->Inventory));
}

void Player::CompleteRecord() {
    // Makes only the parts that are absent; those that were loaded stay as they are.
    auto make = [](auto&... records) { ((records ? void() : void(records.emplace())), ...); };
    auto& player = *_record;
    make(player.Wallet, player.WorldCity, player.Gacha, player.Inventory, player.TutorialPersistentData, player.Stats,
         player.PromotionData, player.GameEventPersistentState, player.TeamDataCache, player.POIRewardsData,
         player.PBTipJarData, player.StealState, player.WeeklyLeaderboardState, player.LevelOutcomeStreaks);
    MakeMissing(player.Locations);
    MakeMissing(player.GameEventStates);
    MakeMissing(player.RaceEventStates);
    MakeMissing(player.RoyaleEventStates);
    MakeMissing(player.TeamEventStates);
    // Reads GameEventPersistentState without a check, so it has to come after `make`.
    PeriodLedger::ReadOldNotes(player);
    CompleteSocialData();
    if (!player.DailyLoginData) player.DailyLoginData.emplace().DailyTriviaSeed = player.DailyTriviaSeed;
    if (player.OpenedEpisodeScenes.empty()) {
        player.OpenedEpisodeScenes.push_back("airport");
        player.CurrentEpisodeScene = "airport";
    }
}

// A rank of -1 was never shown. The ranks that leaderboards report start at 0 instead.
void Player::CompleteSocialData() {
    if (!_record->SocialData) {
        auto& social = _record->SocialData.emplace();
        social.LastSeenRankFriends = -1;
        social.LastVisualizedRankWorld = social.LastVisualizedRankCountry = social.LastVisualizedRankFriends = -1;
    }
    auto& social = *_record->SocialData;
    // LastSeenRankFriends is not in this list, so the -1 that it gets above remains.
    for (int* rank : {&social.LastSeenRankWorld, &social.LastSeenRankCountry, &social.LastSeenRankWeeklyWorld,
                      &social.LastSeenRankWeeklyCountry, &social.LastSeenRankWeeklyFriends, &social.LastSeenTeamsWorld,
                      &social.LastSeenTeamsCountry}) {
        *rank = std::max(*rank, 0);
    }
}

void Player::UpdateVersions() {
    const std::string& running = PlatformUtil::Facts().appVersion;
    auto& current = _record->CurrentVersion;
    if (current.View() == running) return;
    // From version A to B, A becomes the previous one. On a first start there is none, so both
    // fields get the running version. This must be read before `current` is overwritten.
    _record->PreviousVersion = current.IsEmpty() ? running : current;
    current = running;
}

// Once in the life of an old save: its coins are worth ten times as much today. This comes before any wallet reads
// them.
void Player::UpdateEconomy() {
    if (_record->UpdatedEconomy) return;
    _record->UpdatedEconomy = true;
    for (const char* id : {WalletCurrencies::RegularCurrency, WalletCurrencies::PremiumCurrency}) {
        auto* currency = _record->Wallet->WalletCurrency.Find(id);
        if (!currency) continue;
        // Earned 50 and Spent 20 become 500 and 200. The clamp comes before the multiplication, so
        // a huge total ends near the limit instead of overflowing.
        for (int64_t* total : {&currency->Earned, &currency->Spent}) {
            *total = std::clamp(*total, INT64_MIN / EconomyMultiplier, INT64_MAX / EconomyMultiplier);
            *total *= EconomyMultiplier;
        }
    }
}

void Player::MarkAsVisited(const std::string& name) {
    if (IsVisited(name)) return;
    // Noted before the event fires, so a listener that asks IsVisited already gets true.
    _record->TutorialPersistentData->VisitedModals.push_back(name);
    ModalVisited(name);
}

bool Player::IsVisited(std::string_view name) const {
    return Contains(_record->TutorialPersistentData->VisitedModals, name);
}

void Player::CompleteTutorialStep(const std::string& step) {
    _record->TutorialPersistentData->StepsCompletedDict[step] = 1;
}

// The key alone decides, whatever number is stored under it.
bool Player::HasCompletedTutorialStep(std::string_view step) const {
    return _record->TutorialPersistentData->StepsCompletedDict.contains(step);
}

bool Player::IsNuxStepCompleted(std::string_view step) const { return Contains(_record->CurrentNuxStep, step); }

bool Player::HasUnlockedPOI(std::string_view entity) const {
    const auto* state = _record->POIEntityStates.Find(entity);
    return state && state->Unlocked;
}

double Player::GetLastInteractionTimestamp(std::string_view system) const {
    const double* timestamp = _record->LastInteractionTimestamps.Find(system);
    return timestamp ? *timestamp : -1;
}

void Player::UpdateLastInteractionTimestamp(const std::string& system, double timestamp) {
    _record->LastInteractionTimestamps[system] = timestamp;
}

void Player::IncCurrentWinStreak() {
    Stats().CurrentWinStreak++;
    Stats().LongestWinStreak = std::max(Stats().LongestWinStreak, Stats().CurrentWinStreak);
}

// Call this before ResetLossStreak. Once the losses are cleared, a win after several attempts
// would count as a first try too.
void Player::TryIncrementFirstTryWinsCount() {
    if (Stats().GlobalLossStreak == 0) Stats().FirstTryWinsCount++;
}

// Counts on from the caller's number and not from the stored one, so it also works after
// ResetButlerWinStreak: with 4 passed in, the streak is 5.
void Player::IncrementCurrentButlerWinStreak(int cachedWinStreak) {
    Stats().ButlerWinStreak = cachedWinStreak + 1;
    Stats().ButlerLongestWinStreak = std::max(Stats().ButlerLongestWinStreak, Stats().ButlerWinStreak);
}

void Player::AddIAPRecord(const std::string& uid, double priceUSD, double timestamp) {
    _record->IAPHistory.push_back({uid, priceUSD, timestamp});
    _record->TotalIAPUSD += priceUSD;
    // Only a higher price replaces the dearest purchase. After 5, 10 and 10 again, MaxIAPBought
    // names the first one at 10.
    if (priceUSD <= _record->MaxIAPUSD) return;
    _record->MaxIAPUSD = priceUSD;
    _record->MaxIAPBought = uid;
}

std::string Player::GetLastIAPBought() const {
    return _record->IAPHistory.empty() ? "" : std::string(_record->IAPHistory.back().Uid.View());
}

double Player::GetLastIAPPrice() const { return _record->IAPHistory.empty() ? 0 : _record->IAPHistory.back().PriceUSD; }

bool Player::HasPurchased(std::string_view uid) const {
    const auto& history = _record->IAPHistory;
    return std::any_of(history.begin(), history.end(), [&](auto& bought) { return bought.Uid.View() == uid; });
}

// An empty part is found in any uid, so it is true as soon as anything was bought.
bool Player::HasPurchasedAnyOf(std::string_view partOfUid) const {
    const auto& history = _record->IAPHistory;
    return std::any_of(history.begin(), history.end(),
                       [&](auto& bought) { return bought.Uid.View().find(partOfUid) != std::string_view::npos; });
}

// Not among the parts that the constructor makes: the first call adds it to the record, even if
// the caller only reads.
PBGame::PBBasketData& Player::BasketData() {
    return _record->BasketData ? *_record->BasketData : _record->BasketData.emplace();
}

// `adData` is overwritten in any case, with zeros for an unknown key. Only the result tells that
// apart from stored zeros.
bool Player::TryGetAdCooldownState(std::string_view key, PlayerAdData& adData) const {
    const auto* stored = _record->AdData.Find(key);
    adData = stored ? PlayerAdData{stored->CooldownEndTime, stored->NumWatched} : PlayerAdData{};
    return stored;
}

void Player::SetAdCooldownState(const std::string& key, PlayerAdData adData) {
    _record->AdData[key] = {.NumWatched = adData.NumWatched, .CooldownEndTime = adData.CooldownEndTime};
}

// Sets the counts anew instead of adding to what is left. A part that the config lacks gets 0,
// which ends an assist still under way.
void Player::SetAssistAfterIap(const SystemConfig& systemConfig) {
    const auto& winRate = systemConfig.AssistWinRateAfterIap;
    const auto& uid = systemConfig.AssistUidAfterIap;
    _record->WinRateAfterIapLevels = winRate ? winRate->Levels : 0;
    _record->WinAfterIapLevels = systemConfig.AssistWinAfterIap;
    _record->AssistUidAfterIapLevels = uid ? uid->Levels : 0;
}

// Each count stops at zero: 3 becomes 2, 1 becomes 0, and 0 stays 0.
void Player::DecreaseAssistAfterIap() {
    for (int* levels :
         {&_record->WinRateAfterIapLevels, &_record->WinAfterIapLevels, &_record->AssistUidAfterIapLevels}) {
        *levels = std::max(*levels, 1) - 1;
    }
}

void Player::AddAbTestGroup(const std::string& abTest, const std::string& group) {
    _record->ActiveAbTestGroups[abTest] = group;
}

void Player::RemoveMissingAbTestGroups(const std::function<bool(const std::string& abTest)>& isPresent) {
    // Goes through a copy, since RemoveAbTestGroup erases from the map itself.
    for (const auto& [abTest, group] : base::OrderedMap(_record->ActiveAbTestGroups)) {
        if (!isPresent(abTest)) RemoveAbTestGroup(abTest);
    }
}

base::Text Player::GetActiveGroupFor(std::string_view abTest) const {
    const std::string* group = _record->ActiveAbTestGroups.Find(abTest);
    return group ? base::Text(*group) : base::Text();
}

// A test without a group gives false even for an empty `group`, which GetActiveGroupFor could not
// tell apart.
bool Player::BelongsToAbTestGroup(std::string_view abTest, std::string_view group) const {
    const std::string* active = _record->ActiveAbTestGroups.Find(abTest);
    return active && *active == group;
}

// The result points into the record's own list, so changes reach the save. Do not hold it while
// sets are added or removed.
PBGame::PBCollectionSet* Player::FindCollectionSet(std::string_view id) const {
    for (auto& set : _record->CollectionSets) {
        if (set.Id.View() == id) return &set;
    }
    return nullptr;
}

// False for a locked set as well as for an unlocked one that is not claimed yet.
bool Player::IsCollectionSetClaimed(std::string_view id) const {
    const auto* set = FindCollectionSet(id);
    return set && set->Claimed;
}

// Counts entries and not their amounts, so a card held three times counts once. Wild cards are not
// included.
int Player::CollectionCardsCount() const {
    size_t count = 0;
    for (const auto& [set, cards] : _record->CollectionCards) count += cards.size();
    return int(count);
}

}  // namespace Zelk
