#include "engine/app/PlayScript.h"
#include "engine/scene/Scene.h"
#include "meta/episodes/scene/EpisodeSceneView.h"

// Steps for those who paint a scene. "built 3" shows it with its first three tasks done, "build 4" plays the fourth,
// "pins" shows where the buttons stand. They change only the picture, never the player.
namespace Zelk {

namespace {

EpisodeSceneView& ShownScene() {
    if (auto* scene = engine::Scene::Current().FindComponent<EpisodeSceneView>()) return *scene;
    throw base::BadData("no scene is shown");
}

size_t TaskCount(const std::string& number) {
    if (number.size() != 1 || number[0] < '0' || number[0] > '9') throw base::BadData("a scene has 0 to 9 tasks");
    return size_t(number[0] - '0');
}

void ShowPins() {
    for (auto* button : ShownScene().Owner().GetComponentsInChildren<BuildButton>(true)) button->ShowHammer(true, true);
}

const bool sceneSteps = [] {
    using engine::PlayScript;
    PlayScript::Add("built", [](auto&, auto& count) { ShownScene().ShowFirst(TaskCount(count)); });
    PlayScript::Add("build", [](auto&, auto& task) { ShownScene().Build(std::max<size_t>(TaskCount(task), 1) - 1); });
    PlayScript::Add("pins", [](auto&, auto&) { ShowPins(); });
    return true;
}();

}  // namespace

}  // namespace Zelk
