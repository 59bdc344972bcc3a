/*
 * Rebuilds a player's scenes as they would stand at a given next level. The record goes back to
 * the default scene; then each turn builds what the stars allow and opens the next scene, until
 * one stays unfinished or none is ready.
 */
#include "config/tables/Map.h"
#include "meta/episodes/EpisodeTaskManager.h"
#include "meta/episodes/EpisodicScenesManager.h"
#include "player/IPlayerManager.h"
#include "player/Journey.h"
#include "player/Player.h"

namespace Zelk {

// Each passed level has brought a star, and all but the last star are spent as far as they reach.
static void BuildScenes(IContext& context, int nextLevel) {
    const auto players = context.Resolve<IPlayerManager>();
    const auto scenes = context.Resolve<EpisodicScenesManager>();
    const auto tasks = context.Resolve<EpisodeTaskManager>();
    if (nextLevel < 2) return;
    auto& record = players->Player()->PlayerDO();
    record.EpisodeScenesProgress.clear();
    record.OpenedEpisodeScenes = {IEpisodicScenesManager::DefaultEpisodicScene};
    record.CurrentEpisodeScene = IEpisodicScenesManager::DefaultEpisodicScene;
    players->SpendStar(players->StarCount());
    // With nextLevel 10, nine levels are passed: eight stars are there for the tasks, and the
    // ninth is added after the loop.
    players->AddStar(nextLevel - 2);
    do {
        const std::string scene = scenes->CurrentScene();
        players->Player()->UpdateLastInteractionTimestamp(EpisodicScenesManager::IntroName + scene, 0);
        for (const auto& task : tasks->GetAvailableTasksToFinishOf(scene)) tasks->UpdateProgressOf(scene, task->Uid);
    } while (scenes->TryOpenNextScene());
    scenes->MarkVisited(scenes->CurrentScene());
    players->AddStar(1);
}
JOURNEY(10, BuildScenes);

}  // namespace Zelk
