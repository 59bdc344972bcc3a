/*
 * Applies the rules of the collection to the player's record: opens sets, adds cards, pays for
 * complete sets and keeps the count of new cards on the badge. The catalog says what exists and
 * the record what is owned; progress is worked out from the two each time and not stored.
 * InitializeByContext has to come first, then BindToPlayer for each player, since nearly
 * everything here reads the current one.
 */
#include "collection/CollectionManager.h"

#include "base/Clock.h"
#include "config/IConfig.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "hud/badges/GameNotificationManager.h"
#include "logic/locks/ILockManager.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/wallet/TransactionTag.h"

#include <algorithm>

namespace Zelk {

SERVICE(CollectionManager, ICompletedSets);

static void BindCollection(IContext& context) { context.Resolve<CollectionManager>()->BindToPlayer(); }
GAME_HOOK(PlayerServicesMade, Features, BindCollection);

void CollectionManager::InitializeByContext(IContext& context) {
    _context = &context;
    _playerManager = context.Resolve<IPlayerManager>();
    const auto config = context.Resolve<IConfig>();
    _catalog = CardCatalog(*config);
    config->OnConfigUpdated.Add(this, &CollectionManager::OnConfigUpdated);
    context.Resolve<ILocationManager>()->LevelPassed.Add(
        this, [this](std::shared_ptr<PBGame::LevelState>, bool nextStageReached) {
            // A set opens by the stage of its level, so a pass that brings no new stage cannot
            // open one.
            if (nextStageReached) TryUnlockNewSets();
        });
}

// Takes off the handlers that were added under this object. Find and the null checks allow for
// services or a player that are not there.
void CollectionManager::ReleaseByContext(IContext& context) {
    if (const auto config = context.Find<IConfig>()) config->OnConfigUpdated.RemoveAll(this);
    if (const auto locations = context.Find<ILocationManager>()) locations->LevelPassed.RemoveAll(this);
    if (const auto player = _playerManager ? _playerManager->Player() : nullptr)
        player->Inventory().OnAddedItemToInventoryEvent.RemoveAll(this);
}

void CollectionManager::BindToPlayer() {
    // These packs were waiting to be shown to the player before; their cards are already in his
    // record.
    _unrevealed.clear();
    CurrentPlayer().Inventory().OnAddedItemToInventoryEvent.Add(this, &CollectionManager::OnInventoryItemAddedEvent);
    TryUnlockNewSets();
    UpdateNotifier();
}

void CollectionManager::OnConfigUpdated(const ConfigUpdate& update) {
    if (!update.Has<CollectionSetConfig>() && !update.Has<CollectionCardsConfig>()) return;
    // Replaces the catalog whole: references from Sets or GetCardsOfSet must not be kept across
    // this, while the row pointers may be. The new tables may open sets and change which cards
    // count, hence the two calls after it.
    _catalog = CardCatalog(*_context->Resolve<IConfig>());
    TryUnlockNewSets();
    UpdateNotifier();
}

// There must be a player; his absence is not checked here.
Player& CollectionManager::CurrentPlayer() const { return *_playerManager->Player(); }

bool CollectionManager::IsLocked() const {
    return _context->Resolve<ILockManager>()->IsLocked(CollectionUid, LockItemType::Collection);
}

// --- The first time ---

bool CollectionManager::HasSeenIntro() const {
    // A negative time means that it has not happened yet.
    return CurrentPlayer().GetLastInteractionTimestamp(CollectionIntroInteraction) >= 0;
}

bool CollectionManager::ShouldShowIntro() const { return !HasSeenIntro() && !IsLocked(); }

void CollectionManager::NoteInteraction(const std::string& name) {
    const double now = std::chrono::duration<double>(base::Clock::ServerNow().time_since_epoch()).count();
    CurrentPlayer().UpdateLastInteractionTimestamp(name, now);
    _playerManager->Save();
}

void CollectionManager::OnIntroModalClosed() {
    if (HasSeenIntro()) return;
    // Stands until the method returns, so it covers the saves of every step below.
    const base::Hold oneSave = _playerManager->HoldSaves();
    // Sets come first, because a card can be added only to an open set. The intro is not yet noted
    // at this point, so this call leaves the waiting rewards alone; they follow the first pack
    // below.
    TryUnlockNewSets();
    NoteInteraction(CollectionIntroInteraction);
    AwardCards(_catalog.FirstCardsNumber());
    AddRewardsSilently();
}

bool CollectionManager::NoteVisit() {
    // Has to be read before NoteInteraction overwrites it.
    const bool isFirst = CurrentPlayer().GetLastInteractionTimestamp(AlbumInteraction) < 0;
    NoteInteraction(AlbumInteraction);
    return isFirst;
}

// --- Sets ---

// Strictly in their order: one whose level is passed stays locked behind one whose level is not.
void CollectionManager::TryUnlockNewSets() {
    auto& record = CurrentPlayer().PlayerDO();
    for (const CardSetRow& set : _catalog.Sets()) {
        // An open set is passed over without testing its level again, so a change of the tables
        // does not close it.
        if (CurrentPlayer().FindCollectionSet(set->Uid)) continue;
        if (!CanUnlockSet(set->Uid)) break;
        record.CollectionSets.push_back({.Id = set->Uid});
        // Cards already recorded under this set are kept.
        if (!record.CollectionCards.contains(set->Uid)) record.CollectionCards[set->Uid] = {};
        _playerManager->Save();
    }
    // Before the intro, rewards are left waiting; OnIntroModalClosed adds them.
    if (HasSeenIntro()) AddRewardsSilently();
}

// An open set passes even if the table has dropped it. Otherwise the set must be in the table and
// name a level whose stage is above 0; one that names no level does not open.
bool CollectionManager::CanUnlockSet(std::string_view setUid) const {
    if (setUid.empty()) return false;
    if (CurrentPlayer().FindCollectionSet(setUid)) return true;
    const CardSetRow set = _catalog.FindSet(setUid);
    return set && !set->UnlockLevel.empty() &&
           _context->Resolve<ILocationManager>()->GetLevelStage(set->UnlockLevel) > 0;
}

// A card that the table no longer has stays in the save, and does not count.
CardSetProgress CollectionManager::GetProgress(std::string_view setUid) const {
    // Counts over the table and not over the save: with 9 cards in the table and 5 saved, one of
    // them since removed, this gives 4 of 9. A set without cards gives 0 of 0, which IsComplete
    // refuses.
    const auto& cards = _catalog.GetCardsOfSet(setUid);
    const auto owned = std::ranges::count_if(cards, [this](const CardRow& card) { return IsCollected(*card); });
    return {int(owned), int(cards.size())};
}

// A set counts as soon as it is complete, claimed or not. If the tables add a card to it, 9 of 9
// becomes 9 of 10 and it no longer counts.
int CollectionManager::GetCompletedSetsCount() const {
    const auto isComplete = [this](const CardSetRow& set) { return GetProgress(set->Uid).IsComplete(); };
    return int(std::ranges::count_if(_catalog.Sets(), isComplete));
}

bool CollectionManager::IsClaimed(std::string_view setUid) const {
    return CurrentPlayer().IsCollectionSetClaimed(setUid);
}

Granted CollectionManager::Claim(const std::string& setUid) {
    const CardSetRow set = _catalog.FindSet(setUid);
    auto* saved = CurrentPlayer().FindCollectionSet(setUid);
    if (!set || !saved || !GetProgress(setUid).IsComplete()) return {};

    Transaction reward;
    reward.Earn(set->Reward).AddTag(TransactionTag::Collection);
    reward.SetAnalyticsData(CollectionUid, "set_completion", set->AnalyticsName);
    // A complete set has cards in the record, so this finds an entry that is there. The callback
    // below holds references into the record, which must not be moved before Grant is done.
    auto& cards = CurrentPlayer().PlayerDO().CollectionCards[setUid];
    Granted granted = _context->Resolve<Rewards>()->Grant(std::move(reward), [saved, &cards] {
        // Tests and sets the mark in one step, so a second claim returns false and changes
        // nothing.
        if (std::exchange(saved->Claimed, true)) return false;
        // The claim is a new state of the set, which the player has yet to watch.
        saved->IsNewStateSeen = false;
        for (auto& card : cards) card.IsSeen = true;  // there is nothing left to look for
        return true;
    });
    if (!granted) return granted;
    CollectionSetChanged(setUid);
    UpdateNotifier();
    return granted;
}

bool CollectionManager::IsSetStateSeen(std::string_view setUid) const {
    const auto* saved = CurrentPlayer().FindCollectionSet(setUid);
    // A set that is not open has nothing to show, so it counts as seen.
    return !saved || saved->IsNewStateSeen;
}

void CollectionManager::MarkSetStateAsSeen(std::string_view setUid) {
    auto* saved = CurrentPlayer().FindCollectionSet(setUid);
    // The exchange gives the old value, so a save is made only when the mark really changes.
    if (saved && !std::exchange(saved->IsNewStateSeen, true)) _playerManager->Save();
}

// --- Cards ---

PBGame::PBCollectionCard* CollectionManager::FindOwned(const CollectionCardsConfig& card) const {
    // The result points into the player's record, so writing through it changes the save. Don't
    // keep it while cards are added, which may move the list.
    auto* owned = CurrentPlayer().PlayerDO().CollectionCards.Find(card.SetUid);
    if (!owned) return nullptr;
    const auto found =
        std::ranges::find_if(*owned, [&](const auto& saved) { return saved.Id == base::Text(card.Uid); });
    return found == owned->end() ? nullptr : &*found;
}

bool CollectionManager::IsNew(const CollectionCardsConfig& card) const {
    const auto* owned = FindOwned(card);
    // A card that is not owned is not new either.
    return owned && !owned->IsSeen;
}

int CollectionManager::CountNewCardsInSet(std::string_view setUid) const {
    const auto isNew = [this](const CardRow& card) { return IsNew(*card); };
    return int(std::ranges::count_if(_catalog.GetCardsOfSet(setUid), isNew));
}

std::vector<CardRow> CollectionManager::MissingCardsOf(std::string_view setUid) const {
    if (!CurrentPlayer().FindCollectionSet(setUid)) return {};
    // A copy, so the catalog stays whole; the order, rarest first, is kept.
    std::vector<CardRow> missing = _catalog.GetCardsOfSet(setUid);
    std::erase_if(missing, [this](const CardRow& card) { return IsCollected(*card); });
    return missing;
}

void CollectionManager::AddCardToPlayer(const CollectionCardsConfig& card) {
    auto* set = CurrentPlayer().FindCollectionSet(card.SetUid);
    // Keeps each card in the record once. Callers have to choose from MissingCardsOf, and deal
    // with duplicates before they get here.
    if (!set || IsCollected(card)) throw base::BadCall(card.Uid + " is not among the missing cards");
    auto& owned = CurrentPlayer().PlayerDO().CollectionCards[card.SetUid];
    owned.push_back({.Id = card.Uid, .SetId = card.SetUid, .Amount = 1});
    // Has to follow the push_back: the last card turns 8 of 9 into 9 of 9, and only then is there
    // a completion to watch.
    if (GetProgress(card.SetUid).IsComplete()) set->IsNewStateSeen = false;
    UpdateNotifier();
    _playerManager->Save();
}

void CollectionManager::MarkCardAsSeen(const CollectionCardsConfig& card) {
    // Being new implies being owned, so FindOwned below cannot return null.
    if (!IsNew(card)) return;
    FindOwned(card)->IsSeen = true;
    _playerManager->Save();
    CollectionSetChanged(card.SetUid);
    UpdateNotifier();
}

void CollectionManager::MarkSetAsSeen(const std::string& setUid) {
    // Besides sparing a save, this keeps the index below from making an entry for a set that has
    // none.
    if (CountNewCardsInSet(setUid) == 0) return;
    // Marks every saved card of the set, also those that the table no longer has.
    for (auto& saved : CurrentPlayer().PlayerDO().CollectionCards[setUid]) saved.IsSeen = true;
    _playerManager->Save();
    CollectionSetChanged(setUid);
    UpdateNotifier();
}

void CollectionManager::UpdateNotifier() {
    int newCards = 0;
    // Counted afresh each time, so callers need not track differences: 2 new cards in one set and
    // 1 in another show 3. Call it after the record or the catalog has changed, not before.
    for (const CardSetRow& set : _catalog.Sets()) newCards += CountNewCardsInSet(set->Uid);
    _context->Resolve<GameNotificationManager>()->Leaf(NotifierType::CollectionNotifier).SetNotifier(newCards);
}

}  // namespace Zelk
