/*
 * Moves the player along the chain of scenes. CompleteTask books a task through
 * EpisodeTaskManager, and the last task of a scene also opens the next one and pays the reward,
 * all before the save and the events. The opened scenes and the current one are kept in the
 * player's record, while members hold what concerns the display. Once the player is ready, and
 * whenever a new table of scenes arrives, CheckForNewContent looks for a scene to open after a
 * finished one.
 */
#include "meta/episodes/EpisodicScenesManager.h"

#include "config/tables/Map.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/messages/MessageDispatcher.h"
#include "meta/episodes/EpisodeTaskManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/wallet/Rewards.h"
#include "player/wallet/TransactionTag.h"

#include <algorithm>

namespace Zelk {

SERVICE(EpisodicScenesManager, IEpisodicScenesManager);

static void OpenNewScenes(IContext& context) { context.Resolve<EpisodicScenesManager>()->CheckForNewContent(); }
GAME_HOOK(PlayerReady, Features, OpenNewScenes);

void EpisodicScenesManager::InitializeByContext(IContext& context) {
    _context = &context;
    _config = context.Resolve<IConfig>();
    _playerManager = context.Resolve<IPlayerManager>();
    _tasks = context.Resolve<EpisodeTaskManager>();
    _messages = context.Resolve<MessageDispatcher>();
    _config->OnConfigUpdated.Add(this, [this](const ConfigUpdate& update) {
        if (update.Has<ScenesConfig>()) CheckForNewContent();
    });
}

std::string EpisodicScenesManager::CurrentScene() {
    return _playerManager->Player()->PlayerDO().CurrentEpisodeScene.Or(DefaultEpisodicScene);
}

std::string EpisodicScenesManager::SceneToLoad() {
    if (ScreenMode == EpisodeScreenMode::Replay) return _replayed;
    return StandIn.empty() ? CurrentScene() : StandIn;
}

std::vector<std::shared_ptr<const ScenesConfig>> EpisodicScenesManager::OrderedScenes() {
    std::vector<std::shared_ptr<const ScenesConfig>> scenes;
    for (const auto& [uid, scene] : _config->Get<ScenesConfig>()) scenes.push_back(scene);
    std::ranges::stable_sort(scenes, {}, &ScenesConfig::UiOrder);
    return scenes;
}

std::shared_ptr<const ScenesConfig> EpisodicScenesManager::ConfigOf(const std::string& sceneUid) {
    const auto scene = _config->Get<ScenesConfig>(sceneUid);
    // An unknown scene gives a default row instead of null, so RewardOf can read from it without a
    // test.
    return scene ? scene : std::make_shared<const ScenesConfig>();
}

base::OrderedMap<std::string, int> EpisodicScenesManager::RewardOf(const std::string& sceneUid) {
    return ConfigOf(sceneUid)->Reward;
}

bool EpisodicScenesManager::IsVisited(const std::string& sceneUid) {
    const auto& opened = _playerManager->Player()->PlayerDO().OpenedEpisodeScenes;
    // Only the scene opened last can be unvisited. With airport and paris opened, airport counts
    // as visited, and paris does once the flag is set. The flag is not part of the record and
    // starts as true, so a new manager takes the last scene as visited. The count comes first
    // because back() needs a list that is not empty.
    return std::ranges::count(opened, sceneUid) > 0 && (opened.back() != sceneUid || _isNewSceneVisited);
}

void EpisodicScenesManager::MarkVisited(const std::string& sceneUid) {
    if (sceneUid == CurrentScene()) _isNewSceneVisited = true;
}

void EpisodicScenesManager::PrepareReplay(const std::string& sceneUid, EpisodicSceneOpenData from) {
    ScreenMode = EpisodeScreenMode::Replay;
    _replayed = sceneUid;
    OpenData = from;
}

bool EpisodicScenesManager::CompleteTask(const std::string& taskUid) {
    // Kept by value, since OpenNextScene changes the current scene while the reward and the events
    // still speak of the finished one.
    const std::string scene = CurrentScene();
    base::Hold oneSave = _playerManager->HoldSaves();
    if (!_tasks->UpdateProgressOf(scene, taskUid)) return false;
    const bool isCompleted = _tasks->IsSceneCompleted(scene);
    std::string next;
    if (isCompleted) {
        _celebrated = scene;
        // TryOpenNextScene would save and raise its event here, before the reward is granted.
        next = OpenNextScene();
        Transaction reward;
        reward.Earn(RewardOf(scene)).AddTag(TransactionTag::SceneComplete);
        _context->Resolve<Rewards>()->Grant(reward.SetAnalyticsData("travel_journal", "scene_completion", scene));
    }
    oneSave.LetGo();
    _playerManager->ForceSave();

    // The events wait until the save is done, so a listener finds the reward paid and the next
    // scene already current.
    _messages->TriggerEvent(EpisodicTaskCompletedEvent{taskUid});
    if (isCompleted) _messages->TriggerEvent(AllSceneTasksCompletedEvent{scene});
    if (!next.empty()) _messages->TriggerEvent(NewEpisodicSceneOpenEvent{next});
    return true;
}

std::vector<std::string> EpisodicScenesManager::GetReadyToOpenScenes() {
    const auto& record = _playerManager->Player()->PlayerDO();
    std::vector<std::string> completed, ready;
    // Tasks of all scenes are gathered, because a scene may depend on tasks of any other.
    for (const auto& [uid, progress] : record.EpisodeScenesProgress) {
        completed.insert(completed.end(), progress.CompletedTasks.begin(), progress.CompletedTasks.end());
    }
    const auto scenes = _config->Get<ScenesConfig>();
    for (const auto& [uid, scene] : scenes) {
        if (SceneRules::IsReadyToOpen(uid, record.OpenedEpisodeScenes, scenes, completed)) ready.push_back(uid);
    }
    return ready;
}

std::string EpisodicScenesManager::OpenNextScene() {
    const auto ready = GetReadyToOpenScenes();
    // If several scenes are ready, the first in the table's own order is taken, not the one with
    // the lowest UiOrder; the others wait for a later call. The record is changed without a save,
    // which is up to the caller.
    if (ready.empty()) return "";
    auto& record = _playerManager->Player()->PlayerDO();
    record.OpenedEpisodeScenes.push_back(ready.front());
    record.CurrentEpisodeScene = ready.front();
    _isNewSceneVisited = false;
    return ready.front();
}

bool EpisodicScenesManager::TryOpenNextScene() {
    // Opens one scene at most per call, and none while the current one has tasks left.
    const std::string next = _tasks->IsSceneCompleted(CurrentScene()) ? OpenNextScene() : "";
    if (next.empty()) return false;
    _playerManager->Save();
    _messages->TriggerEvent(NewEpisodicSceneOpenEvent{next});
    return true;
}

void EpisodicScenesManager::CheckForNewContent() {
    // One veto is enough to keep new scenes closed. The vetoes are asked only here; CompleteTask
    // opens the next scene without them.
    for (const auto& veto : base::Registry<NewScenesVeto>::All()) {
        if (veto.entry.holds(*_context)) return;
    }
    TryOpenNextScene();
}

}  // namespace Zelk
