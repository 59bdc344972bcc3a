#pragma once

#include "config/IConfig.h"
#include "core/context/IContext.h"
#include "player/IEpisodes.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

class EpisodeTaskManager;
class IPlayerManager;
class MessageDispatcher;

// Where a replay or the construction view was asked for.
struct EpisodicSceneOpenData {
    bool IsFromZereruvorev = false;
    ScreenType FromScreen = ScreenType::None;
};

// For the event after the last scene: while it says so, scenes that arrive with a new table stay closed.
struct NewScenesVeto {
    bool (*holds)(IContext& context);
};

// For events with a map of their own: who has come from there to a scene is led back while the event runs.
struct ActiveSideMap {
    bool (*isActive)(IContext& context, ScreenType screen);
};

// The chain of scenes: which is being built, which comes next, and what finishing one brings.
class EpisodicScenesManager : public base::Service, public IEpisodicScenesManager, public IContextInitializable {
public:
    // With a scene's uid: the interaction whose time tells that its intro was seen.
    static constexpr const char* IntroName = "intro_";

    void InitializeByContext(IContext& context) override;

    std::string CurrentScene() override;
    std::string UICurrentSceneUid() override { return _celebrated.empty() ? CurrentScene() : _celebrated; }
    std::string SceneToLoad() override;
    std::vector<std::shared_ptr<const ScenesConfig>> OrderedScenes() override;
    std::shared_ptr<const ScenesConfig> ConfigOf(const std::string& sceneUid) override;
    base::OrderedMap<std::string, int> RewardOf(const std::string& sceneUid) override;
    bool IsVisited(const std::string& sceneUid) override;
    void MarkVisited(const std::string& sceneUid);

    // Buys a task of the current scene. Its stars, the task and, with the last one, the reward and the next scene go
    // into one save, whatever is on the screen. False if it is built already or too dear.
    bool CompleteTask(const std::string& taskUid);
    // Until then the HUD speaks of the scene that was finished.
    void EndCelebration() { _celebrated.clear(); }

    std::vector<std::string> GetReadyToOpenScenes();
    bool TryOpenNextScene();
    // For a player who had finished all scenes before there were more.
    void CheckForNewContent();

    // The next showing of the episode screen replays that scene.
    void PrepareReplay(const std::string& sceneUid, EpisodicSceneOpenData from);
    EpisodicSceneOpenData OpenData;
    // Shown in place of the current scene while that is not on the device; chosen anew at each change of screens.
    std::string StandIn;

private:
    std::string OpenNextScene();  // empty if none is ready

    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<EpisodeTaskManager> _tasks;
    base::Ref<MessageDispatcher> _messages;
    std::string _celebrated, _replayed;
    bool _isNewSceneVisited = true;
};

}  // namespace Zelk
