#pragma once

#include "player/schema/CollectionRecords.h"
#include "player/schema/GameEventRecords.h"
#include "player/schema/InventoryRecords.h"
#include "player/schema/JournalRecords.h"
#include "player/schema/SocialRecords.h"
#include "player/schema/TutorialRecords.h"
#include "player/schema/WalletRecords.h"

namespace Zelk::PBGame {

template <class T>
using ByUid = base::OrderedMap<std::string, T>;

// What the player has at a server that is not the current one.
struct PBServerState {
    DESCRIBED;
    base::Text ServerId;
    std::vector<uint8_t> State;  // a player's record with nothing else
};

// The device's clock went forward by a day or more at once, and showed `At` then.
struct PBClockLeap {
    DESCRIBED;
    double At = 0;
    double By = 0;
};

// All that outlives a session: the root of the save. Times are Unix seconds unless they say otherwise.
//
// The numbers in the description are for ever. A new field takes one above the last; 46 and 53 stay free. Fields that
// no code reads are kept as they came, for older and newer builds. Records that game objects hold on to are shared
// pointers, the others are values. The player itself never moves.
struct PBPlayer {
    DESCRIBED;
    PBPlayer() = default;
    PBPlayer(const PBPlayer&) = delete;

    std::optional<PBWallet> Wallet;  // lags behind the wallets in memory until they are saved
    std::vector<PBIAPRecord> IAPHistory;
    double TotalIAPUSD = 0;
    double MaxIAPUSD = 0;
    base::Text MaxIAPBought;
    double SaveTime = 0;
    int SaveNumber = 0;
    int64_t NextLifeTimestamp = 0;
    ByUid<std::shared_ptr<PBLocation>> Locations;
    ByUid<std::optional<PBPassport>> Passports;
    ByUid<int> LevelStageUnlocked;
    float Level = 0;
    int64_t ExtraXP = 0;
    std::optional<PBWorldCity> WorldCity;
    std::optional<PBInventory> Inventory;
    int MaxLives = 0;
    std::optional<PBGacha> Gacha;
    ByUid<PBObjectiveProgress> ObjectivesInProgress;  // by the uids of quest and objective in one word
    ByUid<std::optional<GiftSentData>> GiftSentDict;
    int NumAdsWatched = 0;
    int AdCooldownEndTime = 0;
    ByUid<PBQuestProgress> QuestProgress;
    std::vector<std::string> ExpiredQuests;
    std::vector<PBObjectiveProgress> OrphanObjectivesInProgress;
    std::vector<std::string> CompletedQuests;
    ByUid<POIEntityState> POIEntityStates;
    ByUid<int> NotificationsDictionary;
    ByUid<PBPlayerAdData> AdData;
    std::vector<PBDailyEventRecord> DailyEventsHistory;
    int NuxCompleted = 0;
    std::vector<std::string> CurrentNuxStep;
    ByUid<PBMapPlaceable> Placeables;
    base::Text LastLevelPlayedData;
    std::optional<PBGame::SocialData> SocialData;
    bool IsFBConnectRewardReceived = false;
    std::vector<std::string> VisitedModals;  // unused: see TutorialPersistentData
    std::optional<PBTutorialPersistentData> TutorialPersistentData;
    int64_t InfiniteLifeEndTimestamp = 0;
    base::Text CurrentLocationUid;
    std::optional<PBPromotionData> PromotionData;
    std::optional<PBFurryPalsPersistentData> FurryPalsData;
    std::optional<PBStats> Stats;
    ByUid<std::shared_ptr<PBGameEventState>> GameEventStates;
    std::vector<PBPassportGameEventRecord> PassportGameEventRecords;
    std::optional<PBMoonAccessState> MoonAccessState;
    double LastAnsweredTriviaTime = 0;
    int DailyTriviaStreak = 0;
    std::optional<PBGame::GameEventPersistentState> GameEventPersistentState;
    ByUid<int> UsedDailyTriviaUids;
    bool LifeLifterApplied = false;
    std::optional<PBPOIRewardsData> POIRewardsData;
    ByUid<std::optional<PBAnnouncementShow>> AnnouncementLastShowTimestamp;
    double LastVisitTimeStamp = 0;
    base::Text CurrentVersion;
    base::Text PreviousVersion;
    int NumberOfCompletedDailyTours = 0;
    double InstallDate = 0;
    std::optional<PBBasketData> BasketData;
    std::optional<PBGame::PBTipJarData> PBTipJarData;
    std::optional<PBStealState> StealState;
    std::vector<std::string> ClaimedLocations;
    std::optional<PBTiersProgression> TiersProgression;
    bool UpdatedEconomy = false;
    std::vector<std::string> NotValidatedVIPWonders;
    std::optional<PBTiersProgression> VirtualTiersProgressionOffset;
    ByUid<std::string> ActiveAbTestGroups;
    ByUid<std::string> EndlessTreasureProgress;
    double DailyTriviaStartDate = 0;
    int DailyTriviaSeed = 0;
    bool IsLocalDailyTrivia = false;
    std::optional<PBDailyLoginData> DailyLoginData;
    ByUid<std::shared_ptr<PBRaceEventState>> RaceEventStates;
    int HelpCount = 0;
    double LastAskHelpTimestamp = 0;
    base::Text GetStreamAuthToken;  // a secret: kept, never filled, never logged
    std::optional<PBLevelOutcomeStreaks> LevelOutcomeStreaks;
    float OnAimToLoseSkillModifier = 0;
    float OnAimToWinSkillModifier = 0;
    base::Text LastClaimedIceBreaker;
    ByUid<std::optional<PBPromotionActivationData>> ForcedActivePromotions;
    std::vector<double> LastRewardedMessageTimestamps;
    ByUid<PBGame::BattlePassProgress> BattlePassProgress;
    std::vector<std::string> ShownSurveys;
    std::vector<std::string> AnsweredSurveys;
    ByUid<double> LastInteractionTimestamps;
    ByUid<int> AdminGifts;
    ByUid<double> LastAppliedGiftEntity;
    int64_t LastSeenMessageTimestamp = 0;
    std::optional<PBGame::WeeklyLeaderboardState> WeeklyLeaderboardState;
    ByUid<std::shared_ptr<PBRoyaleEventState>> RoyaleEventStates;
    ByUid<std::shared_ptr<PBTeamCoopEventState>> TeamEventStates;
    LevelStateList LevelStates;
    std::vector<std::string> RemovedLevelStatesIdsList;
    std::vector<PBCollectionSet> CollectionSets;
    ByUid<std::vector<PBCollectionCard>> CollectionCards;  // by set
    int WildCardTokenAmount = 0;
    int WildCardTokenAmountDelta = 0;
    std::optional<TeamDataCacheState> TeamDataCache;
    int WinAfterIapLevels = 0;
    int WinRateAfterIapLevels = 0;
    ByUid<PBEpisodeSceneProgress> EpisodeScenesProgress;
    double LastNudgeTimestamp = 0;
    std::vector<std::string> OpenedEpisodeScenes;
    base::Text CurrentEpisodeScene;
    std::vector<std::string> PendingToBeExecutedDeepLinks;
    std::vector<std::string> PendingToBeConsumedDeepLinks;
    int AssistUidAfterIapLevels = 0;
    std::vector<double> LastTeamVsTeamNudges;
    std::vector<std::string> PaidOrders;  // the store's ids of all purchases whose goods were given
    ByUid<std::vector<PBEventPeriod>> EventPeriods;
    base::Text ServerId;  // whose state is in hand: see Ownership.h
    std::vector<PBServerState> StatesOfOtherServers;
    std::vector<std::string> AdminGiftIds;  // the last that the server had told comes last
    // What the device's clock has done: see StoredMoments.
    double ClockDoubtedSince = 0;         // since then it has had no date
    double ClockSetBackBy = 0;            // so far it is from the latest time that it has shown
    std::vector<PBClockLeap> ClockLeaps;  // the last ones, in their order
};

}  // namespace Zelk::PBGame
