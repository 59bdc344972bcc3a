// What expressions know as "player" and "lives".
#include "logic/bindings/BoundMember.h"
#include "player/ILivesManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"

namespace Zelk {

std::shared_ptr<Player> bindings::SubjectFinder<Player>::Find(IContext& context) {
    if (!_players) _players = std::make_shared<SubjectFinder<IPlayerManager>>();
    auto player = _players->Find(context)->Player();
    if (!player) throw base::NotFound("there is no player yet");
    return player;
}

#define SAVED(name, field) BOUND_MEMBER("player" name, [](Player& player) { return player.PlayerDO().field; })
#define METHOD(name) BOUND_MEMBER("player:" #name, &Player::name)

// --- The save ---
SAVED(".InstallDate", InstallDate);
SAVED(".SaveTime", SaveTime);
SAVED(".CurrentVersion", CurrentVersion);
SAVED(".PreviousVersion", PreviousVersion);
SAVED(".CurrentLocationUid", CurrentLocationUid);
SAVED(".CurrentEpisodeScene", CurrentEpisodeScene);
SAVED(".IsFBConnectRewardReceived", IsFBConnectRewardReceived);
SAVED(".LastSeenMessageTimestamp", LastSeenMessageTimestamp);
SAVED(":GetNumberOfSessions", Stats->SessionsNumber);
BOUND_MEMBER("player.DaysSinceLastVisit", [](Player& player) { return player.DaysSinceLastVisit; });
BOUND_MEMBER("player:UpdateEconomy", [](Player&) {});  // once for each save, and loading it has seen to that

// --- What was seen and done ---
BOUND_MEMBER("player:MarkAsVisited", [](Player& player, const std::string& name) {
 if (!name.empty()) player.MarkAsVisited(name);
});
METHOD(IsVisited);
METHOD(HasUnlockedPOI);
METHOD(AddNuxStepCompleted);
METHOD(IsNuxStepCompleted);
METHOD(CompleteTutorialStep);
METHOD(HasCompletedTutorialStep);
METHOD(GetLastInteractionTimestamp);
METHOD(UpdateLastInteractionTimestamp);

// --- Streaks ---
SAVED(".LossStreak", Stats->GlobalLossStreak);
SAVED(".WinStreak", Stats->CurrentWinStreak);
SAVED(".LongestWinStreak", Stats->LongestWinStreak);
SAVED(".ButlerStreak", Stats->ButlerStreak);
SAVED(".ButlerWinStreak", Stats->ButlerWinStreak);
SAVED(".ButlerLongestWinStreak", Stats->ButlerLongestWinStreak);
METHOD(TryIncrementFirstTryWinsCount);
METHOD(ResetLossStreak);
METHOD(IncLossStreak);
METHOD(ResetWinStreak);
METHOD(IncCurrentWinStreak);
METHOD(ResetButlerWinStreak);
METHOD(IncrementCurrentButlerWinStreak);

// --- Purchases and adverts ---
BOUND_MEMBER("player.IsPayer", &Player::IsPayer);
BOUND_MEMBER("player.IsWhale", &Player::IsWhale);
BOUND_MEMBER("player.IsSuperWhale", &Player::IsSuperWhale);
SAVED(".TotalSpendOnIAP", TotalIAPUSD);
SAVED(".WinRateAfterIapLevels", WinRateAfterIapLevels);
SAVED(".WinAfterIapLevels", WinAfterIapLevels);
SAVED(".AssistUidAfterIapLevels", AssistUidAfterIapLevels);
SAVED(":GetAdsWatched", Stats->AdsWatched);
METHOD(HasPurchased);
METHOD(HasPurchasedAnyOf);
METHOD(DecreaseAssistAfterIap);
METHOD(AddWatchedAd);
BOUND_MEMBER("player.LastSelectedTipJar", [](Player& player) {
    return player.PlayerDO().PBTipJarData.value_or(PBGame::PBTipJarData()).LastSelectedTipJar;
});
BOUND_MEMBER("player.LastSelectedTipJarTimestamp", [](Player& player) {
    return player.PlayerDO().PBTipJarData.value_or(PBGame::PBTipJarData()).LastSelectedTipJarTimestamp;
});

// --- Test groups ---
METHOD(AddAbTestGroup);
METHOD(RemoveAbTestGroup);
METHOD(ContainsAbTest);
METHOD(GetActiveGroupFor);
METHOD(BelongsToAbTestGroup);

// --- Cards ---
SAVED(".WildCardTokenAmount", WildCardTokenAmount);
SAVED(".WildCardTokenAmountDelta", WildCardTokenAmountDelta);
METHOD(CollectionCardsCount);
METHOD(WildCardsCount);
METHOD(WildCardTokensCount);

// --- Lives ---
SAVED(".NextLifeTimestamp", NextLifeTimestamp);
SAVED(".InfiniteLivesEndTimestamp", InfiniteLifeEndTimestamp);
SAVED(".MaxLives", MaxLives);
SAVED(".LifeLifterApplied", LifeLifterApplied);
BOUND_MEMBER("lives:applyLifeLifter", &ILivesManager::ApplyLifeLifter);
// The new maximum is that of the table, whatever a product's expression says.
BOUND_MEMBER("lives:applyLifeLifter", [](ILivesManager& lives, int /*newMaxLives*/) { lives.ApplyLifeLifter(); });
BOUND_MEMBER("lives:alreadyAppliedLifeLifter", &ILivesManager::LifeLifterApplied);
BOUND_MEMBER("lives:notAppliedLifeLifter", [](ILivesManager& lives) { return !lives.LifeLifterApplied(); });

#undef SAVED
#undef METHOD

}  // namespace Zelk
