/*
 * Starts quests whose conditions hold, moves them from objective to objective and files them in
 * the player's record as completed or expired. Progress comes in through two callbacks of the
 * objectives manager, for completion and expiry, and through ClaimAndMoveOn when a reward is
 * taken; a timer and screen changes drive the general refresh. _inProgressQuests holds the running
 * uids and is filled again by starting quests after each Init, while the completed and expired
 * lists live in the player's record. InitializeByContext must run before Init, which uses the
 * managers it sets.
 */
#include "meta/quests/QuestManager.h"

#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/badges/BadgeFeeds.h"
#include "hud/wallet/IUIWalletManager.h"
#include "logic/bindings/LuaManager.h"
#include "logic/objectives/ObjectiveMessages.h"
#include "meta/quests/QuestManagerValidator.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/wallet/Rewards.h"
#include "player/wallet/TransactionTag.h"
#include "ui/screens/IScreensManager.h"

#include <algorithm>

namespace Zelk {

SERVICE(QuestManager, IQuestStates);

// Before the wonders look for restorations to pay: those of a repaired save bring nothing.
static void InitQuests(IContext& context) { context.Resolve<QuestManager>()->Init(); }
GAME_HOOK(PlayerServicesMade, Features, InitQuests);

static void FollowClockWithQuests(IContext& context) { context.Resolve<QuestManager>()->FollowClock(); }
GAME_HOOK(ClockSetBack, Features, FollowClockWithQuests);

void QuestManager::InitializeByContext(IContext& context) {
    _context = &context;
    _objectives = context.Resolve<PlayerObjectivesManager>();
    _messages = context.Resolve<MessageDispatcher>();
    InitConfigs();
    context.Resolve<IConfig>()->OnConfigUpdated.Add(this, [this](const ConfigUpdate& update) {
        if (update.Has<QuestConfig>()) InitConfigs();
    });
    _objectives->OnObjectiveCompleted.Add(this, &QuestManager::OnObjectiveCompleted);
    _objectives->OnObjectiveExpired.Add(this, &QuestManager::OnObjectiveExpired);
    context.Resolve<IScreensManager>()->OnScreenChanged.Add(this, &QuestManager::OnScreenChanged);
}

// Quests given out earlier share their old row and go on answering from it. The running list holds
// uids, so it outlasts a new table, and a uid that the table no longer has is passed over by
// GetQuestsInProgress.
void QuestManager::InitConfigs() {
    _quests.clear();
    for (const auto& [uid, row] : _context->Resolve<IConfig>()->Get<QuestConfig>()) {
        _quests[row->Uid] = std::make_shared<const Quest>(row, *this, *_objectives);
    }
}

void QuestManager::Init() {
    // Emptying the list does not lose running quests: a later refresh finds them neither running
    // nor over, and if their conditions still hold StartQuest picks up the objective they had.
    _inProgressQuests.clear();
    const QuestManagerValidator validator(*_context);
    validator.ValidateBackwardCampatibility();
    validator.ValidateInProgressQuests();
    validator.CleanUselessQuestData();
    FollowClock();
    _context->Resolve<IPlayerManager>()->Player()->ModalVisited.Add(this, &QuestManager::OnModalVisited);
    RefreshLater();
}

// Looked up at each call, so a change of player is followed; do not keep the reference past one.
PBGame::PBPlayer& QuestManager::Record() const { return _context->Resolve<IPlayerManager>()->Player()->PlayerDO(); }

// --- Refreshing ---

void QuestManager::RefreshLater() {
    // Killing the earlier timer first keeps at most one pending. The callback arms the next one
    // before it refreshes, so the chain does not depend on what the refresh does.
    _backgroundRefresh.Kill();
    _backgroundRefresh = Rx::Invoke(DelayBetweenQuestsConditionsRefreshes, {this, [this] {
                                                                                RefreshLater();
                                                                                RefreshOutsideLevels();
                                                                            }});
}

void QuestManager::OnScreenChanged(ScreenType screen, ScreensController*) {
    _currentScreenType = screen;
    RefreshOutsideLevels();
}

void QuestManager::RefreshOutsideLevels() {
    if (!HasAny(_currentScreenType, ScreenType::Levels)) QuestsConditionsRefresh();
}

void QuestManager::QuestsConditionsRefresh() {
    constexpr int mostPasses = 4;
    for (int pass = 1; pass <= mostPasses; pass++) {
        // Both results are taken before the test, so a started quest does not keep the objectives
        // from being checked in the same pass.
        const bool anyStarted = ForceCheckQuestsForEnterCondition();
        const bool anyChanged = _objectives->ForceCheckObjectives();
        // Passes 1 to 3 return when nothing moved. Reaching the fourth means three busy passes in
        // a row; it still does its work, but then the error is logged whatever it found.
        if (pass < mostPasses && !anyStarted && !anyChanged) return;
    }
    BDebug::LogError(LogCat::Quest,
                     "IGNORE IF YOU USED MULTIPLE LEVELS UNLOCKATION, Quests refresh was stopped by iterations limit");
}

void QuestManager::FollowClock() {
    const auto reopened = _objectives->ReopenExpired();
    // Off the expired list, a quest can pass CanStartQuest again, and a later refresh can take it
    // up with the objectives that EndQuest left in place.
    std::erase_if(Record().ExpiredQuests,
                  [&](const std::string& uid) { return std::ranges::count(reopened, uid) > 0; });
    if (!reopened.empty()) _context->Resolve<IPlayerManager>()->Save();
}

// --- Questions ---

std::optional<Quest> QuestManager::GetQuest(const std::string& uid) const {
    if (const auto* quest = _quests.Find(uid)) return **quest;
    base::LogError("Incorrect questUid: {}", uid);
    return std::nullopt;
}

std::optional<Quest> QuestManager::GetQuestByRequired(const std::string& requiredUid) const {
    if (requiredUid.empty()) return GetQuest(requiredUid);
    for (const auto& [uid, quest] : _quests) {
        if (quest->IsQuestRequired(requiredUid)) return *quest;
    }
    return std::nullopt;
}

std::vector<Quest> QuestManager::GetQuestsInProgress(const std::string& locationUid) const {
    std::vector<Quest> running;
    for (const std::string& uid : _inProgressQuests) {
        const auto* quest = _quests.Find(uid);
        if (quest && (*quest)->GetLocation() == locationUid) running.push_back(**quest);
    }
    return running;
}

std::vector<Quest> QuestManager::GetQuestsInProgressByType(const std::string& locationUid, QuestType type) const {
    std::vector<Quest> running = GetQuestsInProgress(locationUid);
    std::erase_if(running, [type](const Quest& quest) { return quest.GetQuestType() != type; });
    return running;
}

bool QuestManager::IsQuestInProgress(const std::string& uid) const {
    return std::ranges::count(_inProgressQuests, uid) > 0;
}

bool QuestManager::IsQuestCompleted(const std::string& uid) const {
    return std::ranges::count(Record().CompletedQuests, uid) > 0;
}

bool QuestManager::IsQuestExpired(const std::string& uid) const {
    return std::ranges::count(Record().ExpiredQuests, uid) > 0;
}

bool QuestManager::IsFinished(const std::string& questUid, bool countsExpiry) const {
    const auto* quest = _quests.Find(questUid);
    return quest && (*quest)->IsFinished(countsExpiry);
}

ObjectiveState QuestManager::GetObjectiveState(const std::string& questUid, const std::string& objectiveUid) const {
    const auto* quest = _quests.Find(questUid);
    return quest ? (*quest)->GetObjectiveState(objectiveUid) : ObjectiveState::Inactive;
}

std::shared_ptr<const Quest::Objective> QuestManager::GetObjectiveConfig(const std::string& questUid,
                                                                         const std::string& uid) const {
    if (!HasQuest(questUid)) base::LogError("Missing config for {}:{}", questUid, uid);
    return _objectives->GetObjectiveConfig(questUid, uid);
}

int QuestManager::GetObjectiveProgressNumber(const std::string& questUid, const std::string& objectiveUid) const {
    const auto objective = GetObjectiveConfig(questUid, objectiveUid);
    return objective ? _objectives->GetObjectiveProgressNumber(*objective) : 0;
}

// --- Starting ---

bool QuestManager::ForceCheckQuestsForEnterCondition() {
    bool anyStarted = false;
    for (const auto& [uid, quest] : _quests) {
        if (!CanStartQuest(*quest->Config())) continue;
        StartQuest(*quest);
        anyStarted = true;
    }
    return anyStarted;
}

// An expired requirement opens the way as well as a completed one, and an empty list, location or
// condition bars nothing. The Lua condition comes last, so it is evaluated just for quests that
// pass the other tests.
bool QuestManager::CanStartQuest(const QuestConfig& quest) const {
    const auto isOver = [this](const std::string& uid) { return IsQuestCompleted(uid) || IsQuestExpired(uid); };
    if (IsQuestInProgress(quest.Uid) || isOver(quest.Uid)) return false;
    if (!std::ranges::all_of(quest.Requirements, isOver)) return false;
    if (!quest.Location.empty() && !_context->Resolve<ILocationManager>()->IsLocationUnlocked(quest.Location))
        return false;
    return quest.EnableCondition.empty() ||
           _context->Resolve<LuaManager>()->CachedEvaluateExpression(quest.EnableCondition);
}

void QuestManager::StartQuest(const Quest& quest) {
    // Entered first, so that listeners to the events below find the quest InProgress and a refresh
    // they cause does not start it twice.
    _inProgressQuests.push_back(quest.QuestUid());
    // One that goes on after a restart has its objective, or a finished one that waits for its claim.
    if (!quest.GetActualObjective()) StartNextObjective(quest, true);
    _messages->TriggerEvent(QuestStartedEvent{quest.Config()});

    const auto waiting = std::ranges::count_if(quest.GetObjectives(), [&](const Objective& objective) {
        return quest.GetObjectiveState(objective.Uid) == ObjectiveState::Done;
    });
    _messages->TriggerEvent(QuestObjectivesDoneEvent{quest.QuestUid(), quest.Config()->Category, int(waiting), true});
}

const Quest::Objective* QuestManager::GetNextObjectiveToStart(const Quest& quest) const {
    for (const Objective& objective : quest.GetObjectives()) {
        // An objective not yet started is taken at once, without a look at its Parent. Parent
        // matters for one that has started but reads as Inactive: it waits while the parent is
        // Inactive or InProgress and is free once the parent is Done, Claimed or Expired.
        if (!_objectives->HasObjectiveStarted(quest.QuestUid(), objective.Uid)) return &objective;
        if (_objectives->GetObjectiveStatus(quest.QuestUid(), objective.Uid) != ObjectiveState::Inactive) continue;
        if (objective.Parent.empty()) return &objective;
        const ObjectiveState parent = _objectives->GetObjectiveStatus(quest.QuestUid(), objective.Parent);
        if (parent != ObjectiveState::Inactive && parent != ObjectiveState::InProgress) return &objective;
    }
    return nullptr;
}

void QuestManager::StartNextObjective(const Quest& quest, bool executeActions) {
    const Objective* objective = GetNextObjectiveToStart(quest);
    if (!objective) return;
    Force(*objective, ObjectiveState::InProgress);  // an inactive record is used again
    if (!executeActions || objective->Actions.empty()) return;
    _messages->TriggerEvent(
        ExecuteObjectiveActions{*objective, _objectives->GetObjectiveProgress(objective->QuestId, objective->Uid)});
}

// --- Ending ---

void QuestManager::OnObjectiveCompleted(const PBGame::PBObjectiveProgress& record) {
    const auto* quest = _quests.Find(record.ParentUid.View());
    const Objective* objective = quest ? (*quest)->GetObjectiveConfig(record.Uid.Or("")) : nullptr;
    if (!objective) return;
    const auto row = (*quest)->Config();
    _messages->TriggerEventNextFrame(ObjectiveCompletedEvent{*objective, row, record});
    _messages->TriggerEvent(QuestObjectivesDoneEvent{row->Uid, row->Category});
    _objectives->ForceCheckObjectives();
}

void QuestManager::OnObjectiveExpired(const PBGame::PBObjectiveProgress& record) {
    const auto* found = _quests.Find(record.ParentUid.View());
    if (!found) return;
    const Quest quest = **found;
    // The quest is filed as expired when its last open objective runs out, even if others were
    // claimed: Claimed and Expired make 2 of 2. With a third not yet started it goes on to that
    // one instead.
    if (quest.IsFinished(true)) {
        EndQuest(quest, Record().ExpiredQuests);
        ForceCheckQuestsForEnterCondition();
    } else {
        StartNextObjective(quest, true);
        _objectives->ForceCheckObjectives();
    }
}

bool QuestManager::ClaimAndMoveOn(const Quest& quest, const Objective& objective) {
    // Keeps a reward from being claimed twice: the first claim leaves the objective Claimed, so a
    // second tap ends here with nothing paid.
    if (quest.GetObjectiveState(objective.Uid) != ObjectiveState::Done) return false;
    const auto players = _context->Resolve<IPlayerManager>();
    {
        // Holds back saves until the block ends, so the claimed state, the reward and the next
        // objective are written together. The block must close before ForceSave.
        const base::Hold oneSave = players->HoldSaves();
        ClaimObjective(objective);
        UpdateQuestProgress(quest);
    }
    players->ForceSave();
    return true;
}

void QuestManager::ClaimObjective(const Objective& objective) {
    auto amounts = objective.Reward;
    amounts.erase("special_reward");
    // Marked before paying, so that whatever reacts to the payment already finds the objective
    // Claimed.
    _objectives->SetObjectiveStatus(objective.QuestId, objective.Uid, ObjectiveState::Claimed);
    Pay(amounts, Transaction()
                     .SetAnalyticsData("quest", objective.QuestId, objective.Uid)
                     .AddTag(TransactionTag::GoalObjective));
    _messages->TriggerEvent(ObjectiveClaimedEvent{objective.Uid});
}

void QuestManager::UpdateQuestProgress(const Quest& quest) {
    // Here the last step is a claim, so earlier expiries do not spoil the end: Expired and then
    // Claimed is 2 of 2, and the quest is filed as completed, not expired.
    if (!quest.IsFinished(true)) {
        StartNextObjective(quest, true);
        _objectives->ForceCheckObjectives();
        return;
    }
    EndQuest(quest, Record().CompletedQuests);
    _messages->TriggerEvent(QuestCompletedEvent{quest.Config()});
    // A wonder pays for itself.
    if (quest.GetQuestType() != QuestType::Special) {
        Pay(quest.Config()->RewardFb,
            Transaction().SetAnalyticsData("quest", quest.QuestUid(), "compelted").AddTag(TransactionTag::Quest));
    }
    // The quest just filed may be a requirement of others, which then need not wait for the timer.
    ForceCheckQuestsForEnterCondition();
}

void QuestManager::Pay(const base::OrderedMap<std::string, int>& amounts, Transaction labelled) {
    if (amounts.empty()) return;
    _context->Resolve<Rewards>()->Grant(labelled.Earn(amounts));
    // The wallet display may be absent; the amounts have been granted by then either way.
    if (const auto flights = _context->Find<IUIWalletManager>()) flights->VisualizeAllTransactionsWithTag(labelled.Tag);
}

// One that has expired keeps its objectives: only they know by which time.
void QuestManager::EndQuest(const Quest& quest, std::vector<std::string>& list) {
    std::erase(_inProgressQuests, quest.QuestUid());
    if (std::ranges::count(list, quest.QuestUid()) == 0) list.push_back(quest.QuestUid());
    // Compared by address, so the list passed in has to be the record's own and not a copy. The
    // objective records can go because the uid is already listed: GetObjectiveState now answers
    // Claimed without them.
    if (&list != &Record().ExpiredQuests) RemoveObjectivesOf(quest);
}

void QuestManager::RemoveObjectivesOf(const Quest& quest) {
    for (const Objective& objective : quest.GetObjectives())
        _objectives->RemoveObjective(quest.QuestUid(), objective.Uid);
}

// --- Forcing ---

void QuestManager::Force(const Objective& objective, ObjectiveState state) {
    // Starting comes first so that there is a record for the status to be set on.
    _objectives->StartObjective(objective, objective.QuestId, 0);
    _objectives->SetObjectiveStatus(objective.QuestId, objective.Uid, state);
}

// Forgets the quest in all three lists and drops its objectives. It is not started again here, but
// a later refresh may do so if its conditions hold.
void QuestManager::ForceReset(const Quest& quest) {
    for (auto* list : {&_inProgressQuests, &Record().CompletedQuests, &Record().ExpiredQuests})
        std::erase(*list, quest.QuestUid());
    RemoveObjectivesOf(quest);
}

// The quiet counterpart of UpdateQuestProgress: no completion event, no reward, no objective
// actions, and no check for quests that could now start.
void QuestManager::ForceUpdateQuestProgressWithoutEvents(const Quest& quest) {
    if (quest.IsFinished(true)) return EndQuest(quest, Record().CompletedQuests);
    StartNextObjective(quest, false);
}

}  // namespace Zelk
