/*
 * Numbers the members of the player record, the root under which the city, inventory, journal,
 * location, collection and event records come together. A nested record takes one number here and
 * brings its own table, so a member added to PBInventory, for example, changes nothing in this
 * file. Numbers need to be unique only within one record, which is why Wallet and ServerId can
 * both be 1. Once data has been stored, a number has to keep its meaning, or old data would be
 * read into the wrong member.
 */
#include "player/schema/PBPlayer.h"

namespace Zelk::PBGame {

// The ServerId here belongs to the entry; the player record has one of its own, at 113.
DESCRIBE(PBServerState, FIELD(1, ServerId), FIELD(2, State));
DESCRIBE(PBClockLeap, FIELD(1, At), FIELD(2, By));

// The numbers run from 1 to 118 without 46 and 53, so 119 is the next above those in use.
// LevelStates and RemovedLevelStatesIdsList exist both here, at 94 and 95, and in PBLocation, at 7
// and 13; the player's own list is the one in which level states now live. PBTipJarData,
// BattlePassProgress, WeeklyLeaderboardState and GameEventPersistentState name members here
// although types have the same names. Pairs is set field by field: CollectionCards has it and
// CollectionSets does not.
DESCRIBE(PBPlayer, FIELD(1, Wallet), FIELD(2, IAPHistory), FIELD(3, TotalIAPUSD), FIELD(4, MaxIAPUSD),
         FIELD(5, MaxIAPBought), FIELD(6, SaveTime), FIELD(7, SaveNumber), FIELD(8, NextLifeTimestamp),
         FIELD(9, Locations).Pairs(), FIELD(10, Passports).Pairs(), FIELD(11, LevelStageUnlocked).Pairs(),
         FIELD(12, Level), FIELD(13, ExtraXP), FIELD(14, WorldCity), FIELD(15, Inventory), FIELD(16, MaxLives),
         FIELD(17, Gacha), FIELD(18, ObjectivesInProgress).Pairs(), FIELD(19, GiftSentDict).Pairs(),
         FIELD(20, NumAdsWatched), FIELD(21, AdCooldownEndTime), FIELD(22, QuestProgress).Pairs(),
         FIELD(23, ExpiredQuests), FIELD(24, OrphanObjectivesInProgress), FIELD(25, CompletedQuests),
         FIELD(26, POIEntityStates).Pairs(), FIELD(27, NotificationsDictionary).Pairs(), FIELD(28, AdData).Pairs(),
         FIELD(29, DailyEventsHistory), FIELD(30, NuxCompleted), FIELD(31, CurrentNuxStep),
         FIELD(32, Placeables).Pairs(), FIELD(33, LastLevelPlayedData), FIELD(34, SocialData),
         FIELD(35, IsFBConnectRewardReceived), FIELD(36, VisitedModals), FIELD(37, TutorialPersistentData),
         FIELD(38, InfiniteLifeEndTimestamp), FIELD(39, CurrentLocationUid), FIELD(40, PromotionData),
         FIELD(41, FurryPalsData), FIELD(42, Stats), FIELD(43, GameEventStates), FIELD(44, PassportGameEventRecords),
         FIELD(45, MoonAccessState), FIELD(47, LastAnsweredTriviaTime), FIELD(48, DailyTriviaStreak),
         FIELD(49, GameEventPersistentState), FIELD(50, UsedDailyTriviaUids), FIELD(51, LifeLifterApplied),
         FIELD(52, POIRewardsData), FIELD(54, AnnouncementLastShowTimestamp), FIELD(55, LastVisitTimeStamp),
         FIELD(56, CurrentVersion), FIELD(57, PreviousVersion), FIELD(58, NumberOfCompletedDailyTours),
         FIELD(59, InstallDate), FIELD(60, BasketData), FIELD(61, PBTipJarData), FIELD(62, StealState),
         FIELD(63, ClaimedLocations), FIELD(64, TiersProgression), FIELD(65, UpdatedEconomy),
         FIELD(66, NotValidatedVIPWonders), FIELD(67, VirtualTiersProgressionOffset), FIELD(68, ActiveAbTestGroups),
         FIELD(69, EndlessTreasureProgress), FIELD(70, DailyTriviaStartDate), FIELD(71, DailyTriviaSeed),
         FIELD(72, IsLocalDailyTrivia), FIELD(73, DailyLoginData), FIELD(74, RaceEventStates), FIELD(75, HelpCount),
         FIELD(76, LastAskHelpTimestamp), FIELD(77, GetStreamAuthToken), FIELD(78, LevelOutcomeStreaks),
         FIELD(79, OnAimToLoseSkillModifier), FIELD(80, OnAimToWinSkillModifier), FIELD(81, LastClaimedIceBreaker),
         FIELD(82, ForcedActivePromotions), FIELD(83, LastRewardedMessageTimestamps), FIELD(84, BattlePassProgress),
         FIELD(85, ShownSurveys), FIELD(86, AnsweredSurveys), FIELD(87, LastInteractionTimestamps),
         FIELD(88, AdminGifts), FIELD(89, LastAppliedGiftEntity), FIELD(90, LastSeenMessageTimestamp),
         FIELD(91, WeeklyLeaderboardState), FIELD(92, RoyaleEventStates), FIELD(93, TeamEventStates),
         FIELD(94, LevelStates), FIELD(95, RemovedLevelStatesIdsList), FIELD(96, CollectionSets),
         FIELD(97, CollectionCards).Pairs(), FIELD(98, WildCardTokenAmount), FIELD(99, WildCardTokenAmountDelta),
         FIELD(100, TeamDataCache), FIELD(101, WinAfterIapLevels), FIELD(102, WinRateAfterIapLevels),
         FIELD(103, EpisodeScenesProgress), FIELD(104, LastNudgeTimestamp), FIELD(105, OpenedEpisodeScenes),
         FIELD(106, CurrentEpisodeScene), FIELD(107, PendingToBeExecutedDeepLinks),
         FIELD(108, PendingToBeConsumedDeepLinks), FIELD(109, AssistUidAfterIapLevels),
         FIELD(110, LastTeamVsTeamNudges), FIELD(111, PaidOrders), FIELD(112, EventPeriods).Pairs(),
         FIELD(113, ServerId), FIELD(114, StatesOfOtherServers), FIELD(115, AdminGiftIds),
         FIELD(116, ClockDoubtedSince), FIELD(117, ClockSetBackBy), FIELD(118, ClockLeaps));

}  // namespace Zelk::PBGame
