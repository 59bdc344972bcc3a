#include "player/SaveMemory.h"

#include "base/Hash.h"
#include "base/Record.h"
#include "player/schema/PBPlayer.h"
#include "player/wallet/WalletCurrencies.h"

namespace Zelk {

// What is not named here counts as the player's doing. Events come and go by themselves; whoever plays for one leaves
// traces in his streaks, his levels and his wallet.
void ForgetWhatPassesByItself(PBGame::PBPlayer& player) {
    player.SaveTime = player.LastVisitTimeStamp = player.InstallDate = 0;
    player.CurrentVersion = player.PreviousVersion = base::Text();
    player.ActiveAbTestGroups.clear();
    if (player.Stats) player.Stats->SessionsNumber = 0;

    player.NextLifeTimestamp = 0;
    if (player.Wallet) {
        player.Wallet->WalletCurrency[WalletCurrencies::LifeCurrency].Earned = 0;
        player.Wallet->WalletCurrency.erase(WalletCurrencies::VipCurrency);  // the server keeps it
    }
    if (player.Inventory) player.Inventory->EquippedAutoBoosters.clear();

    player.GameEventStates.clear();
    player.RaceEventStates.clear();
    player.RoyaleEventStates.clear();
    player.TeamEventStates.clear();
    player.WeeklyLeaderboardState.reset();
    player.EventPeriods.clear();
    player.Placeables.clear();
    player.ObjectivesInProgress.clear();
    player.OrphanObjectivesInProgress.clear();
    player.QuestProgress.clear();
    player.ExpiredQuests.clear();
    player.FurryPalsData.reset();
    player.DailyTriviaStartDate = player.DailyTriviaSeed = 0;

    // What was shown, and where he looks.
    player.SocialData.reset();
    player.TeamDataCache.reset();
    player.LastSeenMessageTimestamp = 0;
    player.NotificationsDictionary.clear();
    player.PromotionData.reset();
    player.ForcedActivePromotions.clear();
    player.AnnouncementLastShowTimestamp.clear();
    player.LastInteractionTimestamps.clear();
    player.CurrentLocationUid = base::Text();
    if (player.TutorialPersistentData) player.TutorialPersistentData->VisitedModals.clear();
}

std::string DigestOfDeeds(std::string_view save) {
    PBGame::PBPlayer player;
    base::Decode(save, player);
    ForgetWhatPassesByItself(player);
    return base::Hash(base::Encode(player));
}

void SaveMemory::Remember(std::string_view text, const std::string& deeds) {
    _preferences.SetString(saveKey, base::Hash(text));
    _preferences.SetString(deedsKey, deeds);
    Compare(deeds);
}

void SaveMemory::Forget() {
    _preferences.DeleteKey(deedsKey);
    _preferences.DeleteKey(untouchedKey);
}

void SaveMemory::NoteUnanswered(std::string_view text) {
    constexpr size_t mostSaves = 50;
    const std::string hash = base::Hash(text);
    std::string hashes = _preferences.GetString(unansweredKey);
    if (hashes.find(hash) != std::string::npos) return;
    hashes += hash;
    if (hashes.size() > mostSaves * hash.size()) hashes.erase(0, hash.size());
    _preferences.SetString(unansweredKey, hashes);
}

bool SaveMemory::IsLatecomer(std::string_view text) {
    const std::string hash = base::Hash(text);
    std::string hashes = _preferences.GetString(unansweredKey);
    const size_t place = hashes.find(hash);
    if (place == std::string::npos) return false;
    _preferences.SetString(unansweredKey, hashes.erase(place, hash.size()));
    return true;
}

bool SaveMemory::Compare(const std::string& deeds) {
    const bool isUntouched = _preferences.GetString(deedsKey) == deeds;
    _preferences.SetString(untouchedKey, isUntouched ? _preferences.GetString(saveKey) : "");
    return isUntouched;
}

void SaveMemory::NoteLostDeeds() {
    _preferences.SetInt(lostKey, 1);
    _preferences.Save();
}

void SaveMemory::ForgetLostDeeds() {
    _preferences.DeleteKey(lostKey);
    _preferences.Save();
}

}  // namespace Zelk
