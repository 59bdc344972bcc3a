#pragma once

#include "config/tables/QuestTypes.h"
#include "logic/objectives/PlayerObjectivesManager.h"

namespace Zelk {

// Answered by whoever runs the quests.
class IQuestStates {
public:
    virtual ~IQuestStates() = default;
    // Completed, or all of its objectives have passed.
    virtual bool IsFinished(const std::string& questUid, bool countsExpiry) const = 0;
    // Claimed for all objectives of a quest that is over; Inactive for those of one that is unknown.
    virtual ObjectiveState GetObjectiveState(const std::string& questUid, const std::string& objectiveUid) const = 0;
};

// Chooses and orders the objectives for a panel of quests.
class QuestsSorter : public base::Service, public IContextInitializable {
public:
    using Objectives = std::vector<FBConfig::QuestObjectiveConfig>;

    void InitializeByContext(IContext& context) override { _context = &context; }

    // For the place where the player is; empty while nobody runs quests.
    Objectives GetListOfObjectivesByCategory(QuestCategory category) const;
    static Objectives List(const IConfig& config, const IQuestStates& states, const std::string& locationUid,
                           QuestCategory category);

private:
    base::Ref<IContext> _context;
};

}  // namespace Zelk
