#include "level/UnfinishedAttempt.h"

#include "core/context/GameHooks.h"
#include "core/text/StringHash.h"
#include "player/IPlayerManager.h"
#include "player/Location.h"
#include "player/Player.h"

namespace Zelk {

// Among the numbers that the save keeps by name, with the hash of the level's uid.
static constexpr const char* unfinishedLevel = "unfinished_level";

static base::OrderedMap<std::string, int>& NumbersOf(PBGame::PBPlayer& player) {
    return player.GameEventPersistentState->ValuesTable;
}

void UnfinishedAttempt::Note(PBGame::PBPlayer& player, std::string_view levelUid) {
    NumbersOf(player)[unfinishedLevel] = StringHash(levelUid);
}

void UnfinishedAttempt::Forget(PBGame::PBPlayer& player) { NumbersOf(player).erase(unfinishedLevel); }

static void BookUnfinishedAttempt(IContext& context) {
    const auto players = context.Resolve<IPlayerManager>();
    const auto player = players->Player();
    const int* noted = NumbersOf(player->PlayerDO()).Find(unfinishedLevel);
    if (!noted) return;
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
GAME_HOOK(PlayerReady, Player, BookUnfinishedAttempt);

}  // namespace Zelk
