/*
 * Steps effects each frame and routes their drawing. In the world an effect draws through
 * Drawable; under a Canvas that path draws nothing, and a CanvasPlace on the same object draws it
 * during the canvas pass instead. Settle decides which applies and runs again when the scene's
 * revision has changed.
 */
#include "engine/motion/Effect.h"

#include "base/Clock.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"

namespace engine {

DESCRIBE(Effect, BASE(Drawable), FIELD(color), FIELD(material), FIELD(realTime), FIELD(behind));
DESCRIBE(CanvasPlace, BASE(CanvasPart));
DESCRIBE(CanvasPlaceBehind, BASE(CanvasPlace));

void Effect::Join() {
    Drawable::Join();
    Settle();
    _isPlaced = !_onCanvas;
}

// Finds out whether it stands on a canvas.
void Effect::Settle() {
    _revision = Scene::Current().Revision();
    _onCanvas = GetComponentInParent<Canvas>();
    if (!_onCanvas) return;
    for (auto& component : Owner().Components()) {
        // The cast also finds a CanvasPlaceBehind, so IsBehind has to tell the two kinds apart.
        auto* place = dynamic_cast<CanvasPlace*>(component.get());
        if (place && place->IsBehind() == behind) return;
    }
    if (behind) {
        Owner().AddComponent<CanvasPlaceBehind>();
    } else {
        Owner().AddComponent<CanvasPlace>();
    }
}

void Effect::OnLateUpdate() {
    if (_revision != Scene::Current().Revision()) Settle();
    // On a canvas _isPlaced starts as false, so the first call only sets it and stepping begins
    // with the next.
    if (std::exchange(_isPlaced, true)) Step(realTime ? base::Clock::RealDelta() : base::Clock::Delta());
}

void Effect::Draw(Renderer& renderer) {
    if (!_onCanvas) DrawWithin(renderer, 1, 0);
}

void Effect::DrawWithin(Renderer& renderer, float opacity, float grey) {
    if (color.a <= 0) return;
    DrawStyle style;
    style.material = material.Get();
    style.opacity = opacity;
    style.grey = grey;
    Draw(renderer, style);
}

bool CanvasPlace::Enter(CanvasPass& pass) {
    if (!pass.renderer || pass.opacity <= 0) return true;
    for (size_t i = 0; i < Owner().Components().size(); i++) {
        auto* effect = dynamic_cast<Effect*>(Owner().Components()[i].get());
        // Effects of the other layer are left to the other kind of place.
        if (!effect || !effect->IsActive() || effect->behind != IsBehind()) continue;
        effect->DrawWithin(*pass.renderer, pass.opacity, pass.grey);
    }
    return true;
}

}  // namespace engine
