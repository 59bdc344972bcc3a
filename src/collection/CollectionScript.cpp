#include "collection/CollectionManager.h"
#include "collection/CollectionWindows.h"
#include "core/context/GameHooks.h"
#include "engine/app/PlayScript.h"
#include "player/IPlayerManager.h"
#include "player/Journey.h"
#include "player/Player.h"

#include <sstream>

namespace Zelk {

// The commonest first, until the player has so many of that set.
static void OwnCards(CollectionManager& collection, const std::string& setUid, int count) {
    for (auto missing = collection.MissingCardsOf(setUid); !missing.empty(); missing.pop_back()) {
        if (collection.GetProgress(setUid).current >= count) return;
        collection.AddCardToPlayer(*missing.back());
    }
}

// Who has only just opened the collection has its intro before him. Who is further has some cards of each open set.
static void CollectCards(IContext& context, int nextLevel) {
    constexpr int firstLevelWithCards = 21, cardsOfEachSet = 4;
    const auto collection = context.Resolve<CollectionManager>();
    collection->TryUnlockNewSets();
    if (nextLevel <= firstLevelWithCards) return;
    for (const char* seen : {CollectionManager::CollectionIntroInteraction, CollectionManager::AlbumInteraction})
        context.Resolve<IPlayerManager>()->Player()->UpdateLastInteractionTimestamp(seen, 0);
    for (const CardSetRow& set : collection->Catalog().Sets()) {
        OwnCards(*collection, set->Uid, cardsOfEachSet);
        collection->MarkSetAsSeen(set->Uid);
        collection->MarkSetStateAsSeen(set->Uid);
    }
}
JOURNEY(50, CollectCards);

// Steps for play scripts: "cards 2 8" fills the second set up to eight cards, "cards debug" opens the fixed pack.
static void AddCollectionSteps(IContext& game) {
    engine::PlayScript::Add("cards", [context = base::Ref(&game)](engine::App&, const std::string& words) {
        const auto collection = context->Resolve<CollectionManager>();
        if (words == "debug") {
            collection->AwardFixedCardsDebug();
            context->Resolve<CollectionWindows>()->ShowCardsRewardScreen();
            return;
        }
        int set = 0, count = 0;
        if (!(std::istringstream(words) >> set >> count)) throw base::BadData("this needs a set and a number of cards");
        OwnCards(*collection, "collection_set_" + std::to_string(set), count);
    });
}
GAME_HOOK(PlayerReady, Features, AddCollectionSteps);

}  // namespace Zelk
