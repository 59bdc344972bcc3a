/*
 * Turns what the inventory receives into cards, wild cards and tokens, and spends it there once it
 * is converted. Packs go through AwardCards, which draws card by card, gives each to the player
 * through AwardCard and queues the result in _unrevealed for a window to show later. Cards are
 * therefore owned before they are seen. Wild cards have no count of their own: one is stored as
 * its price in tokens, so AddWildCard, AddWildCardTokens and UseWildCard all change the same
 * WildCardTokenAmount.
 */
#include "base/Random.h"
#include "collection/CollectionManager.h"
#include "core/analytics/Analytics.h"
#include "core/analytics/events/CurrencyFlowEvent.h"
#include "core/log/BDebug.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"

#include <algorithm>
#include <climits>

namespace Zelk {

static void LogCardFlow(const char* family, std::string_view item, const char* movement, const char* currency,
                        int64_t amount) {
    Analytics::LogEvent(CurrencyFlowEvent(CollectionManager::CollectionUid, family, item, movement, currency, amount));
}

// The sum is made in 64 bits and cut at INT_MAX, so a huge award fills the counter instead of
// overflowing it.
static void AddUpToLimit(int& total, int64_t amount) { total = int(std::min<int64_t>(total + amount, INT_MAX)); }

// --- From the inventory ---

bool CollectionManager::IsCollectionItem(std::string_view uid) {
    return uid == CardPackUId || uid == WildCardUId || uid == WildCardTokenUId;
}

// Spending comes back here with a negative amount. What cannot be converted yet waits in the inventory.
void CollectionManager::OnInventoryItemAddedEvent(const std::string& uid, int64_t amount) {
    if (!IsCollectionItem(uid) || amount <= 0 || IsLocked()) return;
    if (uid == WildCardUId) {
        AddWildCard(amount);
    } else if (uid == WildCardTokenUId) {
        AddWildCardTokens(amount);
    } else if (CardsInPacks().empty()) {
        return;
    } else {
        AwardCards(amount);
    }
    CurrentPlayer().Inventory().SpendItem(uid, amount);
}

// No screen shows these cards; the badge tells of them.
void CollectionManager::AddRewardsSilently() {
    const base::Hold oneSave = _playerManager->HoldSaves();
    Inventory& inventory = CurrentPlayer().Inventory();
    while (inventory.HasItem(CardPackUId)) {
        // The cards of the last waiting pack count as held, so Draw avoids them while it has
        // others. The cards given here join no pack, so two draws of this loop can still give the
        // same card.
        const CardRow card = Draw(HasUnrevealedPack() ? _unrevealed.back() : CardPack());
        // No set is open. The rest of the packs stay in the inventory for a later call.
        if (!card) break;
        AwardCard(card);
        inventory.SpendItem(CardPackUId, 1);
    }
    if (const int wildCards = inventory.GetItemCount(WildCardUId)) {
        AddWildCard(wildCards);
        inventory.SpendItem(WildCardUId, wildCards);
    }
    if (const int tokens = inventory.GetItemCount(WildCardTokenUId)) {
        AddWildCardTokens(tokens);
        inventory.SpendItem(WildCardTokenUId, tokens);
    }
}

// --- Packs ---

void CollectionManager::AwardCards(int64_t count) {
    if (count > MostCardsInPack) {
        BDebug::LogError(LogCat::Collection,
                         "Trying to award more than 9 collection cards at once. Please check the configs!!");
        count = MostCardsInPack;
    }
    CardPack pack;
    // Each drawn card joins the pack before the next draw, which lets Draw see what to avoid. A
    // null card ends the pack early, and an empty pack is not queued.
    while (std::ssize(pack) < count) {
        const CardRow card = Draw(pack);
        if (!card) break;
        pack.push_back(AwardCard(card));
    }
    if (!pack.empty()) _unrevealed.push_back(std::move(pack));
}

std::vector<CardRow> CollectionManager::CardsInPacks() const {
    std::vector<CardRow> cards;
    for (const CardSetRow& set : _catalog.Sets()) {
        if (!CurrentPlayer().FindCollectionSet(set->Uid)) continue;
        std::ranges::copy_if(_catalog.GetCardsOfSet(set->Uid), std::back_inserter(cards),
                             [](const CardRow& card) { return RarityOf(*card) != CollectionCardRarity::Epic; });
    }
    return cards;
}

// One of the drawn rarity that the pack does not hold yet; else one of the other rarity; else one that comes again.
// Null only while no set is open.
CardRow CollectionManager::Draw(const CardPack& pack) const {
    base::Random& luck = base::Random::Shared();
    const bool isRare = luck.Range(0, 100) < _catalog.RareCardProbability();
    const auto rarity = isRare ? CollectionCardRarity::Rare : CollectionCardRarity::Common;

    std::vector<CardRow> pool = CardsInPacks();
    // Drops what is unwanted unless that would empty the pool, so each filter is a wish and not a
    // condition. The order matters: a card new to the pack outranks the rarity. With C1, C2 and R1
    // in the pool and R1 in the pack, a rare draw first drops R1, then finds no rare card left and
    // keeps both common ones.
    const auto dropUnlessAll = [&pool](auto isUnwanted) {
        if (!std::ranges::all_of(pool, isUnwanted)) std::erase_if(pool, isUnwanted);
    };
    dropUnlessAll([&pack](const CardRow& card) {
        return std::ranges::any_of(pack, [&card](const AwardedCard& held) { return held.card->Uid == card->Uid; });
    });
    dropUnlessAll([rarity](const CardRow& card) { return RarityOf(*card) != rarity; });
    return pool.empty() ? nullptr : pool[luck.Range(0, int(pool.size()))];
}

AwardedCard CollectionManager::AwardCard(const CardRow& card) {
    // Asked before the card is added, so the first copy counts as new and a second one in the same
    // pack as a duplicate that brings tokens.
    if (!IsCollected(*card)) {
        AddCardToPlayer(*card);
        return {card};
    }
    const int tokens = _catalog.TokensForDuplicate(*card);
    LogCardFlow("duplicated_card", "", "Earn", WildCardTokenUId, tokens);
    AddWildCardTokens(tokens);
    return {card, true, tokens};
}

CardPack CollectionManager::TakeUnrevealedPack() {
    if (_unrevealed.empty()) return {};
    CardPack pack = std::move(_unrevealed.front());
    _unrevealed.pop_front();
    return pack;
}

// Always the same eight cards of the second set, once that is open, and ten wild cards.
void CollectionManager::AwardFixedCardsDebug() {
    CardPack pack;
    for (const int number : {3, 1, 2, 4, 6, 5, 7, 8}) {
        const CardRow card = _catalog.FindCard("collection_card_2_" + std::to_string(number));
        if (card && card->SetUid == "collection_set_2" && CurrentPlayer().FindCollectionSet(card->SetUid))
            pack.push_back(AwardCard(card));
    }
    if (!pack.empty()) _unrevealed.push_back(std::move(pack));
    AddWildCard(10);
}

// --- Wild cards ---

int CollectionManager::WildCardTokenAmount() const { return CurrentPlayer().PlayerDO().WildCardTokenAmount; }

// Tokens can be spent before the bar has shown them.
int CollectionManager::WildCardTokenAmountDelta() const {
    // A used wild card can leave less than the delta: after a gain of 60 up to 230 and a payment
    // of 200, 30 tokens remain, and the delta is cut from 60 to 30.
    return std::max(0, std::min(CurrentPlayer().PlayerDO().WildCardTokenAmountDelta, WildCardTokenAmount()));
}

void CollectionManager::ResetWildCardTokenDelta() {
    if (std::exchange(CurrentPlayer().PlayerDO().WildCardTokenAmountDelta, 0) != 0) _playerManager->Save();
}

void CollectionManager::AddWildCardTokens(int64_t amount) {
    auto& record = CurrentPlayer().PlayerDO();
    const int price = _catalog.TokensPerWildCard();
    // How many wild cards the new tokens complete, for the analytics alone; it must be worked out
    // before the amount grows. At a price of 200, holding 350 and gaining 60 gives (150 + 60) /
    // 200 = 1, logged as 200 tokens spent and one wild card earned, while the stored amount simply
    // becomes 410.
    if (const int64_t completed = (record.WildCardTokenAmount % price + amount) / price) {
        LogCardFlow("token_redemption", "", "Spend", WildCardTokenUId, completed * price);
        LogCardFlow("token_redemption", "", "Earn", WildCardUId, completed);
    }
    AddUpToLimit(record.WildCardTokenAmount, amount);
    AddUpToLimit(record.WildCardTokenAmountDelta, amount);
    _playerManager->Save();
}

void CollectionManager::AddWildCard(int64_t amount) {
    AddUpToLimit(CurrentPlayer().PlayerDO().WildCardTokenAmount, amount * _catalog.TokensPerWildCard());
    _playerManager->Save();
}

bool CollectionManager::UseWildCard(std::string_view cardUid) {
    const CardRow card = _catalog.FindCard(cardUid);
    // The card must be among those its set still misses, so no wild card is paid for one already
    // owned. Each refusal comes before the first change: false means that nothing was altered.
    if (!card || WildCards() < 1 || std::ranges::count(MissingCardsOf(card->SetUid), card) == 0) return false;
    CurrentPlayer().PlayerDO().WildCardTokenAmount -= _catalog.TokensPerWildCard();
    AddCardToPlayer(*card);
    _playerManager->ForceSave();
    LogCardFlow("wild_card_redemption", "", "Spend", WildCardUId, 1);
    LogCardFlow("wild_card_redemption", card->Name, "Earn", CardPackUId, 1);
    return true;
}

}  // namespace Zelk
