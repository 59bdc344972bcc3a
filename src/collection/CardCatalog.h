#pragma once

#include "base/Enum.h"
#include "config/tables/Collection.h"

#include <memory>
#include <vector>

namespace Zelk {

class IConfig;

// Packs hold only the first two; an epic card takes a wild card.
ENUM(CollectionCardRarity, Common, Rare, Epic);

using CardRow = std::shared_ptr<const CollectionCardsConfig>;
using CardSetRow = std::shared_ptr<const CollectionSetConfig>;

inline CollectionCardRarity RarityOf(const CollectionCardsConfig& card) { return CollectionCardRarity(card.Rarity); }

// Which sets and cards there are, by one version of the tables.
class CardCatalog {
public:
    static constexpr int DefaultTokensPerWildCard = 200;

    CardCatalog() = default;
    explicit CardCatalog(const IConfig& config);

    const std::vector<CardSetRow>& Sets() const { return _sets; }              // in the order in which they open
    CardSetRow FindSet(std::string_view uid) const;                            // null if there is none
    CardRow FindCard(std::string_view uid) const;                              // likewise
    const std::vector<CardRow>& GetCardsOfSet(std::string_view setUid) const;  // the rarest first
    bool IsComingSoon(std::string_view setUid) const { return GetCardsOfSet(setUid).empty(); }
    std::string GetSetUnlockLevel(std::string_view setUid) const;  // "12" for "level12"

    int TokensPerWildCard() const;
    int TokensForDuplicate(const CollectionCardsConfig& card) const;
    int RareCardProbability() const { return _settings.RareProbability; }  // in per cent
    int FirstCardsNumber() const { return _settings.FirstCardsNumber; }

private:
    std::vector<CardSetRow> _sets;
    base::OrderedMap<std::string, CardRow> _cards;
    base::OrderedMap<std::string, std::vector<CardRow>> _cardsBySet;
    CollectionConfig _settings;
};

}  // namespace Zelk
