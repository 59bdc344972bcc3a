/*
 * Switches the canvas between a given camera and the plain overlay. Both need a Canvas on the same
 * object.
 */
#include "ui/views/PopupManager.h"

namespace Zelk {

DESCRIBE(PopupManager, BASE(engine::Component));

void PopupManager::SetCanvasForPostCard(engine::Camera& camera) {
    auto& canvas = *GetComponent<engine::Canvas>();
    canvas.mode = engine::CanvasMode::Camera;
    canvas.camera = &camera;
}

void PopupManager::ResetCanvasCamera() { GetComponent<engine::Canvas>()->mode = engine::CanvasMode::Overlay; }

}  // namespace Zelk
