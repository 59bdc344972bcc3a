#pragma once

#include "base/Event.h"
#include "collection/CardCatalog.h"
#include "meta/passport/PassportSeams.h"
#include "player/wallet/Rewards.h"

#include <deque>

namespace Zelk {

class Player;
struct ConfigUpdate;
namespace PBGame {
struct PBCollectionCard;
}

struct AwardedCard {
    CardRow card;
    bool isDuplicate = false;
    int tokens = 0;  // which a duplicate has brought instead
};
using CardPack = std::vector<AwardedCard>;

struct CardSetProgress {
    int current = 0, target = 0;
    bool IsComplete() const { return target > 0 && current == target; }
};

// The rules of the card collection, over the player's record. Rewards reach it as items of the inventory, and are cards
// and tokens within the same save. It opens no window: see CollectionWindows.
class CollectionManager : public base::Service,
                          public ICompletedSets,
                          public IContextInitializable,
                          public IContextReleasable {
public:
    static constexpr const char* CollectionUid = "collection";
    static constexpr const char* CardPackUId = "cardpack";  // its amount is the number of cards
    static constexpr const char* WildCardUId = "wildcard";
    static constexpr const char* WildCardTokenUId = "wildcardtoken";
    static constexpr const char* CollectionIntroInteraction = "collection_intro_interaction";
    static constexpr const char* AlbumInteraction = "CollectionMainModal";
    static constexpr int MostCardsInPack = 9;

    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext& context) override;
    void BindToPlayer();  // again for each one that takes his place

    static bool IsCollectionItem(std::string_view uid);
    const CardCatalog& Catalog() const { return _catalog; }
    bool IsLocked() const;
    // Its seen marks or its claim have changed.
    base::Event<const std::string&> CollectionSetChanged;

    // --- The first time ---
    bool ShouldShowIntro() const;
    void OnIntroModalClosed();  // gives the first pack, once
    bool NoteVisit();           // of the album; true for the first

    // --- Sets ---
    void TryUnlockNewSets();
    bool CanUnlockSet(std::string_view setUid) const;  // also if it is open already
    CardSetProgress GetProgress(std::string_view setUid) const;
    int GetCompletedSetsCount() const override;
    bool IsClaimed(std::string_view setUid) const;
    Granted Claim(const std::string& setUid);  // nothing unless it is complete and unclaimed
    // Whether the player has watched it open, become complete, or get its seal.
    bool IsSetStateSeen(std::string_view setUid) const;
    void MarkSetStateAsSeen(std::string_view setUid);

    // --- Cards ---
    bool IsCollected(const CollectionCardsConfig& card) const { return FindOwned(card); }
    bool IsNew(const CollectionCardsConfig& card) const;
    int CountNewCardsInSet(std::string_view setUid) const;
    std::vector<CardRow> MissingCardsOf(std::string_view setUid) const;  // none while the set is locked
    void AddCardToPlayer(const CollectionCardsConfig& card);             // one of those
    void MarkCardAsSeen(const CollectionCardsConfig& card);
    void MarkSetAsSeen(const std::string& setUid);

    // --- Packs whose cards the player has, but has not watched come out ---
    bool HasUnrevealedPack() const { return !_unrevealed.empty(); }
    CardPack TakeUnrevealedPack();
    void AwardFixedCardsDebug();

    // --- Wild cards are not kept apart: each full measure of tokens is one ---
    int WildCardTokenAmount() const;
    int WildCardTokenAmountDelta() const;  // of these, what the token bar has yet to show
    int WildCards() const { return WildCardTokenAmount() / _catalog.TokensPerWildCard(); }
    void ResetWildCardTokenDelta();
    bool UseWildCard(std::string_view cardUid);  // false without one, or if that card is not missing

private:
    Player& CurrentPlayer() const;
    PBGame::PBCollectionCard* FindOwned(const CollectionCardsConfig& card) const;
    bool HasSeenIntro() const;
    void NoteInteraction(const std::string& name);
    void OnConfigUpdated(const ConfigUpdate& update);
    void UpdateNotifier();

    void OnInventoryItemAddedEvent(const std::string& uid, int64_t amount);
    void AddRewardsSilently();
    void AwardCards(int64_t count);
    std::vector<CardRow> CardsInPacks() const;
    CardRow Draw(const CardPack& pack) const;
    AwardedCard AwardCard(const CardRow& card);
    void AddWildCardTokens(int64_t amount);
    void AddWildCard(int64_t amount);

    base::Ref<IContext> _context;
    base::Ref<IPlayerManager> _playerManager;
    CardCatalog _catalog;
    std::deque<CardPack> _unrevealed;
};

}  // namespace Zelk
