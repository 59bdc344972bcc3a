#include "level/UnfinishedAttempt.h"

#include "core/context/GameHooks.h"
#include "core/text/StringHash.h"
#include "player/IPlayerManager.h"
#include "player/Location.h"
#include "player/OpenDeeds.h"
#include "player/Player.h"
#include "player/wallet/Rewards.h"
#include "player/wallet/TransactionTag.h"

namespace Zelk {

// Among the numbers that the save keeps by name, with the hash of the level's uid.
static constexpr const char* unfinishedLevel = "unfinished_level";
// An open deed, with the amount of each thing that was given.
static constexpr const char* unusedPayment = "unused_payment";
static constexpr const char* boosterOnBoard = "booster_on_board";

static base::OrderedMap<std::string, int>& NumbersOf(PBGame::PBPlayer& player) {
    return player.GameEventPersistentState->ValuesTable;
}

void UnfinishedAttempt::Note(PBGame::PBPlayer& player, std::string_view levelUid) {
    NumbersOf(player)[unfinishedLevel] = StringHash(levelUid);
}

void UnfinishedAttempt::Forget(PBGame::PBPlayer& player) {
    NumbersOf(player).erase(unfinishedLevel);
    ForgetPayment(player);
}

void UnfinishedAttempt::NoteBooster(PBGame::PBPlayer& player, const std::string& booster) {
    OpenDeeds(player).Note(boosterOnBoard, booster, 1);  // a level takes one of each
}

std::vector<std::string> UnfinishedAttempt::TakeBoosters(PBGame::PBPlayer& player) {
    std::vector<std::string> boosters;
    for (const auto& [booster, count] : OpenDeeds(player).Take(boosterOnBoard)) boosters.push_back(booster);
    return boosters;
}

void UnfinishedAttempt::NotePayment(PBGame::PBPlayer& player,
                                    const std::vector<std::pair<std::string, int64_t>>& price) {
    OpenDeeds deeds(player);
    const auto noted = deeds.Of(unusedPayment);
    for (const auto& [uid, amount] : price) {
        const int* earlier = noted.Find(uid);
        deeds.Note(unusedPayment, uid, int(amount) + (earlier ? *earlier : 0));
    }
}

bool UnfinishedAttempt::ForgetPayment(PBGame::PBPlayer& player) {
    return !OpenDeeds(player).Take(unusedPayment).empty();
}

static void PayBack(IContext& context) {
    PBGame::PBPlayer& player = context.Resolve<IPlayerManager>()->Player()->PlayerDO();
    const auto price = OpenDeeds(player).Of(unusedPayment);
    if (price.empty()) return;
    Transaction refund;
    refund.Earn(price).SetAnalyticsData("in_game_purchase", "refund", "more_moves").AddTag(TransactionTag::OutOfMoves);
    context.Resolve<Rewards>()->Grant(std::move(refund), [&] { return UnfinishedAttempt::ForgetPayment(player); });
}

static void SettleUnfinishedAttempt(IContext& context) {
    const auto players = context.Resolve<IPlayerManager>();
    const auto player = players->Player();
    const auto boosters = UnfinishedAttempt::TakeBoosters(player->PlayerDO());
    const int* noted = NumbersOf(player->PlayerDO()).Find(unfinishedLevel);
    if (!noted) {
        for (const std::string& booster : boosters) player->Inventory().RestoreEquippedAutoBooster(booster);
        return;
    }
    PayBack(context);
    // Not a level of a side map: those have lists of their own, and the start stands elsewhere.
    for (const auto& level : player->PlayerDO().LevelStates) {
        if (StringHash(level->SourceUid.View()) != *noted) continue;
        level->LossStreak++;
        players->CurrentLocation()->IncLoses();
    }
    player->ResetWinStreak();
    player->IncLossStreak();
    UnfinishedAttempt::Forget(player->PlayerDO());
    players->Save();
}
GAME_HOOK(PlayerReady, Player, SettleUnfinishedAttempt);

}  // namespace Zelk
