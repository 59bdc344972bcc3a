/*
 * Checks the tables of scenes and scene tasks for content that would halt a player's progress, and
 * for names without a text, view or sprite. CheckScenes is registered as a content rule; it goes
 * through the scenes one by one and hands each with its tasks to CheckTasksOf, which has the
 * building played through in EndsWithItsLastTask. A second pass, over the tasks of all scenes,
 * weighs their stars against the number of levels.
 */
#include "config/SceneRules.h"
#include "config/rules/TablesCheck.h"
#include "config/tables/Map.h"
#include "config/tables/System.h"

#include <algorithm>

namespace Zelk {

namespace {

// Whether building all that opens, again and again, builds them all, and the photograph last.
bool EndsWithItsLastTask(const SceneTasks& tasks) {
    const auto groups = SceneRules::GroupTasksByDependencies(tasks);
    SceneRules::Uids built;
    // Each round builds one open task or gives up, so the loop ends. With three tasks the
    // photograph fails if it is open while none or one is built (1 + 1 < 3), and passes once two
    // are (2 + 1 = 3).
    while (built.size() < tasks.size()) {
        const auto open = SceneRules::GetUnlockedTasksFromDependencyGroups(groups, built);
        const bool isPhotoOpen = std::ranges::count(open, tasks.back()->Uid) > 0;
        if (open.empty() || (isPhotoOpen && built.size() + 1 < tasks.size())) return false;
        built.push_back(open.front());
    }
    return true;
}

void CheckTasksOf(const ScenesConfig& scene, const SceneTasks& tasks, RowCheck& row) {
    row.Need(!tasks.empty() && tasks.size() <= 9, "Uid", "needs one to nine tasks in SceneTaskConfig");
    // The checks below read tasks[0], so an empty list has to stop here.
    if (tasks.empty()) return;
    for (size_t i = 0; i < tasks.size(); i++) {
        row.Need(tasks[i]->Uid == scene.Uid + "_" + std::to_string(i + 1), "Uid",
                 "numbers its tasks from 1, without gaps");
    }
    row.Need(tasks[0]->Dependencies.empty() && tasks[0]->StarCost == 1, "Uid", "begins with a free task of one star");
    row.Need(EndsWithItsLastTask(tasks), "Uid", "has a task that never opens, or a photograph that comes too early");
}

void CheckScenes(TablesCheck& check) {
    const auto scenes = check.Tables().Get<ScenesConfig>();
    const auto allTasks = check.Tables().Get<SceneTaskConfig>();
    check.Refers<ScenesConfig>({{"Name", Named::Text},
                                {"CountryName", Named::Text},
                                {"SceneName", Named::Text},
                                {"SubTitle", Named::Text},
                                {"UniqueInfo", Named::Text}});
    check.Refers<SceneTaskConfig>({{"DizorSpeech", Named::Text},
                                   {"RuveduSpeech", Named::Text},
                                   {"DizorIntroSpeech", Named::Text},
                                   {"RuveduIntroSpeech", Named::Text}});

    check.Each<ScenesConfig>([&](const ScenesConfig& scene, RowCheck& row) {
        // An underscore divides the scene from the number in a task's uid, as in paris_3, so the
        // scene's own uid must be without one.
        row.Need(scene.Uid.find('_') == std::string::npos, "Uid", "has an underscore");
        row.NeedUnique(std::to_string(scene.UiOrder), "UiOrder");
        // Comparing the two answers works both ways: airport must have 0, and no other scene may
        // have it.
        row.Need((scene.UiOrder == 0) == (scene.Uid == "airport"), "UiOrder", "every player begins in airport");
        row.Need(scene.UiOrder == 0 || !scene.Dependencies.empty(), "Dependencies", "would open at once");
        // The repair of saves takes the last task of these two back while they are the current scene.
        const bool isLast = scene.UiOrder + 1 == int(scenes.size());
        row.Need(!isLast || (scene.Uid != "airport" && scene.Uid != "paris"), "UiOrder", "must not be the last scene");
        for (const auto& list : scene.Dependencies) {
            for (const std::string& task : list) row.Names(Named::RowOf<SceneTaskConfig>, task, "Dependencies");
        }
        for (const char* view : {"_scene", "_LevelBackgroundPrefab"})
            row.Names(Named::View, "places/" + scene.Uid + view, "Uid");
        for (const char* sprite : {"_icon", "_FlagSprite"}) row.Names(Named::Sprite, scene.Uid + sprite, "Uid");
        CheckTasksOf(scene, SceneRules::TasksOf(scene.Uid, allTasks), row);
    });
    // A passed level pays no second star.
    const auto system = check.Tables().TryGetDefaultFromDictionary<SystemConfig>();
    // The total runs on from row to row in the pass below. With 100 levels and tasks of 60 and 50
    // stars it falls to 40 and then to -10, so the second row is reported. Without a system row
    // this check is skipped.
    int starsLeft = system ? system->MaxProgressionLevel : 0;
    check.Each<SceneTaskConfig>([&](const SceneTaskConfig& task, RowCheck& row) {
        starsLeft -= task.StarCost;
        row.Need(!system || starsLeft >= 0, "StarCost", "all tasks together cost more stars than there are levels");
        row.Need(scenes.Get(SceneRules::SceneOf(task.Uid)) != nullptr, "Uid", "belongs to no scene");
        row.Need(task.StarCost >= 0, "StarCost", "is below 0");
    });
}
CONTENT_RULE(CheckScenes);

}  // namespace

}  // namespace Zelk
