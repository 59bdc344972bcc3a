/*
 * Works out from lists of dependencies which tasks are open and which scenes may be opened.
 * TasksOf picks the rows of a scene, GroupTasksByDependencies sorts them into groups, and
 * GetUnlockedTasksFromDependencyGroups holds the groups against the completed tasks. IsReadyToOpen
 * needs no groups and reads the scene's own lists. Nothing is kept between calls.
 */
#include "config/SceneRules.h"

#include "config/tables/Map.h"

#include <algorithm>

namespace Zelk::SceneRules {

namespace {

bool Has(const Uids& uids, std::string_view uid) { return std::ranges::find(uids, uid) != uids.end(); }

// True for an empty wanted list, which is why a group without dependencies is open from the start.
bool HasAll(const Uids& uids, const Uids& wanted) {
    return std::ranges::all_of(wanted, [&](const std::string& uid) { return Has(uids, uid); });
}

void FindAndAddToGroup(const std::string& taskUid, const Uids& dependencies, std::vector<DependencyGroup>& groups) {
    for (DependencyGroup& group : groups) {
        // The order of the groups counts: after a group for {a, b}, a task that waits for {a}
        // joins it and opens only with b. The other way round, {a, b} does not fit into {a} and
        // gets a group of its own.
        if (HasAll(group.Dependencies, dependencies)) return group.TaskGroup.push_back(taskUid);
    }
    groups.push_back({dependencies, {taskUid}});
}

}  // namespace

// "park_bench" gives "park"; without an underscore the whole uid comes back. The result points
// into taskUid and must not outlive its text.
std::string_view SceneOf(std::string_view taskUid) { return taskUid.substr(0, taskUid.find('_')); }

SceneTasks TasksOf(std::string_view sceneUid, const ConfigDict<SceneTaskConfig>& tasks) {
    SceneTasks found;
    for (const auto& [uid, task] : tasks) {
        if (SceneOf(uid) == sceneUid) {
            found.push_back(task);
        } else if (!found.empty()) {
            // The scene's run of rows has ended, so the rest of the table is not looked at.
            break;
        }
    }
    return found;
}

std::vector<DependencyGroup> GroupTasksByDependencies(const SceneTasks& tasks) {
    std::vector<DependencyGroup> groups;
    for (const auto& task : tasks) {
        if (task->Dependencies.empty()) FindAndAddToGroup(task->Uid, {}, groups);
        for (const auto& list : task->Dependencies) FindAndAddToGroup(task->Uid, list, groups);
    }
    return groups;
}

Uids GetUnlockedTasksFromDependencyGroups(const std::vector<DependencyGroup>& groups, const Uids& completedTasks) {
    Uids unlocked;
    for (const DependencyGroup& group : groups) {
        if (!HasAll(completedTasks, group.Dependencies)) continue;
        for (const std::string& uid : group.TaskGroup) {
            // A task with several lists may stand in several groups. One completed group is enough
            // to open it, and the second check keeps it from being listed again.
            if (!Has(completedTasks, uid) && !Has(unlocked, uid)) unlocked.push_back(uid);
        }
    }
    return unlocked;
}

bool IsReadyToOpen(std::string_view sceneUid, const Uids& openedScenes, const ConfigDict<ScenesConfig>& scenes,
                   const Uids& completedTasks) {
    const auto scene = scenes.Get(sceneUid);
    // An unknown scene is never ready, nor is one already opened. A known one without lists is
    // ready at once.
    if (!scene || Has(openedScenes, sceneUid)) return false;
    return std::ranges::all_of(scene->Dependencies, [&](auto& list) { return HasAll(completedTasks, list); });
}

}  // namespace Zelk::SceneRules
