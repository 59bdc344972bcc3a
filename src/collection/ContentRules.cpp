/*
 * Checks the tables of card sets and cards against what drawing cards and paying with tokens rely
 * on, and registers the collection's reward names. CheckCardSets compares each set with those of a
 * lower Order and passes one that has none before it to CheckFirstSet. CheckCards tests the single
 * cards and the token settings. RaritiesInSet and PlaceOnRoad supply the numbers that the set
 * rules compare.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Collection.h"
#include "config/tables/Map.h"
#include "config/tables/Match3.h"

#include <algorithm>

namespace Zelk {

REGISTER(RewardName, "cardpack", {9});  // no more fit on the screen that turns them over
REGISTER(RewardName, "wildcard", {});
REGISTER(RewardName, "wildcardtoken", {});

static constexpr int commonRarity = 0, rareRarity = 1;

// One entry for each card of the set, repeats included, so the size is also its number of cards.
static std::vector<int> RaritiesInSet(const IConfig& tables, const std::string& setUid) {
    std::vector<int> rarities;
    for (const auto& [uid, card] : tables.Get<CollectionCardsConfig>()) {
        if (card->SetUid == setUid) rarities.push_back(card->Rarity);
    }
    return rarities;
}

static float PlaceOnRoad(const IConfig& tables, const std::string& levelUid) {
    const auto level = tables.Get<ProgressionLevelConfig>(levelUid);
    return level ? level->SortOrder : 0;
}

// The first pack is drawn from it as soon as the cards open.
static void CheckFirstSet(const IConfig& tables, const CollectionSetConfig& set, RowCheck& row) {
    const std::vector<int> rarities = RaritiesInSet(tables, set.Uid);
    row.Need(std::ranges::count(rarities, commonRarity) > 0 && std::ranges::count(rarities, rareRarity) > 0, "",
             "the first set needs common and rare cards");
    const auto lock = tables.Get<LockItemConfig>("collection_match3level_collection");
    if (!lock || lock->Args.empty()) return;
    // The first set must open no later than the cards do, or the first pack would find no open set
    // to draw from. The same level passes.
    row.Need(PlaceOnRoad(tables, set.UnlockLevel) <= PlaceOnRoad(tables, lock->Args[0]), "UnlockLevel",
             "comes after the lock of the cards");
}

static void CheckCardSets(TablesCheck& check) {
    check.Refers<CollectionSetConfig>(
        {{"Name", Named::Text}, {"Reward", Named::RewardItem}, {"UnlockLevel", Named::RowOf<ProgressionLevelConfig>}});
    const IConfig& tables = check.Tables();
    check.Each<CollectionSetConfig>([&](const CollectionSetConfig& set, RowCheck& row) {
        row.NeedUnique(std::to_string(set.Order), "Order");
        const size_t cards = RaritiesInSet(tables, set.Uid).size();
        bool isFirst = true;
        for (const auto& [uid, earlier] : tables.Get<CollectionSetConfig>()) {
            if (earlier->Order >= set.Order) continue;
            // Noted before the test for an empty set, so a later set without cards is not taken
            // for the first.
            isFirst = false;
            if (cards == 0) continue;  // it is coming soon
            // Sets of 9, 9 and 0 cards pass, while 9, 0 and 9 fail, since the third is compared
            // with the empty second.
            row.Need(cards == RaritiesInSet(tables, uid).size(), "", "needs as many cards as " + uid);
            row.Need(PlaceOnRoad(tables, set.UnlockLevel) >= PlaceOnRoad(tables, earlier->UnlockLevel), "UnlockLevel",
                     "comes before that of " + uid);
        }
        if (isFirst) CheckFirstSet(tables, set, row);
    });
}
CONTENT_RULE(CheckCardSets);

static void CheckCards(TablesCheck& check) {
    check.Refers<CollectionCardsConfig>(
        {{"Name", Named::Text}, {"UniqueInfo", Named::Text}, {"SetUid", Named::RowOf<CollectionSetConfig>}});
    check.Each<CollectionCardsConfig>([](const CollectionCardsConfig& card, RowCheck& row) {
        row.NeedSet({"SetUid"});
        row.Need(card.Rarity >= 0 && card.Rarity <= 2, "Rarity", "needs 0 (common), 1 (rare) or 2 (epic)");
    });
    check.Each<CollectionConfig>([](const CollectionConfig& settings, RowCheck& row) {
        // Wild cards are stored as tokens, so another price would change what a saved record is
        // worth: 400 tokens pay for two cards at 200, but for one at 400.
        row.Need(settings.TokensPerWildCard == 200, "TokensPerWildCard",
                 "must be 200, by which the player's record counts");
        // Epic needs no entry here, as Draw does not pick epic cards.
        row.Need(settings.TokenByRarity.contains(commonRarity) && settings.TokenByRarity.contains(rareRarity),
                 "TokenByRarity", "needs 0 and 1");
    });
}
CONTENT_RULE(CheckCards);

}  // namespace Zelk
