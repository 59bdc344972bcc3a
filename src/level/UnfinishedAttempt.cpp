/*
 * Keeps a record of the level attempt in progress inside the player's save, and settles it if the
 * game ended before the result was booked. Note() writes the level's hash and the stakes, Forget()
 * removes them, and boosters and payments are kept beside them as open deeds. Once the player is
 * ready, an attempt found there is booked as a loss, a noted payment is given back and the losses
 * are stored as bits. The popup handler reads those bits, tells the player and erases them.
 */
#include "level/UnfinishedAttempt.h"

#include "core/context/GameHooks.h"
#include "core/text/ILocalizationManager.h"
#include "core/text/StringHash.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "player/IPlayerManager.h"
#include "player/Location.h"
#include "player/OpenDeeds.h"
#include "player/Player.h"
#include "player/wallet/Rewards.h"
#include "player/wallet/TransactionTag.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// Among the numbers that the save keeps by name, with the hash of the level's uid.
static constexpr const char* unfinishedLevel = "unfinished_level";
static constexpr const char* unfinishedLife = "unfinished_level_life";
static constexpr const char* unfinishedEvents = "unfinished_level_events";
// What the last one has cost, until the player has read of it.
static constexpr const char* untoldLosses = "untold_level_losses";
// Bits, so that several losses fit into one int: a life and events together are 1 | 4 = 5. The
// first two also make up the index into own[] in TextOf(), so they have to stay the lowest bits.
enum UntoldLoss { LostLife = 1, LostStreak = 2, LostToEvents = 4 };
// An open deed, with the amount of each thing that was given.
static constexpr const char* unusedPayment = "unused_payment";
static constexpr const char* boosterOnBoard = "booster_on_board";

static base::OrderedMap<std::string, int>& NumbersOf(PBGame::PBPlayer& player) {
    return player.GameEventPersistentState->ValuesTable;
}

void UnfinishedAttempt::Note(PBGame::PBPlayer& player, std::string_view levelUid, Stakes stakes) {
    NumbersOf(player).erase(untoldLosses);  // whoever has played on has put up with them
    // The table holds ints, so the level is kept as a hash; settling hashes the uid of each level
    // state to find it again.
    NumbersOf(player)[unfinishedLevel] = StringHash(levelUid);
    // A stake is marked by its key being there; the value 1 is not read.
    if (stakes.life) NumbersOf(player)[unfinishedLife] = 1;
    if (stakes.events) NumbersOf(player)[unfinishedEvents] = 1;
}

void UnfinishedAttempt::Forget(PBGame::PBPlayer& player) {
    NumbersOf(player).erase(unfinishedLevel);
    NumbersOf(player).erase(unfinishedLife);
    NumbersOf(player).erase(unfinishedEvents);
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
        // Several payments before the next move add up: 900 noted and 900 more make 1800.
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
    // The callback removes the note and tells whether it was still there, which ties the refund to
    // the note.
    context.Resolve<Rewards>()->Grant(std::move(refund), [&] { return UnfinishedAttempt::ForgetPayment(player); });
}

// Null if there is none, or if it has not taken place.
static const int* FindBegun(Player& player) {
    // Taken out in either case: with a begun attempt they are lost, without one they go back to
    // being equipped.
    const auto boosters = UnfinishedAttempt::TakeBoosters(player.PlayerDO());
    const int* noted = NumbersOf(player.PlayerDO()).Find(unfinishedLevel);
    if (noted) return noted;
    for (const std::string& booster : boosters) player.Inventory().RestoreEquippedAutoBooster(booster);
    return nullptr;
}

static void SettleUnfinishedAttempt(IContext& context) {
    const auto players = context.Resolve<IPlayerManager>();
    const auto player = players->Player();
    const int* noted = FindBegun(*player);
    if (!noted) return;
    PayBack(context);
    // Not a level of a side map: those have lists of their own, and the start stands elsewhere.
    for (const auto& level : player->PlayerDO().LevelStates) {
        // Levels whose hash differs keep their streak; the player's own streaks further down
        // change even if no level matches.
        if (StringHash(level->SourceUid.View()) != *noted) continue;
        level->LossStreak++;
        players->CurrentLocation()->IncLoses();
    }
    // Has to be read before ResetWinStreak() and Forget() wipe what it looks at. A noted life and
    // a win streak of 3 give 1 | 2 = 3.
    const int losses = (NumbersOf(player->PlayerDO()).contains(unfinishedLife) ? LostLife : 0) |
                       (player->PlayerDO().Stats->CurrentWinStreak > 0 ? LostStreak : 0) |
                       (NumbersOf(player->PlayerDO()).contains(unfinishedEvents) ? LostToEvents : 0);
    if (losses != 0) NumbersOf(player->PlayerDO())[untoldLosses] |= losses;
    player->ResetWinStreak();
    player->IncLossStreak();
    // Forgotten before the save, or the next start would book the same loss again.
    UnfinishedAttempt::Forget(player->PlayerDO());
    players->Save();
}
GAME_HOOK(PlayerReady, Player, SettleUnfinishedAttempt);

// Another device has gone on from a save in the middle of this one's level, which has ended here meanwhile.
static void ForgetEndedAttempt(IContext& context) {
    const ScreenType screen = context.Resolve<IScreensManager>()->ShownScreen();
    if (screen == ScreenType::None || screen == ScreenType::LoadingScreen) return;  // the start settles it
    const auto player = context.Resolve<IPlayerManager>()->Player();
    // No loss is booked here: the note of a begun attempt is just dropped, and if there is none,
    // FindBegun() has given the boosters back.
    if (FindBegun(*player)) UnfinishedAttempt::Forget(player->PlayerDO());
}
GAME_HOOK(PlayerServicesMade, Features, ForgetEndedAttempt);

// The next level forgets what it tells.
class UnfinishedAttemptPriorityHandler : public PrizePriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }
    bool ShouldShow(ScreenType) override { return Numbers().contains(untoldLosses); }
    base::Async<bool> Show() override {
        const int* losses = Numbers().Find(untoldLosses);
        if (!losses) co_return false;
        const auto texts = _context->Resolve<ILocalizationManager>();
        _context->Resolve<GenericModalFactory>()->ShowWithOkButton(
            texts->getLocalizedText("LEVEL_CUT_OFF_TITLE"), TextOf(*losses, *texts), {}, true, MessageMood::Serious);
        // The text is made before this, as losses points into the table. The save follows at once,
        // so that the message does not return at the next start.
        Numbers().erase(untoldLosses);
        _context->Resolve<IPlayerManager>()->Save();
        co_return true;
    }

private:
    static std::string TextOf(int losses, ILocalizationManager& texts) {
        constexpr const char* own[] = {nullptr, "LEVEL_CUT_OFF_LIFE", "LEVEL_CUT_OFF_STREAK", "LEVEL_CUT_OFF_BOTH"};
        // Only the two low bits choose here: 5 gives LEVEL_CUT_OFF_LIFE with the events text after
        // it, 4 gives null and so the events text alone.
        const char* textId = own[losses & (LostLife | LostStreak)];
        const std::string text = textId ? texts.getLocalizedText(textId) : "";
        if (!(losses & LostToEvents)) return text;
        return text + (textId ? " " : "") + texts.getLocalizedText("LEVEL_CUT_OFF_EVENTS");
    }
    base::OrderedMap<std::string, int>& Numbers() const {
        return NumbersOf(_context->Resolve<IPlayerManager>()->Player()->PlayerDO());
    }

    base::Ref<IContext> _context;
};
POPUP_HANDLER(UnfinishedAttemptPriorityHandler);

}  // namespace Zelk
