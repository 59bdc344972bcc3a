#pragma once

#include "base/Enum.h"

namespace Zelk {

// Every window that opens over a screen. Names and numbers are data: new ones come last.
// clang-format off
ENUM(ModalsType,
     None, LevelStart, LevelSuccess, LevelSuccessVerticalLB, LevelSuccessNoLB, LevelOutOfMoves, MapNoMoreLives,
     Generic, Store, GachaClaim, SettingsModal, Social, GenericModal, NoConnectionModal, DebugModal, DialogModal,
     OutOfMovesGacha, StoreGacha, IAPClaimModal, CurrenciesRewardModal, WatchVideoAdModal,
     OutOfMovesBoosterOfferModal, FurryPals, AnimalRewardModal, Menu, StartLevelAdReward, AdLootbox, BuddyGiftCard,
     InteractableDialog, GameEvent, GameEventVictory, GameEventLoseLevelWarning, Passport, CompetitionEventGeneric,
     CompetitionEventInfo, EventLeaderboard, DailyTrivia, PhysicalRewards, LeagueRewards, CompetitionEventRules,
     CompetitionPromotionDemotion, ArtSelfie, GenericPromo, WeeklyEventCongrats, Basket, TipJarModal, Steal,
     VizoSocial, VipProductsModal, DailyCollectInfo, CityLoading, ChangeName, EndlessTreasure, IapPurchase,
     RaceEventInfo, RaceEventCompetition, ClaimGift, FoodEventCompetition, FoodEventInfo, DiscoEventCompetition,
     DiscoEventInfo, RoundStart, SideMapLeaderboard, LeaderboardModal, QrCodeReaderModal, MayorLeaderboardModal,
     TrackPermissionModal, EventIntroModal, EventCompleteLocationModal, EventCompleteModal, RoyaleEventIntroModal,
     RoyaleEventInfoModal, RoyaleEventStartModal, RoyaleEventMainModal, RoyaleEventWinModal, ButlerGiftInfoModal,
     CollectionIntroModal, CardsRewardModal, CollectionMainModal, CollectionInfoModal, TeamCoopEventIntroModal,
     TeamCoopEventMainModal, TeamVsTeamEventIntroModal, TeamVsTeamEventMainModal, CollectionContentModal,
     WildCardTokenModal, WildCardModal, WildCardRewardModal, WildCardUseModal, CollectionCompleteModal,
     WildCardTransformModal, NotEnoughStarsModal, ZereruvorevModal, ZereruvorevSnapshotModal, SnapshotTaskModal,
     SceneCompletionModal, AssetsLoadingModal, DeepLinkValidation, ComingSoon, EndOfContentInfo,
     EndOfContentIntroModal, EndOfContentLeaderboardModal, EntityStatusModal);
// clang-format on

}  // namespace Zelk
