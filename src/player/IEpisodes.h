#pragma once

#include "base/Enum.h"
#include "base/OrderedMap.h"
#include "config/SceneRules.h"

// The story: scenes that the player builds task by task, with the stars of the levels.
namespace Zelk {

// All three are raised when the purchase, and all that follows from it, is in the player's record.
struct EpisodicTaskCompletedEvent {
    std::string TaskUid;
};
struct AllSceneTasksCompletedEvent {
    std::string SceneUid;
};
struct NewEpisodicSceneOpenEvent {
    std::string SceneUid;
};

class IEpisodeTaskManager {
public:
    virtual ~IEpisodeTaskManager() = default;

    virtual SceneTasks GetOrCreateConfigsOf(const std::string& sceneUid) = 0;
    virtual std::vector<std::string> GetProgressOf(const std::string& sceneUid) = 0;  // in the order of their purchase
    virtual std::vector<std::string> GetCurrentPhaseTasksOf(const std::string& sceneUid) = 0;  // open, and not built
    // What the player's stars pay for in one go, in the order in which it would be built.
    virtual SceneTasks GetAvailableTasksToFinishOf(const std::string& sceneUid) = 0;
    virtual bool IsSceneCompleted(const std::string& sceneUid) = 0;
    virtual int GetCompletedScenesCount() = 0;
    virtual int GetRemainingSceneCost(const std::string& sceneUid) = 0;
};

// The HUD stays away in Construction and SceneCompletion. AutoTask: several tasks are built in a row.
ENUM(EpisodeScreenMode, Default, Construction, Replay, AutoTask, SceneCompletion);

class IEpisodicScenesManager {
public:
    static constexpr const char* DefaultEpisodicScene = "airport";
    virtual ~IEpisodicScenesManager() = default;

    EpisodeScreenMode ScreenMode = EpisodeScreenMode::Default;

    virtual std::string CurrentScene() = 0;  // the one that is being built
    // The one that the HUD speaks of: a finished scene until its celebration is over, otherwise the current one.
    virtual std::string UICurrentSceneUid() = 0;
    virtual std::string SceneToLoad() = 0;  // the one that the episode screen shows next
    virtual std::vector<std::shared_ptr<const ScenesConfig>> OrderedScenes() = 0;
    // Its name, order, texts and music; an empty row for an unknown uid.
    virtual std::shared_ptr<const ScenesConfig> ConfigOf(const std::string& sceneUid) = 0;
    virtual base::OrderedMap<std::string, int> RewardOf(const std::string& sceneUid) = 0;
    virtual bool IsVisited(const std::string& sceneUid) = 0;
    int OrderOf(const std::string& sceneUid);

    // The name of its sprite.
    static std::string IconOf(const std::string& sceneUid) { return sceneUid + "_icon"; }
};

}  // namespace Zelk
