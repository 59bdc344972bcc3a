#pragma once

#include "engine/ui/Canvas.h"

namespace Zelk {

// A canvas between screens and curtains, for what pops up without being a modal.
class PopupManager : public engine::Component {
public:
    DESCRIBED;
    engine::SceneObject& GetRootTransform() const { return Owner(); }
    engine::Vec2 GetCanvasScalerResolution() const { return {1080, 1920}; }

    // While a postcard is shown the canvas is seen through that camera, so that the world may stand in front of it.
    void SetCanvasForPostCard(engine::Camera& camera);
    void ResetCanvasCamera();
};

}  // namespace Zelk
