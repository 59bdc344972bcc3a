/*
 * Indexes the set and card tables once, in the constructor, and answers lookups from that index
 * without changing it. Rows are shared pointers, so one that a caller holds outlives the catalog;
 * references to the lists do not.
 */
#include "collection/CardCatalog.h"

#include "config/IConfig.h"

#include <algorithm>

namespace Zelk {

CardCatalog::CardCatalog(const IConfig& config) : _settings(*config.GetDefault<CollectionConfig>()) {
    for (const auto& [uid, set] : config.Get<CollectionSetConfig>()) _sets.push_back(set);
    std::ranges::stable_sort(_sets, {}, [](const CardSetRow& set) { return set->Order; });

    for (const auto& [uid, card] : config.Get<CollectionCardsConfig>()) {
        _cards[card->Uid] = card;
        _cardsBySet[card->SetUid].push_back(card);
    }
    // Rarity is negated to put the highest first, with Order rising within it: rarity 2, order 5
    // gives (-2, 5), ahead of (-1, 1).
    for (auto& [setUid, cards] : _cardsBySet)
        std::ranges::stable_sort(cards, {}, [](const CardRow& card) { return std::pair(-card->Rarity, card->Order); });
}

CardSetRow CardCatalog::FindSet(std::string_view uid) const {
    const auto found = std::ranges::find_if(_sets, [uid](const CardSetRow& set) { return set->Uid == uid; });
    return found == _sets.end() ? nullptr : *found;
}

CardRow CardCatalog::FindCard(std::string_view uid) const {
    const CardRow* card = _cards.Find(uid);
    return card ? *card : nullptr;
}

// A set that is unknown and one without cards both give the same empty list, so IsComingSoon is
// true for either.
const std::vector<CardRow>& CardCatalog::GetCardsOfSet(std::string_view setUid) const {
    static const std::vector<CardRow> none;
    const auto* cards = _cardsBySet.Find(setUid);
    return cards ? *cards : none;
}

std::string CardCatalog::GetSetUnlockLevel(std::string_view setUid) const {
    constexpr std::string_view word = "level";
    const auto isSameLetter = [](unsigned char any, char lower) { return std::tolower(any) == lower; };
    const CardSetRow set = FindSet(setUid);
    // An unknown set gives an empty text. The search starts afresh after each erase, which
    // invalidates the iterators; "Level12" becomes "12".
    std::string name = set ? set->UnlockLevel : "";
    while (const auto found = std::ranges::search(name, word, isSameLetter)) name.erase(found.begin(), found.end());
    return name;
}

int CardCatalog::TokensPerWildCard() const {
    // Must stay above zero, since WildCards() divides by it.
    return _settings.TokensPerWildCard > 0 ? _settings.TokensPerWildCard : DefaultTokensPerWildCard;
}

int CardCatalog::TokensForDuplicate(const CollectionCardsConfig& card) const {
    const int* tokens = _settings.TokenByRarity.Find(card.Rarity);
    return tokens ? *tokens : 0;
}

}  // namespace Zelk
