/*
 * Keeps the saved progress of quest objectives and moves it forward. Messages from the game add to
 * the accumulators of the objectives that listen, while completion and expiry are decided later,
 * when ForceCheckObjectives evaluates the conditions and fires an event for each change. The
 * records belong to the current player and are fetched anew through Records, as listeners and a
 * change of player can alter them between calls. The index by message comes from the quest table
 * alone and is rebuilt with it.
 */
#include "logic/objectives/PlayerObjectivesManager.h"

#include "base/Clock.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "logic/expressions/Operations.h"
#include "player/Player.h"

#include <cmath>

namespace Zelk {

SERVICE(PlayerObjectivesManager).After("ILockManager");

// Server time in seconds, with fractions. CreatedAt is stamped from this clock too, so their
// difference is an age.
static double ObjectiveClock() {
    return std::chrono::duration<double>(base::Clock::ServerNow().time_since_epoch()).count();
}

// In whole seconds; -1 for an objective without a limit.
static int ActiveTimeOf(const PBGame::PBObjectiveProgress& progress) {
    // The negated comparison also catches NaN, which CreatedAt <= 0 would let through.
    if (!(progress.CreatedAt > 0) || progress.Duration < 1) return -1;
    // An age of 59.6 seconds counts as 60. The clamp comes before the cast because converting a
    // double that does not fit an int is undefined.
    return int(std::clamp(std::nearbyint(ObjectiveClock() - progress.CreatedAt), double(INT_MIN), double(INT_MAX)));
}

void PlayerObjectivesManager::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    _playerManager = context.Resolve<IPlayerManager>();
    _expressions = context.Resolve<LuaManager>();
    context.Resolve<MessageDispatcher>()->AddListener<TrackObjectiveProgressEvent>(
        this,
        [this](const TrackObjectiveProgressEvent& message) { TrackProgress(message.EventName, message.Progress); });
    _config->OnConfigUpdated.Add(this, [this](const ConfigUpdate& update) {
        if (update.Has<QuestConfig>()) IndexByMessage();
    });
    IndexByMessage();
}

void PlayerObjectivesManager::IndexByMessage() {
    _objectivesByMessage.clear();
    for (const auto& [uid, quest] : _config->Get<QuestConfig>()) {
        for (const Objective& objective : quest->ObjectivesFb) {
            // Each entry points at the objective but shares ownership of its whole quest, so it
            // stays valid when the config drops that quest. An objective without a message is not
            // indexed; TrackProgress never counts for it.
            if (!objective.Message.empty()) _objectivesByMessage[objective.Message].emplace_back(quest, &objective);
        }
    }
}

std::shared_ptr<const FBConfig::QuestObjectiveConfig>
PlayerObjectivesManager::GetObjectiveConfig(std::string_view questUid, std::string_view uid) const {
    const auto quest = _config->Get<QuestConfig>(questUid);
    if (!quest) return nullptr;
    const auto found = std::ranges::find(quest->ObjectivesFb, uid, &Objective::Uid);
    // Shares ownership of the quest, as in IndexByMessage, so the caller may keep the objective
    // after the table changes.
    return found == quest->ObjectivesFb.end() ? nullptr : std::shared_ptr<const Objective>(quest, &*found);
}

// --- The saved records ---

base::OrderedMap<std::string, PBGame::PBObjectiveProgress>& PlayerObjectivesManager::Records() const {
    return _playerManager->Player()->PlayerDO().ObjectivesInProgress;
}

PBGame::PBObjectiveProgress* PlayerObjectivesManager::FindRecord(const std::string& parentUid,
                                                                 const std::string& uid) const {
    // The key is the two uids run together: quest "q1" and objective "a" give "q1a". The pointer
    // leads into the saved map, so it must not be kept across anything that may remove the record.
    return Records().Find(parentUid + uid);
}

std::vector<PBGame::PBObjectiveProgress> PlayerObjectivesManager::GetAllObjectivesInProgress() const {
    std::vector<Progress> all;
    for (const auto& [key, record] : Records()) all.push_back(record);
    return all;
}

bool PlayerObjectivesManager::HasObjectiveStarted(const std::string& parentUid, const std::string& uid) const {
    return FindRecord(parentUid, uid) != nullptr;
}

PBGame::PBObjectiveProgress PlayerObjectivesManager::GetObjectiveProgress(const std::string& parentUid,
                                                                          const std::string& uid) const {
    const Progress* record = FindRecord(parentUid, uid);
    // The blank record is made on the spot and not stored, so asking never starts an objective.
    return record ? *record : Progress{.Uid = uid, .ParentUid = parentUid};
}

ObjectiveState PlayerObjectivesManager::GetObjectiveStatus(const std::string& parentUid, const std::string& uid) const {
    const Progress* record = FindRecord(parentUid, uid);
    // A negative saved number reads as Inactive.
    return ObjectiveState(record ? std::max(record->State, 0) : 0);
}

PBGame::PBObjectiveProgress PlayerObjectivesManager::StartObjective(const Objective& objective,
                                                                    const std::string& parentUid, float initialAccum) {
    if (const Progress* record = FindRecord(parentUid, objective.Uid)) return *record;
    return Records()[parentUid + objective.Uid] = {.Uid = objective.Uid,
                                                   .ParentUid = parentUid,
                                                   .State = int(ObjectiveState::InProgress),
                                                   .Accumulator = initialAccum,
                                                   .CreatedAt = ObjectiveClock(),
                                                   .Duration = objective.Duration};
}

void PlayerObjectivesManager::SetObjectiveStatus(const std::string& parentUid, const std::string& uid,
                                                 ObjectiveState state) {
    if (!HasObjectiveStarted(parentUid, uid)) {
        base::LogError("Couldn't find objective: {}", uid);
        // The state is kept even for an objective that was never started. This record has no start
        // time or duration of its own, so it gets no time limit.
        Records()[parentUid + uid] = {.Uid = uid, .ParentUid = parentUid, .State = int(ObjectiveState::InProgress)};
    }
    Progress& record = *FindRecord(parentUid, uid);
    if (record.State == int(state)) return;
    // Time starts to run when an objective leaves Inactive, so waiting in that state uses up none
    // of it.
    if (record.State == int(ObjectiveState::Inactive)) record.CreatedAt = ObjectiveClock();
    record.State = int(state);
    // Only a real change clears the flag; setting the same state again has already returned above.
    record.StateVisited = false;
}

void PlayerObjectivesManager::SetObjectiveCreationTime(const std::string& parentUid, const std::string& uid,
                                                       double createdAt) {
    if (Progress* record = FindRecord(parentUid, uid)) record->CreatedAt = createdAt;
}

void PlayerObjectivesManager::RemoveObjective(const std::string& parentUid, const std::string& uid) {
    Records().erase(parentUid + uid);
}

// --- Progress ---

void PlayerObjectivesManager::TrackProgress(const std::string& message, float progress) {
    const Objectives* listening = _objectivesByMessage.Find(message);
    if (!listening) return;
    // Walks a copy, so the list and its objectives survive if the index is rebuilt while a filter
    // is evaluated.
    for (const auto& objective : Objectives(*listening)) {
        if (GetObjectiveStatus(objective->QuestId, objective->Uid) != ObjectiveState::InProgress) continue;
        const bool passes =
            objective->MessageFilter.empty() || _expressions->EvaluateExpression(objective->MessageFilter);
        // Looked up after the filter has run, since a pointer taken before it could be stale by
        // now.
        Progress* record = FindRecord(objective->QuestId, objective->Uid);
        if (!record) continue;
        if (passes) record->Accumulator += progress;
        BDebug::Log(LogCat::General, "objProgress.Accumulator - {}l filterPassed = {}", record->Accumulator,
                    passes ? "True" : "False");
    }
}

bool PlayerObjectivesManager::ForceCheckObjectives() {
    bool anyChanged = false;
    // Walks copies because Check fires events whose listeners may add or remove records. Check
    // looks up the live record by its uids, so one that a listener has already moved on or removed
    // is judged as it is now. The |= does not short-circuit, so one change does not stop the
    // remaining checks.
    for (const Progress& record : GetAllObjectivesInProgress()) {
        anyChanged |= Check(record.ParentUid.Or(""), record.Uid.Or(""));
    }
    return anyChanged;
}

std::vector<std::string> PlayerObjectivesManager::ReopenExpired() {
    std::vector<std::string> questUids;
    for (auto& [key, record] : Records()) {
        // With a duration of 3600, a record whose age now reads 3000 goes on, and one at 3600
        // stays expired.
        if (record.State != int(ObjectiveState::Expired) || ActiveTimeOf(record) >= record.Duration) continue;
        // Written directly, so the start time stays as it was and no event fires. A quest with two
        // such objectives is listed twice.
        record.State = int(ObjectiveState::InProgress);
        questUids.push_back(record.ParentUid.Or(""));
    }
    return questUids;
}

bool PlayerObjectivesManager::Check(const std::string& parentUid, const std::string& uid) {
    const auto objective = GetObjectiveConfig(parentUid, uid);
    if (!objective || GetObjectiveStatus(parentUid, uid) != ObjectiveState::InProgress) return false;
    // The state is saved before the event fires, so a listener that asks sees the new one. The
    // listener gets a copy, which stays good even if it removes the record.
    const auto become = [&](ObjectiveState state, const base::Event<const Progress&>& event) {
        SetObjectiveStatus(parentUid, uid, state);
        event(GetObjectiveProgress(parentUid, uid));
        return true;
    };

    if (objective->ObjectiveCategory == "Blueprint") become(ObjectiveState::Claimed, OnObjectiveCompleted);
    const Progress* record = FindRecord(parentUid, uid);
    if (!record) return false;  // a listener has removed it
    if (objective->CompleteCondition.empty()) {
        BDebug::LogError(LogCat::General, "Objective :{} doesn't have a completion condition", uid);
    } else if (_expressions->CachedEvaluateObjective(objective->CompleteCondition)) {
        // Also after its time: the game may have been closed right after the last win.
        return become(ObjectiveState::Done, OnObjectiveCompleted);
    }
    // A duration of 60 expires once the age rounds to 60. Without a limit the age is -1 and the
    // bound is at least 1, so the test fails and the objective stays open.
    return ActiveTimeOf(*record) >= std::max(record->Duration, 1) &&
           become(ObjectiveState::Expired, OnObjectiveExpired);
}

int PlayerObjectivesManager::GetObjectiveRemainingTime(const Progress& progress) {
    // The clock does not run yet, so the whole duration is left.
    if (progress.State == int(ObjectiveState::Inactive)) return progress.Duration;
    const int active = ActiveTimeOf(progress);
    // Overdue time comes out negative: a duration of 60 at an age of 75 gives -15. The subtraction
    // is done in 64 bits because a clock far behind CreatedAt gives a large negative age, which
    // would overflow an int.
    return active == -1 ? -1 : int(std::min<int64_t>(int64_t(progress.Duration) - active, INT_MAX));
}

int PlayerObjectivesManager::GetObjectiveProgressNumber(const Objective& objective) const {
    if (objective.ProgressCondition.empty()) return 0;
    const int number = operations::Truncate(_expressions->EvaluateFloat(objective.ProgressCondition));
    // With StartProgress 10 and ProgressiveObjective 50, a value of 7 shows as 10, 30 as 30 and 80
    // as 50.
    return number < objective.StartProgress ? objective.StartProgress
                                            : std::min(number, objective.ProgressiveObjective);
}

}  // namespace Zelk
