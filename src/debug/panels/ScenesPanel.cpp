/*
 * Draws a panel that builds the tasks of episodic scenes up to a chosen point. Two choices, a
 * scene and one of its tasks, set how far to go, and both buttons hand the work to BuildTasks, one
 * scene at a time and in order. It lends the stars, builds, tries to open the next scene and
 * saves.
 */
#include "config/tables/Map.h"
#include "debug/panels/DebugPanelController.h"
#include "meta/episodes/EpisodeTaskManager.h"
#include "meta/episodes/EpisodicScenesManager.h"
#include "player/IPlayerManager.h"

namespace Zelk {

namespace {

// Whatever the player has, the tasks cost nothing.
void BuildTasks(IContext& context, const std::string& sceneUid, size_t count) {
    const auto players = context.Resolve<IPlayerManager>();
    const auto tasks = context.Resolve<EpisodeTaskManager>();
    // Lives to the end of the function, and so past the Save below, to make one save out of the
    // many changes.
    const base::Hold oneSave = players->HoldSaves();
    const SceneTasks all = tasks->GetOrCreateConfigsOf(sceneUid);
    // The count is cut to the tasks there are, so SIZE_MAX stands for all of them.
    for (size_t i = 0; i < std::min(count, all.size()); i++) {
        // The stars must be there before the task is tried. With 5 in hand and a cost of 3, the
        // player has 8 for a moment and 5 again afterwards, whether the task or the line below
        // takes the 3.
        players->AddStar(all[i]->StarCost);
        if (!tasks->UpdateProgressOf(sceneUid, all[i]->Uid)) players->SpendStar(all[i]->StarCost);  // it stands already
    }
    context.Resolve<EpisodicScenesManager>()->TryOpenNextScene();
    players->Save();
}

void ShowScenesPanel(DebugPanelController& panel) {
    IContext& context = panel.Services();
    const auto scenes = panel.Service<EpisodicScenesManager>();
    const auto tasks = panel.Service<EpisodeTaskManager>();
    std::vector<std::string> sceneUids, taskUids;
    for (const auto& scene : scenes->OrderedScenes()) sceneUids.push_back(scene->Uid);
    panel.Row("Being built").Value([scenes] { return scenes->CurrentScene(); });

    const int scene = panel.Row("Scene").Choice(sceneUids);
    if (scene < 0) return;
    panel.Row().Button("Complete scenes up to this", [&context, sceneUids, scene] {
        // Starts from the first scene, because each round ends by trying to open the one after it.
        for (int i = 0; i <= scene; i++) BuildTasks(context, sceneUids[size_t(i)], SIZE_MAX);
    });

    // Called like its scene, so that another scene begins with its first task again.
    const std::string& sceneUid = sceneUids[size_t(scene)];
    const auto built = tasks->GetProgressOf(sceneUid);
    for (const auto& task : tasks->GetOrCreateConfigsOf(sceneUid)) {
        // The mark is for the eye only, as the button goes by the position of the task and not by
        // this text.
        taskUids.push_back(task->Uid + (std::ranges::count(built, task->Uid) > 0 ? " (built)" : ""));
    }
    const int task = panel.Row("Task in " + sceneUid).Choice(taskUids);
    panel.Row().Button("Complete tasks up to this", [&context, sceneUids, scene, task] {
        for (int i = 0; i < scene; i++) BuildTasks(context, sceneUids[size_t(i)], SIZE_MAX);
        // Turns a position into a count: the third task, at 2, gives 3. With no task chosen, -1
        // gives 0, and this scene gets no new tasks.
        BuildTasks(context, sceneUids[size_t(scene)], size_t(task + 1));
    });
}

}  // namespace

DEBUG_PANEL("scenes", ShowScenesPanel);

}  // namespace Zelk
