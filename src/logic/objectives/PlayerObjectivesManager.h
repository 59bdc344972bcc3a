#pragma once

#include "config/IConfig.h"
#include "logic/bindings/LuaManager.h"
#include "logic/objectives/ObjectiveMessages.h"
#include "player/IPlayerManager.h"

namespace Zelk {

// The numbers are saved.
ENUM(ObjectiveState, Inactive, InProgress, Done, Claimed, Expired);

// Keeps the player's progress on the objectives of quests. The quests decide what is started, claimed and removed, ask
// for the checks, and save. Records are handed out as copies: the player may be replaced at any time.
class PlayerObjectivesManager : public base::Service, public IContextInitializable {
public:
    using Objective = FBConfig::QuestObjectiveConfig;
    using Progress = PBGame::PBObjectiveProgress;

    base::Event<const Progress&> OnObjectiveCompleted, OnObjectiveExpired;

    void InitializeByContext(IContext& context) override;

    // One that was started before keeps its record.
    Progress StartObjective(const Objective& objective, const std::string& parentUid, float initialAccum);
    void SetObjectiveStatus(const std::string& parentUid, const std::string& uid, ObjectiveState state);
    void SetObjectiveCreationTime(const std::string& parentUid, const std::string& uid, double createdAt);
    void RemoveObjective(const std::string& parentUid, const std::string& uid);

    // Counts for the objectives that listen to the message. It completes none: the next check does.
    void TrackProgress(const std::string& message, float progress);
    // True if one has expired or was completed. Those who hear of that may change objectives and check again.
    bool ForceCheckObjectives();
    // Those go on whose time is not up after all, since the clock was wrong. Their quests, by uid.
    std::vector<std::string> ReopenExpired();

    std::vector<Progress> GetAllObjectivesInProgress() const;  // in any state
    bool HasObjectiveStarted(const std::string& parentUid, const std::string& uid) const;
    Progress GetObjectiveProgress(const std::string& parentUid,
                                  const std::string& uid) const;  // Inactive if not started
    ObjectiveState GetObjectiveStatus(const std::string& parentUid, const std::string& uid) const;
    int GetObjectiveProgressNumber(const Objective& objective) const;  // what its bar shows
    static int GetObjectiveRemainingTime(const Progress& progress);    // seconds; -1 without a limit

    // From the table of quests; null if it has no such objective.
    std::shared_ptr<const Objective> GetObjectiveConfig(std::string_view questUid, std::string_view uid) const;

private:
    using Objectives = std::vector<std::shared_ptr<const Objective>>;

    void IndexByMessage();
    bool Check(const std::string& parentUid, const std::string& uid);
    base::OrderedMap<std::string, Progress>& Records() const;
    Progress* FindRecord(const std::string& parentUid, const std::string& uid) const;

    base::Ref<IConfig> _config;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<LuaManager> _expressions;
    base::OrderedMap<std::string, Objectives> _objectivesByMessage;  // started or not, so it holds for any player
};

}  // namespace Zelk
