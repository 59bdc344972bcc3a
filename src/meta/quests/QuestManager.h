#pragma once

#include "core/time/Rx.h"
#include "logic/objectives/QuestsSorter.h"
#include "meta/quests/Quest.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

class MessageDispatcher;
class ScreensController;
class Transaction;

// Decides which quests and objectives start, pays their claims, and keeps the lists of those that are over. How far an
// objective is, the PlayerObjectivesManager knows.
class QuestManager : public base::Service, public IQuestStates, public IContextInitializable {
public:
    using Objective = Quest::Objective;
    static constexpr double DelayBetweenQuestsConditionsRefreshes = 10;

    void InitializeByContext(IContext& context) override;
    // For each player anew: repairs his record and forgets what was running. The next refresh starts it again.
    void Init();
    // Starts what can start and checks what runs. It happens by itself every ten seconds and at each change of screens,
    // except in levels.
    void QuestsConditionsRefresh();
    // Quests that have expired by a clock that ran ahead go on.
    void FollowClock();

    // --- Quests ---

    bool HasQuest(const std::string& uid) const { return _quests.contains(uid); }
    std::optional<Quest> GetQuest(const std::string& uid) const;  // an unknown uid is logged
    std::optional<Quest> GetQuestByRequired(const std::string& requiredUid) const;
    std::vector<Quest> GetQuestsInProgress(const std::string& locationUid) const;  // in the order of their starts
    std::vector<Quest> GetQuestsInProgressByType(const std::string& locationUid, QuestType type) const;
    bool IsQuestInProgress(const std::string& uid) const;
    bool IsQuestCompleted(const std::string& uid) const;
    bool IsQuestExpired(const std::string& uid) const;
    bool IsFinished(const std::string& questUid, bool countsExpiry) const override;

    // --- Objectives ---

    ObjectiveState GetObjectiveState(const std::string& questUid, const std::string& objectiveUid) const override;
    std::shared_ptr<const Objective> GetObjectiveConfig(const std::string& questUid, const std::string& uid) const;
    int GetObjectiveProgressNumber(const std::string& questUid, const std::string& objectiveUid) const;
    // Pays an objective that is Done, and then starts the next or completes the quest, all in one save. False, and
    // nothing changes, for any other.
    bool ClaimAndMoveOn(const Quest& quest, const Objective& objective);

    // --- For testers and repairs: without rewards or messages ---

    void ForceClaimObjective(const Objective& objective) { Force(objective, ObjectiveState::Claimed); }
    void ForceReset(const Quest& quest);  // the next refresh starts it from its beginning
    void ForceUpdateQuestProgressWithoutEvents(const Quest& quest);

private:
    PBGame::PBPlayer& Record() const;
    void InitConfigs();
    void RefreshLater();
    void RefreshOutsideLevels();
    void OnScreenChanged(ScreenType screen, ScreensController*);
    void OnModalVisited(const std::string&) { QuestsConditionsRefresh(); }

    bool ForceCheckQuestsForEnterCondition();
    bool CanStartQuest(const QuestConfig& quest) const;
    void StartQuest(const Quest& quest);
    const Objective* GetNextObjectiveToStart(const Quest& quest) const;
    void StartNextObjective(const Quest& quest, bool executeActions);

    void OnObjectiveCompleted(const PBGame::PBObjectiveProgress& record);
    void OnObjectiveExpired(const PBGame::PBObjectiveProgress& record);
    void ClaimObjective(const Objective& objective);
    void UpdateQuestProgress(const Quest& quest);
    void Pay(const base::OrderedMap<std::string, int>& amounts, Transaction labelled);
    void EndQuest(const Quest& quest, std::vector<std::string>& list);
    void RemoveObjectivesOf(const Quest& quest);
    void Force(const Objective& objective, ObjectiveState state);

    base::Ref<IContext> _context;
    base::Ref<PlayerObjectivesManager> _objectives;
    base::Ref<MessageDispatcher> _messages;

    base::OrderedMap<std::string, std::shared_ptr<const Quest>> _quests;  // in the table's order
    std::vector<std::string> _inProgressQuests;                           // not saved
    ScreenType _currentScreenType = ScreenType::None;
    DelayedCall _backgroundRefresh;
};

}  // namespace Zelk
