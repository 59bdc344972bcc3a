#pragma once

#include "logic/objectives/PlayerObjectivesManager.h"

namespace Zelk {

class QuestManager;

ENUM(QuestState, InProgress, AllObjectivesClaimed, WaitingForCondition);
ENUM(QuestType, Special, Other);  // Special: it belongs to a location's chain of wonders

// A view of one quest. It holds no progress of its own, so it answers for whoever is the player now; after a new table
// of quests, ask the manager for another.
class Quest {
public:
    using Objective = FBConfig::QuestObjectiveConfig;
    struct ProgressData {
        int CurrentProgress = 0, MaxProgress = 0;
    };

    Quest(std::shared_ptr<const QuestConfig> config, QuestManager& manager, PlayerObjectivesManager& objectives);

    const std::string& QuestUid() const { return _config->Uid; }
    const std::shared_ptr<const QuestConfig>& Config() const { return _config; }

    // --- States ---

    QuestState GetState() const;                                              // an expired quest reads as waiting
    ObjectiveState GetObjectiveState(const std::string& objectiveUid) const;  // Claimed for all once the quest is over
    int GetNumberOfPassedObjectives(bool countExpiredAsFinished) const;
    bool IsFinished(bool countExpiredAsFinished) const;
    ProgressData GetQuestProgressData() const;
    bool IsAnyObjectiveWaitingForClaiming() const { return IsAnyObjectiveInState(ObjectiveState::Done); }
    bool IsAnyObjectiveInState(ObjectiveState state) const { return FirstInState({state}); }
    bool IsAnyObjectiveInState(ObjectiveState state, bool shouldBeVisited) const;

    // --- Objectives. A pointer is null if there is no such one, and good while this Quest lives ---

    const std::vector<Objective>& GetObjectives() const { return _config->ObjectivesFb; }
    const Objective* GetObjectiveConfig(const std::string& objectiveUid) const;  // an unknown uid is logged
    bool ValidateObjectiveUid(const std::string& objectiveUid) const { return GetObjectiveConfig(objectiveUid); }
    const Objective* GetObjectiveInProgress() const { return FirstInState({ObjectiveState::InProgress}); }
    const Objective* GetActualObjective() const {
        return FirstInState({ObjectiveState::InProgress, ObjectiveState::Done});
    }
    int GetObjectiveProgressNumber(const Objective& objective) const;

    // --- Time limits, in seconds; -1 where there is nothing to tell ---

    bool IsObjectiveExpirable(const std::string& objectiveUid) const;
    int GetObjectiveRemainingTime(const std::string& objectiveUid) const;
    double GetObjectiveCreationTime(const std::string& objectiveUid) const;
    void ForceSetObjectiveCreationTime(const std::string& objectiveUid, double creationTime) const;

    // --- What its row says ---

    const std::string& GetLocation() const { return _config->Location; }
    const std::string& GetCharacterIcon() const { return _config->CharacterIcon; }
    QuestType GetQuestType() const { return _config->Category == "WL" ? QuestType::Special : QuestType::Other; }
    bool IsVipQuest() const { return FieldOf(0, &Objective::ObjectiveCategory) == "Vip"; }
    std::string GetObjectiveThumbnail(size_t index) const { return FieldOf(index, &Objective::Thumbnail); }
    std::string GetRelatedLevel() const { return FieldOf(0, &Objective::RelatedLevel); }
    std::string GetContextParameter() const { return FieldOf(0, &Objective::ObjectiveCategoryParameter); }
    std::string GetPlaceable() const;  // the wonder that it builds; empty for most
    std::optional<Quest> GetRequiredQuest() const;
    bool IsQuestRequired(const std::string& requiredQuestUid) const;

    // --- Changes ---

    void ClaimObjective(const std::string& objectiveUid) const;  // one that is not Done is logged, and pays nothing
    // For testers and repairs: without rewards or messages.
    void ForceFinish() const;
    void ForceReset() const;
    void ForceUpdate() const;

private:
    const Objective* FirstInState(std::initializer_list<ObjectiveState> states) const;
    std::string FieldOf(size_t index, std::string Objective::* field) const;

    std::shared_ptr<const QuestConfig> _config;
    base::Ref<QuestManager> _manager;
    base::Ref<PlayerObjectivesManager> _objectives;
};

}  // namespace Zelk
