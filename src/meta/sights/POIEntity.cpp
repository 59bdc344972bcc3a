/*
 * Answers what a sight is from its table row and how far the player is with it from the saved
 * record. Two sources decide on openness: the lock manager says whether the sight may be opened,
 * the record whether the player has opened or visited it. Setup brings an existing record in line
 * with the lock; after that Unlock and Visit write to it. No state is cached here, so a changed
 * lock or record shows at the next question.
 */
#include "meta/sights/POIEntity.h"

#include "config/tables/Map.h"
#include "core/messages/MessageDispatcher.h"
#include "logic/locks/ILockManager.h"
#include "logic/objectives/ObjectiveMessages.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"

namespace Zelk {

namespace {

auto& SavedSights(const IContext& context) {
    return context.Resolve<IPlayerManager>()->Player()->PlayerDO().POIEntityStates;
}

// Creates the record if there is none, so code that only reads must test with contains first.
auto& SavedSight(const IContext& context, const std::string& uid) {
    auto& state = SavedSights(context)[uid];
    state.Uid = uid;
    return state;
}

}  // namespace

// _type is read from _sourceConfig, as config has been moved from by then. This needs
// _sourceConfig to stay declared before _type in the class.
POIEntity::POIEntity(std::shared_ptr<const POIEntityConfig> config, POIContentRows contents, IContext& context)
    : _sourceConfig(std::move(config)),
      _contentCollection(std::move(contents)),
      _type(ParsePOIEntityType(_sourceConfig->Category)),
      _context(&context) {}

void POIEntity::Setup() {
    // Both flags are overwritten: a sight that was unlocked but not visited counts as visited once
    // its lock is open. Sights without a record get none here.
    if (auto* state = SavedSights(*_context).Find(Uid())) state->Unlocked = state->Visited = !IsLockedByLockManager();
}

// --- What it is ---

const std::string& POIEntity::Uid() const { return _sourceConfig->Uid; }
const std::string& POIEntity::LocationUid() const { return _sourceConfig->PoiLocationUid; }
std::string POIEntity::Name() const { return Localized(_sourceConfig->Name); }
std::string POIEntity::SubName() const { return Localized(_sourceConfig->SubName); }

std::string POIEntity::Localized(const std::string& textId) const {
    return textId.empty() ? "" : _context->Resolve<ILocalizationManager>()->getLocalizedText(textId);
}

std::string POIEntity::IconName() const {
    return _sourceConfig->Icon.empty() ? ToNoImageIconName(_type) : _sourceConfig->Icon;
}

// Not the opposite of IsConnectedToLocation: a daily event that names a city is both, and a person
// with an empty location is neither.
bool POIEntity::IsIsolated() const {
    return _type == POIEntityType::DailyEvent || _type == POIEntityType::Flavor ||
           _type == POIEntityType::WeeklyStory || LocationUid() == "special";
}

bool POIEntity::IsConnectedToLocation() const { return !LocationUid().empty() && LocationUid() != "special"; }

// Joins the rows one after another into copies; AllContentUids uses the same order, so equal
// indexes mean the same post.
std::vector<POIContent> POIEntity::AllContentInstances() const {
    std::vector<POIContent> all;
    for (const auto& row : _contentCollection) all.insert(all.end(), row.begin(), row.end());
    return all;
}

std::vector<std::string> POIEntity::AllContentUids() const {
    std::vector<std::string> uids;
    for (const auto& row : _contentCollection) {
        for (const POIContent& content : row) uids.push_back(content.Uid);
    }
    return uids;
}

// --- How far the player is with it ---

bool POIEntity::IsLockedByLockManager() const {
    return _context->Resolve<ILockManager>()->IsLocked(Uid(), LockItemType::POI);
}

// Follows the lock alone and never gives Unlockable. Between the opening of the lock and the call
// of Unlock, this says Unlocked while IsUnlocked is still false.
POIEntityLockState POIEntity::LockState() const {
    return IsLockedByLockManager() ? POIEntityLockState::Locked : POIEntityLockState::Unlocked;
}

std::string POIEntity::GetLockReasonText() const {
    return _context->Resolve<ILockManager>()->LockedReasonText(Uid(), LockItemType::POI, LockReasonTextType::Short);
}

// Looking leaves no record, or the next start would take a card for revealed that the player has only seen locked.
bool POIEntity::IsUnlocked() const {
    return SavedSights(*_context).contains(Uid()) && SavedSight(*_context, Uid()).Unlocked;
}
bool POIEntity::IsVisited() const {
    return SavedSights(*_context).contains(Uid()) && SavedSight(*_context, Uid()).Visited;
}

// The lock is tested before anything is written, so a throw leaves the record as it was. A
// repeated call sends both events again.
void POIEntity::Unlock() {
    if (IsLockedByLockManager()) {
        throw base::BadCall("POI:" + Uid() +
                            " is not unlockable at the moment, Unlock method should not be accessible. " +
                            GetLockReasonText());
    }
    // Written before the events go out, so a listener that asks IsUnlocked gets true.
    SavedSight(*_context, Uid()).Unlocked = true;
    const auto messages = _context->Resolve<MessageDispatcher>();
    messages->TriggerEvent(PoiEntityUnlockedEvent{Uid()});
    messages->TriggerEvent(TrackObjectiveProgressEvent{"poi_entity_unlocked", 1, {{"entity", "'" + Uid() + "'"}}});
}

// Looks at no lock, sends no event and leaves the Unlocked flag alone.
void POIEntity::Visit() { SavedSight(*_context, Uid()).Visited = true; }

std::vector<std::string> POILocation::AllUnlockedContentUids() const {
    std::vector<std::string> uids;
    for (const auto& entity : AllEntities) {
        // Goes by the lock and not by the record, so posts of a sight that may be opened count
        // even before Unlock.
        if (entity->IsLockedByLockManager()) continue;
        for (std::string& uid : entity->AllContentUids()) uids.push_back(std::move(uid));
    }
    return uids;
}

}  // namespace Zelk
