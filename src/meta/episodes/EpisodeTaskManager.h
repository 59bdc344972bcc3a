#pragma once

#include "config/IConfig.h"
#include "core/context/IContext.h"
#include "player/IEpisodes.h"

namespace Zelk {

class IPlayerManager;

// Which tasks a scene has, and how far the player is with them. It keeps nothing, so nothing goes stale when the table
// or the player is replaced: a scene has nine tasks at most.
class EpisodeTaskManager : public base::Service, public IEpisodeTaskManager, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    SceneTasks GetOrCreateConfigsOf(const std::string& sceneUid) override;
    std::vector<std::string> GetProgressOf(const std::string& sceneUid) override;
    std::vector<std::string> GetCurrentPhaseTasksOf(const std::string& sceneUid) override;
    SceneTasks GetAvailableTasksToFinishOf(const std::string& sceneUid) override;
    bool IsSceneCompleted(const std::string& sceneUid) override;
    int GetCompletedScenesCount() override;
    int GetRemainingSceneCost(const std::string& sceneUid) override;

    // Spends the stars and notes the task. False for one that is unknown, built already or too dear. The game buys
    // through EpisodicScenesManager::CompleteTask, which also saves and tells everybody.
    bool UpdateProgressOf(const std::string& sceneUid, const std::string& taskUid);

private:
    SceneTasks RemainingTasksOf(const std::string& sceneUid);

    base::Ref<IConfig> _config;
    base::Ref<IPlayerManager> _playerManager;
};

}  // namespace Zelk
