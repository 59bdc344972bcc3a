/*
 * Works out which tasks of a scene are built, open or affordable, and books a newly built one
 * against the player's stars. The tasks come from the table and the finished uids from the
 * player's record; RemainingTasksOf takes the one from the other, and the methods for cost,
 * completion and purchase rest on its answer.
 */
#include "meta/episodes/EpisodeTaskManager.h"

#include "config/tables/Map.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"

#include <algorithm>

namespace Zelk {

SERVICE(EpisodeTaskManager, IEpisodeTaskManager);

void EpisodeTaskManager::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    _playerManager = context.Resolve<IPlayerManager>();
}

SceneTasks EpisodeTaskManager::GetOrCreateConfigsOf(const std::string& sceneUid) {
    return SceneRules::TasksOf(sceneUid, _config->Get<SceneTaskConfig>());
}

std::vector<std::string> EpisodeTaskManager::GetProgressOf(const std::string& sceneUid) {
    const auto* progress = _playerManager->Player()->PlayerDO().EpisodeScenesProgress.Find(sceneUid);
    return progress ? progress->CompletedTasks : std::vector<std::string>{};
}

SceneTasks EpisodeTaskManager::RemainingTasksOf(const std::string& sceneUid) {
    const auto completed = GetProgressOf(sceneUid);
    SceneTasks tasks = GetOrCreateConfigsOf(sceneUid);
    // A finished uid that is no longer in the table matches nothing here, so completion is judged
    // by the tasks the table has now.
    std::erase_if(tasks, [&](const auto& task) { return std::ranges::count(completed, task->Uid) > 0; });
    return tasks;
}

std::vector<std::string> EpisodeTaskManager::GetCurrentPhaseTasksOf(const std::string& sceneUid) {
    const auto groups = SceneRules::GroupTasksByDependencies(GetOrCreateConfigsOf(sceneUid));
    return SceneRules::GetUnlockedTasksFromDependencyGroups(groups, GetProgressOf(sceneUid));
}

// The open tasks come first, the cheapest of them first; then the locked ones as the table has them.
SceneTasks EpisodeTaskManager::GetAvailableTasksToFinishOf(const std::string& sceneUid) {
    const auto phase = GetCurrentPhaseTasksOf(sceneUid);
    const auto isOpen = [&](const auto& task) { return std::ranges::count(phase, task->Uid) > 0; };
    SceneTasks tasks = RemainingTasksOf(sceneUid);
    const auto locked = std::stable_partition(tasks.begin(), tasks.end(), isOpen);
    std::ranges::stable_sort(tasks.begin(), locked, {}, &SceneTaskConfig::StarCost);

    SceneTasks affordable;
    int budget = _playerManager->StarCount();
    for (auto task = tasks.begin(); task != tasks.end(); ++task) {
        // The list ends at the first task that is too dear, even if a cheaper locked one follows.
        // With 3 stars, open tasks of 1 and 2 and a locked one of 0, the first two use up the
        // budget, and the free one is left out because the stars ran out just where the locked
        // tasks begin.
        if ((task == locked && budget == 0) || (*task)->StarCost > budget) break;
        budget -= (*task)->StarCost;
        affordable.push_back(*task);
    }
    return affordable;
}

bool EpisodeTaskManager::IsSceneCompleted(const std::string& sceneUid) {
    // A scene without tasks has nothing remaining either, so it is told apart first; counted as
    // completed, it would let the next scene open at once.
    if (!GetOrCreateConfigsOf(sceneUid).empty()) return RemainingTasksOf(sceneUid).empty();
    BDebug::LogError(LogCat::General, "No tasks found for scene {}", sceneUid);
    return false;
}

int EpisodeTaskManager::GetCompletedScenesCount() {
    const auto& record = _playerManager->Player()->PlayerDO();
    // The scenes opened before the current one count as finished: with three opened and the
    // current one still being built, the answer is 2.
    return int(record.OpenedEpisodeScenes.size()) - (IsSceneCompleted(record.CurrentEpisodeScene.Or("")) ? 0 : 1);
}

int EpisodeTaskManager::GetRemainingSceneCost(const std::string& sceneUid) {
    int cost = 0;
    for (const auto& task : RemainingTasksOf(sceneUid)) cost += task->StarCost;
    return cost;
}

bool EpisodeTaskManager::UpdateProgressOf(const std::string& sceneUid, const std::string& taskUid) {
    const SceneTasks remaining = RemainingTasksOf(sceneUid);
    const auto task = std::ranges::find(remaining, taskUid, &SceneTaskConfig::Uid);
    // Nothing has been written yet at this point, so a refusal leaves stars and record as they
    // were. Whether the task is open in the present phase is left to the caller.
    if (task == remaining.end() || (*task)->StarCost > _playerManager->StarCount()) return false;
    // The first task of a scene creates its entry here, which is why SceneId is filled in as well.
    auto& progress = _playerManager->Player()->PlayerDO().EpisodeScenesProgress[sceneUid];
    progress.SceneId = sceneUid;
    progress.CompletedTasks.push_back(taskUid);
    _playerManager->SpendStar((*task)->StarCost);
    return true;
}

}  // namespace Zelk
