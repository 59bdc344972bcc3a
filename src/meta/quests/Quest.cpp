/*
 * Answers questions about one quest by joining its config row with state kept elsewhere: the
 * manager knows whether the quest is running, completed or expired, and the objectives manager
 * knows the progress of single objectives. The counting and searching methods build on
 * GetObjectiveState, which settles how the two sources are combined. The changing methods are
 * const because they alter the managers and the player's record, not this object.
 */
#include "meta/quests/Quest.h"

#include "core/log/BDebug.h"
#include "meta/quests/QuestManager.h"

#include <algorithm>

namespace Zelk {

Quest::Quest(std::shared_ptr<const QuestConfig> config, QuestManager& manager, PlayerObjectivesManager& objectives)
    : _config(std::move(config)), _manager(&manager), _objectives(&objectives) {
    if (!_config) {
        BDebug::LogError(LogCat::Quest, "QuestConfig is missing");
        // An empty row stands in for a null one, since the accessors dereference _config without a
        // check; such a quest has no objectives.
        _config = std::make_shared<const QuestConfig>();
    } else if (GetObjectives().empty()) {
        BDebug::LogError(LogCat::Quest, "Objectives are missing for {}", QuestUid());
    }
}

// --- States ---

QuestState Quest::GetState() const {
    if (_manager->IsQuestInProgress(QuestUid())) return QuestState::InProgress;
    return _manager->IsQuestCompleted(QuestUid()) ? QuestState::AllObjectivesClaimed : QuestState::WaitingForCondition;
}

// The quest's own lists go first, because ending a completed quest removes its objective records.
// An expired quest keeps them, yet its objectives read as Claimed here too, whatever the record
// says.
ObjectiveState Quest::GetObjectiveState(const std::string& objectiveUid) const {
    if (!ValidateObjectiveUid(objectiveUid)) return ObjectiveState::Inactive;
    if (_manager->IsQuestCompleted(QuestUid()) || _manager->IsQuestExpired(QuestUid())) return ObjectiveState::Claimed;
    return _objectives->GetObjectiveStatus(QuestUid(), objectiveUid);
}

// With objectives Claimed, Expired and InProgress the count is 2 when expiry counts and 1 when it
// does not.
int Quest::GetNumberOfPassedObjectives(bool countExpiredAsFinished) const {
    return int(std::ranges::count_if(GetObjectives(), [&](const Objective& objective) {
        const ObjectiveState state = GetObjectiveState(objective.Uid);
        return state == ObjectiveState::Claimed || (countExpiredAsFinished && state == ObjectiveState::Expired);
    }));
}

// The objectives of a quest that is over all read as claimed, so the lists need not be asked.
bool Quest::IsFinished(bool countExpiredAsFinished) const {
    // A quest without objectives is finished at once, 0 of 0.
    return GetNumberOfPassedObjectives(countExpiredAsFinished) == std::ssize(GetObjectives());
}

Quest::ProgressData Quest::GetQuestProgressData() const {
    return {GetNumberOfPassedObjectives(true), int(GetObjectives().size())};
}

bool Quest::IsAnyObjectiveInState(ObjectiveState state, bool shouldBeVisited) const {
    return std::ranges::any_of(GetObjectives(), [&](const Objective& objective) {
        return GetObjectiveState(objective.Uid) == state &&
               _objectives->GetObjectiveProgress(QuestUid(), objective.Uid).StateVisited == shouldBeVisited;
    });
}

// --- Objectives ---

const Quest::Objective* Quest::FirstInState(std::initializer_list<ObjectiveState> states) const {
    // Objectives run in the outer loop, so the row's order decides and not the order of the
    // states: asked for InProgress or Done, a Done first objective wins over an InProgress second
    // one.
    for (const Objective& objective : GetObjectives()) {
        if (std::ranges::count(states, GetObjectiveState(objective.Uid)) > 0) return &objective;
    }
    return nullptr;
}

const Quest::Objective* Quest::GetObjectiveConfig(const std::string& objectiveUid) const {
    const auto found = std::ranges::find(GetObjectives(), objectiveUid, &Objective::Uid);
    if (found != GetObjectives().end()) return &*found;
    BDebug::LogError(LogCat::Quest, "Couldn't find objective with uid: {}", objectiveUid);
    return nullptr;
}

int Quest::GetObjectiveProgressNumber(const Objective& objective) const {
    return _objectives->GetObjectiveProgressNumber(objective);
}

// --- Time limits ---

bool Quest::IsObjectiveExpirable(const std::string& objectiveUid) const {
    const Objective* objective = GetObjectiveConfig(objectiveUid);
    return objective && objective->Duration > 0;
}

int Quest::GetObjectiveRemainingTime(const std::string& objectiveUid) const {
    const Objective* objective = GetObjectiveConfig(objectiveUid);
    if (!objective) return -1;
    // Before the start there is nothing to measure from, so the full Duration is given: 3600 for a
    // limit of one hour.
    if (!_objectives->HasObjectiveStarted(QuestUid(), objectiveUid)) return objective->Duration;
    return _objectives->GetObjectiveRemainingTime(_objectives->GetObjectiveProgress(QuestUid(), objectiveUid));
}

double Quest::GetObjectiveCreationTime(const std::string& objectiveUid) const {
    if (!ValidateObjectiveUid(objectiveUid) || !_objectives->HasObjectiveStarted(QuestUid(), objectiveUid)) return -1;
    return _objectives->GetObjectiveProgress(QuestUid(), objectiveUid).CreatedAt;
}

void Quest::ForceSetObjectiveCreationTime(const std::string& objectiveUid, double creationTime) const {
    _objectives->SetObjectiveCreationTime(QuestUid(), objectiveUid, creationTime);
}

// --- What its row says ---

std::string Quest::FieldOf(size_t index, std::string Objective::* field) const {
    return index < GetObjectives().size() ? GetObjectives()[index].*field : std::string();
}

std::string Quest::GetPlaceable() const {
    // The size is tested first, so index 1 exists; a Building objective in a quest of three does
    // not count.
    const bool builds = GetObjectives().size() == 2 && GetObjectives()[1].ObjectiveCategory == "Building";
    return builds ? GetObjectives()[1].ObjectiveCategoryParameter : std::string();
}

std::optional<Quest> Quest::GetRequiredQuest() const {
    if (_config->Requirements.empty()) return std::nullopt;
    // Just the first requirement is looked at here, while IsQuestRequired searches them all.
    return _manager->GetQuest(_config->Requirements.front());
}

bool Quest::IsQuestRequired(const std::string& requiredQuestUid) const {
    return std::ranges::count(_config->Requirements, requiredQuestUid) > 0;
}

// --- Changes ---

void Quest::ClaimObjective(const std::string& objectiveUid) const {
    const Objective* objective = GetObjectiveConfig(objectiveUid);
    // An unknown uid was already logged by GetObjectiveConfig. For a known one the manager does
    // the claiming, and a refusal falls through to the log below.
    if (!objective || _manager->ClaimAndMoveOn(*this, *objective)) return;

    std::string neighbours;
    for (const Quest& quest : _manager->GetQuestsInProgress(GetLocation())) neighbours += quest.QuestUid() + ":";
    BDebug::LogError(LogCat::Quest,
                     "Trying to complete an objective: {} with state: {}\nAsked quest: {}, its state: {}\n"
                     " Quests in progress, check for duplicates!{}",
                     objectiveUid, base::ToText(GetObjectiveState(objectiveUid)), QuestUid(), base::ToText(GetState()),
                     neighbours);
}

// Goes through the objectives in row order: one that is not yet Claimed is claimed, then the
// update starts the next or ends the quest. Once the quest is on the completed list the rest read
// as Claimed and are skipped, which comes early when the others have expired.
void Quest::ForceFinish() const {
    for (const Objective& objective : GetObjectives()) {
        if (GetObjectiveState(objective.Uid) == ObjectiveState::Claimed) continue;
        _manager->ForceClaimObjective(objective);
        _manager->ForceUpdateQuestProgressWithoutEvents(*this);
    }
}

void Quest::ForceReset() const { _manager->ForceReset(*this); }

// Refreshes all quests, not just this one, and also during a level, where the timed refresh holds
// back.
void Quest::ForceUpdate() const { _manager->QuestsConditionsRefresh(); }

}  // namespace Zelk
