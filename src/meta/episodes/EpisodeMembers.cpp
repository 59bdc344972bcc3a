// What expressions know as "episodes".
#include "logic/bindings/BoundMember.h"
#include "meta/episodes/EpisodeTaskManager.h"

namespace Zelk {

BOUND_MEMBER("episodes:IsSceneCompleted", &IEpisodeTaskManager::IsSceneCompleted);
BOUND_MEMBER("episodes:GetCompletedScenesCount", &IEpisodeTaskManager::GetCompletedScenesCount);
BOUND_MEMBER("episodes:GetRemainingSceneCost", &IEpisodeTaskManager::GetRemainingSceneCost);
BOUND_MEMBER("episodes:UpdateProgressOf", [](EpisodeTaskManager& tasks, const std::string& scene,
                                             const std::string& task) { tasks.UpdateProgressOf(scene, task); });
// Groups are worked out whenever they are asked for.
BOUND_MEMBER("episodes:CacheGroupsOfSameDependencies", [](IEpisodeTaskManager&, std::string_view) {});

}  // namespace Zelk
