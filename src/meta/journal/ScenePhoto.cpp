#include "meta/journal/ScenePhoto.h"

#include "core/log/BDebug.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"
#include "engine/ui/RectTransform.h"
#include "meta/episodes/scene/EpisodeSceneView.h"

namespace Zelk {

DESCRIBE(ScenePhoto, BASE(engine::Component), FIELD(_shownWidth));

base::Async<> ScenePhoto::Show(std::string sceneUid) {
    _wanted = sceneUid;
    engine::Asset<engine::Template> view;
    try {
        view = co_await engine::Assets::Load<engine::Template>("places/" + sceneUid + "_scene");
    } catch (const base::Unavailable&) {
        co_return;  // the frame stays empty until the scene can be fetched
    }
    if (_wanted != sceneUid) co_return;
    if (!view) co_return BDebug::LogError(LogCat::Resources, "Failed to load snapshot for episode {}", sceneUid);
    if (_scene) _scene->Destroy();
    _scene = &view->Instantiate(&Owner());
    auto& scene = *_scene->GetComponent<EpisodeSceneView>();
    scene.ShowFinished();
    const float scale = Owner().Rect()->Size().x / _shownWidth;
    _scene->SetLocalScale({scale, scale, 1});
    _scene->Rect()->SetAnchoredPosition(scene.PhotoCentre * -scale);
}

void ScenePhoto::OnDisable() {
    _wanted.clear();
    if (_scene) _scene->Destroy();
}

}  // namespace Zelk
