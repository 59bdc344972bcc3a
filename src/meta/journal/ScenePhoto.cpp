/*
 * Places a live, scaled copy of a scene inside the owner's frame. Show loads the template,
 * instantiates it under the owner and fits it to the width. _wanted links the two methods: a later
 * Show or OnDisable changes it, and a load that ends after that is dropped.
 */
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
    // The wait above may be long, so the wish is compared again before anything is instantiated.
    if (_wanted != sceneUid) co_return;
    if (!view) co_return BDebug::LogError(LogCat::Resources, "Failed to load snapshot for episode {}", sceneUid);
    engine::SceneObject& picture = view->Instantiate(&Owner());
    if (const auto former = std::exchange(_scene, picture.GetComponent<EpisodeSceneView>())) former->Dismiss();
    _scene->ShowFinished();
    const float scale = Owner().Rect()->Size().x / _shownWidth;
    picture.SetLocalScale({scale, scale, 1});
    // The offset is scaled like the picture: at scale 0.5 a centre of (100, 40) gives (-50, -20),
    // which brings that point to the anchor.
    picture.Rect()->SetAnchoredPosition(_scene->PhotoCentre * -scale);
}

void ScenePhoto::OnDisable() {
    _wanted.clear();
    if (const auto shown = std::exchange(_scene, nullptr)) shown->Dismiss();
}

}  // namespace Zelk
