#pragma once

#include "base/Async.h"
#include "engine/scene/Component.h"

namespace Zelk {

class EpisodeSceneView;

// The photograph of a scene is the finished scene itself, small and behind a mask, so no picture can get out of date.
class ScenePhoto : public engine::Component {
public:
    DESCRIBED;
    // Stays empty, and logs it, if there is no such scene. The scene leaves the memory when this is switched off.
    base::Async<> Show(std::string sceneUid);

protected:
    void OnDisable() override;

private:
    float _shownWidth = 1140;  // so much of the scene fits in
    base::Ref<EpisodeSceneView> _scene;
    std::string _wanted;
};

}  // namespace Zelk
