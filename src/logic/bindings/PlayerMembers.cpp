// What expressions know as "player" and "lives".
#include "logic/bindings/BoundMember.h"
#include "player/ILivesManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"

namespace Zelk {

// Lets members bound to Player work although the player is reached through its manager and not as
// a service. The finder for IPlayerManager is made once and kept, but the player is asked for at
// each call, so a replaced player is noticed.
std::shared_ptr<Player> bindings::SubjectFinder<Player>::Find(IContext& context) {
    if (!_players) _players = std::make_shared<SubjectFinder<IPlayerManager>>();
    auto player = _players->Find(context)->Player();
    // Bound members take a Player&, so a missing player has to stop here with an exception.
    if (!player) throw base::NotFound("there is no player yet");
    return player;
}

// The name brings its own separator, so a field can also pose as a method, as
// ":GetNumberOfSessions" does. The field is pasted as text, which allows paths such as
// Stats->AdsWatched. The value is returned as a copy.
#define PLAYER_FIELD(name, field) BOUND_MEMBER("player" name, [](Player& player) { return player.PlayerDO().field; })
// The C++ name becomes the name in expressions, so renaming such a method in Player also renames
// it for the tables.
#define PLAYER_METHOD(name) BOUND_MEMBER("player:" #name, &Player::name)

// --- The save ---
PLAYER_FIELD(".InstallDate", InstallDate);
PLAYER_FIELD(".SaveTime", SaveTime);
PLAYER_FIELD(".CurrentVersion", CurrentVersion);
PLAYER_FIELD(".PreviousVersion", PreviousVersion);
PLAYER_FIELD(".CurrentLocationUid", CurrentLocationUid);
PLAYER_FIELD(".CurrentEpisodeScene", CurrentEpisodeScene);
PLAYER_FIELD(".IsFBConnectRewardReceived", IsFBConnectRewardReceived);
PLAYER_FIELD(".LastSeenMessageTimestamp", LastSeenMessageTimestamp);
PLAYER_FIELD(":GetNumberOfSessions", Stats->SessionsNumber);
// Written out because the value sits in Player itself, not in the PlayerDO that PLAYER_FIELD
// reads.
BOUND_MEMBER("player.DaysSinceLastVisit", [](Player& player) { return player.DaysSinceLastVisit; });
BOUND_MEMBER("player:UpdateEconomy", [](Player&) {});  // once for each save, and loading it has seen to that

// --- What was seen and done ---
BOUND_MEMBER("player:MarkAsVisited", [](Player& player, const std::string& name) {
    // An empty name is passed over and leaves no mark.
    if (!name.empty()) player.MarkAsVisited(name);
});
PLAYER_METHOD(IsVisited);
PLAYER_METHOD(HasUnlockedPOI);
PLAYER_METHOD(AddNuxStepCompleted);
PLAYER_METHOD(IsNuxStepCompleted);
PLAYER_METHOD(CompleteTutorialStep);
PLAYER_METHOD(HasCompletedTutorialStep);
PLAYER_METHOD(GetLastInteractionTimestamp);
PLAYER_METHOD(UpdateLastInteractionTimestamp);

// --- Streaks ---
PLAYER_FIELD(".LossStreak", Stats->GlobalLossStreak);
// With .LossStreak this reads the same two counters from which LevelAnalyticsReporter makes its
// signed streak.
PLAYER_FIELD(".WinStreak", Stats->CurrentWinStreak);
PLAYER_FIELD(".LongestWinStreak", Stats->LongestWinStreak);
PLAYER_FIELD(".ButlerStreak", Stats->ButlerStreak);
PLAYER_FIELD(".ButlerWinStreak", Stats->ButlerWinStreak);
PLAYER_FIELD(".ButlerLongestWinStreak", Stats->ButlerLongestWinStreak);
PLAYER_METHOD(TryIncrementFirstTryWinsCount);
PLAYER_METHOD(ResetLossStreak);
PLAYER_METHOD(IncLossStreak);
PLAYER_METHOD(ResetWinStreak);
PLAYER_METHOD(IncCurrentWinStreak);
PLAYER_METHOD(ResetButlerWinStreak);
PLAYER_METHOD(IncrementCurrentButlerWinStreak);

// --- Purchases and adverts ---
BOUND_MEMBER("player.IsPayer", &Player::IsPayer);
// Written out since PLAYER_METHOD would put a colon in the name, and expressions read this as a
// property.
BOUND_MEMBER("player.IsWhale", &Player::IsWhale);
BOUND_MEMBER("player.IsSuperWhale", &Player::IsSuperWhale);
PLAYER_FIELD(".TotalSpendOnIAP", TotalIAPUSD);
PLAYER_FIELD(".WinRateAfterIapLevels", WinRateAfterIapLevels);
PLAYER_FIELD(".WinAfterIapLevels", WinAfterIapLevels);
PLAYER_FIELD(".AssistUidAfterIapLevels", AssistUidAfterIapLevels);
PLAYER_FIELD(":GetAdsWatched", Stats->AdsWatched);
PLAYER_METHOD(HasPurchased);
PLAYER_METHOD(HasPurchasedAnyOf);
PLAYER_METHOD(DecreaseAssistAfterIap);
PLAYER_METHOD(AddWatchedAd);
BOUND_MEMBER("player.LastSelectedTipJar", [](Player& player) {
    // Without tip jar data a default-made one stands in, so the expression gets that field's
    // default value and does not fail.
    return player.PlayerDO().PBTipJarData.value_or(PBGame::PBTipJarData()).LastSelectedTipJar;
});
BOUND_MEMBER("player.LastSelectedTipJarTimestamp", [](Player& player) {
    return player.PlayerDO().PBTipJarData.value_or(PBGame::PBTipJarData()).LastSelectedTipJarTimestamp;
});

// --- Test groups ---
PLAYER_METHOD(AddAbTestGroup);
PLAYER_METHOD(RemoveAbTestGroup);
PLAYER_METHOD(ContainsAbTest);
PLAYER_METHOD(GetActiveGroupFor);
PLAYER_METHOD(BelongsToAbTestGroup);

// --- Cards ---
PLAYER_FIELD(".WildCardTokenAmount", WildCardTokenAmount);
PLAYER_FIELD(".WildCardTokenAmountDelta", WildCardTokenAmountDelta);
PLAYER_METHOD(CollectionCardsCount);
PLAYER_METHOD(WildCardsCount);
PLAYER_METHOD(WildCardTokensCount);

// --- Lives ---
PLAYER_FIELD(".NextLifeTimestamp", NextLifeTimestamp);
PLAYER_FIELD(".InfiniteLivesEndTimestamp", InfiniteLifeEndTimestamp);
PLAYER_FIELD(".MaxLives", MaxLives);
PLAYER_FIELD(".LifeLifterApplied", LifeLifterApplied);
// Bound twice under one name: this one answers calls without an argument, the next those with a
// number.
BOUND_MEMBER("lives:applyLifeLifter", &ILivesManager::ApplyLifeLifter);
// The new maximum is that of the table, whatever a product's expression says.
BOUND_MEMBER("lives:applyLifeLifter", [](ILivesManager& lives, int /*newMaxLives*/) { lives.ApplyLifeLifter(); });
BOUND_MEMBER("lives:alreadyAppliedLifeLifter", &ILivesManager::LifeLifterApplied);
// Always the opposite of the line above, as both ask the same method.
BOUND_MEMBER("lives:notAppliedLifeLifter", [](ILivesManager& lives) { return !lives.LifeLifterApplied(); });

#undef PLAYER_FIELD
#undef PLAYER_METHOD

}  // namespace Zelk
