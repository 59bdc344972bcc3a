#pragma once

#include "config/ConfigDict.h"

#include <vector>

namespace Zelk {

struct ScenesConfig;
struct SceneTaskConfig;

using SceneTasks = std::vector<std::shared_ptr<const SceneTaskConfig>>;

// How the rows of scenes and their tasks hang together. The game, the repair of saves and the content check all ask
// here.
namespace SceneRules {

using Uids = std::vector<std::string>;

// Tasks that open together, once all of Dependencies are completed.
struct DependencyGroup {
    Uids Dependencies, TaskGroup;
};

// What stands before the first underscore.
std::string_view SceneOf(std::string_view taskUid);
// In the table's order. They must stand next to each other there.
SceneTasks TasksOf(std::string_view sceneUid, const ConfigDict<SceneTaskConfig>& tasks);
// Each of a task's lists puts it into the first group that waits for all of that list, and perhaps for more.
std::vector<DependencyGroup> GroupTasksByDependencies(const SceneTasks& tasks);
// Those that are open and not completed, each once.
Uids GetUnlockedTasksFromDependencyGroups(const std::vector<DependencyGroup>& groups, const Uids& completedTasks);
// A scene waits for all of its lists, where a task waits for any one. The completed tasks are those of all scenes.
bool IsReadyToOpen(std::string_view sceneUid, const Uids& openedScenes, const ConfigDict<ScenesConfig>& scenes,
                   const Uids& completedTasks);

}  // namespace SceneRules

}  // namespace Zelk
