#pragma once

#include "base/Event.h"
#include "player/Inventory.h"
#include "player/POIRewardsInfo.h"
#include "player/schema/PBPlayer.h"

#include <functional>

namespace Zelk {

struct SystemConfig;

struct PlayerAdData {
    int CooldownEndTime = 0;
    int NumWatched = 0;
};

// All that the game knows of its player, over the record that is saved. Wrapping a record makes it whole: whatever an
// older save or a new player lacks is there afterwards, so nobody needs to ask.
//
// Plain fields are read and changed in PlayerDO(); here is what takes more than one field. Another Player takes this
// one's place when a save arrives from the server, so keep none: ask IPlayerManager each time.
class Player : public base::Object {
public:
    explicit Player(std::shared_ptr<PBGame::PBPlayer> record);

    PBGame::PBPlayer& PlayerDO() const { return *_record; }
    std::shared_ptr<PBGame::PBPlayer> SharedRecord() const { return _record; }
    std::shared_ptr<PBGame::PBWallet> Wallet() const { return {_record, &*_record->Wallet}; }
    Zelk::Inventory& Inventory() const { return *_inventory; }
    Zelk::POIRewardsInfo POIRewardsInfo() const { return Zelk::POIRewardsInfo(*_record->POIRewardsData); }

    // --- What was seen and done ---
    template <base::NamedEnum Modal>
    void MarkAsVisited(Modal modal) {
        MarkAsVisited(base::ToText(modal));
    }
    void MarkAsVisited(const std::string& name);  // of a dialog or of anything else that is to be seen once
    bool IsVisited(std::string_view name) const;
    base::Event<const std::string&> ModalVisited;  // the first time

    void CompleteTutorialStep(const std::string& step);
    bool HasCompletedTutorialStep(std::string_view step) const;
    void AddNuxStepCompleted(const std::string& step) { _record->CurrentNuxStep.push_back(step); }
    bool IsNuxStepCompleted(std::string_view step) const;
    void IncreaseNuxStages() { _record->NuxCompleted++; }
    bool HasUnlockedPOI(std::string_view entity) const;
    double GetLastInteractionTimestamp(std::string_view system) const;  // -1: never
    void UpdateLastInteractionTimestamp(const std::string& system, double timestamp);

    // --- Streaks ---
    void IncLossStreak() { Stats().GlobalLossStreak++; }
    void ResetLossStreak() { Stats().GlobalLossStreak = 0; }
    void IncCurrentWinStreak();
    void ResetWinStreak() { Stats().CurrentWinStreak = 0; }
    void TryIncrementFirstTryWinsCount();
    void IncrementCurrentButlerWinStreak(int cachedWinStreak);
    void ResetButlerWinStreak() { Stats().ButlerWinStreak = 0; }

    // --- Purchases and adverts ---
    bool IsPayer() const { return _record->TotalIAPUSD > 0; }
    bool IsWhale() const { return _record->TotalIAPUSD >= 100; }
    bool IsSuperWhale() const { return _record->TotalIAPUSD >= 500; }
    void AddIAPRecord(const std::string& uid, double priceUSD, double timestamp);
    std::string GetLastIAPBought() const;
    double GetLastIAPPrice() const;
    bool HasPurchased(std::string_view uid) const;
    bool HasPurchasedAnyOf(std::string_view partOfUid) const;
    PBGame::PBBasketData& BasketData();
    void AddWatchedAd() { Stats().AdsWatched++; }
    bool TryGetAdCooldownState(std::string_view key, PlayerAdData& adData) const;
    void SetAdCooldownState(const std::string& key, PlayerAdData adData);

    // For some levels after a purchase the game is kind; each level that uses it counts down.
    void SetAssistAfterIap(const SystemConfig& systemConfig);
    void DecreaseAssistAfterIap();

    // --- Test groups ---
    void AddAbTestGroup(const std::string& abTest, const std::string& group);
    void RemoveAbTestGroup(std::string_view abTest) { _record->ActiveAbTestGroups.erase(abTest); }
    void RemoveMissingAbTestGroups(const std::function<bool(const std::string& abTest)>& isPresent);
    bool ContainsAbTest(std::string_view abTest) const { return _record->ActiveAbTestGroups.contains(abTest); }
    base::Text GetActiveGroupFor(std::string_view abTest) const;
    bool BelongsToAbTestGroup(std::string_view abTest, std::string_view group) const;

    // --- Cards ---
    // Null while it is locked. By its id, never by its place: a newer table may put other sets before it.
    PBGame::PBCollectionSet* FindCollectionSet(std::string_view id) const;
    bool IsCollectionSetClaimed(std::string_view id) const;
    int CollectionCardsCount() const;
    int WildCardsCount() const { return _record->WildCardTokenAmount / TokensPerWildCard; }
    int WildCardTokensCount() const { return _record->WildCardTokenAmount % TokensPerWildCard; }

    int DaysSinceLastVisit = 0;  // not saved

private:
    static constexpr int TokensPerWildCard = 200;
    static constexpr int EconomyMultiplier = 10;

    void CompleteRecord();
    void CompleteSocialData();
    void UpdateVersions();
    void UpdateEconomy();
    PBGame::PBStats& Stats() { return *_record->Stats; }

    std::shared_ptr<PBGame::PBPlayer> _record;
    std::shared_ptr<Zelk::Inventory> _inventory;
};

}  // namespace Zelk
