/*
 * Wipes by moving the insets of a mask with a tween, while the children may be drawn with a
 * borrowed material. Both plays start in Begin, which kills the tween before, gives back materials
 * still on loan and lends anew, and both end in End. The list of restoring calls is the only
 * record of the children's own materials.
 */
#include "ui/motion/MaskWipe.h"

#include "engine/motion/Skeleton.h"
#include "engine/ui/Image.h"
#include "ui/motion/ParticleControllers.h"

namespace Zelk {

DESCRIBE(MaskWipe, BASE(engine::Component), FIELD(IntroDuration), FIELD(OutroDuration), FIELD(SpeedEasing),
         FIELD(SpeedCurve), FIELD(EffectMaterial), FIELD(IntroVfx), FIELD(GarbVfx), FIELD(GarbVfxOffset));

engine::Tween MaskWipe::PlayIntro() {
    Begin();
    for (const auto& particles : {IntroVfx, GarbVfx}) {
        if (particles) Replay(*particles);
    }
    _wipe = engine::Tween::Value(this, 0.0f, 1.0f, IntroDuration, [this](float share) { Uncover(share); });
    return _wipe.SetEase(SpeedEasing).OnComplete(this, &MaskWipe::End);
}

// The edge goes twice the height, so that what sticks out above the rectangle comes too.
void MaskWipe::Uncover(float share) {
    // At a height of 200 the top inset runs from 200 over 0 at half the share to -200.
    const float covered = (1 - 2 * share) * Height();
    ClipRect().inset.y = 0;
    ClipRect().inset.w = covered;
    if (!GarbVfx) return;
    // Once the inset is below 0 the particles stay at the top, less their offset.
    const float edge = Owner().Rect()->Rect().Max().y - std::max(covered, 0.0f) - Height() * GarbVfxOffset / 100;
    engine::Vec3 place = GarbVfx->Owner().Position();
    place.y = Owner().ToWorld().Point({0, edge}).y;
    GarbVfx->Owner().SetPosition(place);
}

engine::Tween MaskWipe::PlayOutro() {
    Begin();
    _wipe = engine::Tween::Value(this, 0.0f, 1.0f, OutroDuration, [this](float share) {
        // The bottom inset rises from -Height() to Height(), so nothing is cut before the curve
        // passes one half.
        ClipRect().inset.y = (2 * SpeedCurve.At(share) - 1) * Height();
        ClipRect().inset.w = 0;
    });
    return _wipe.OnComplete(this, [this] {
        End();
        ClipRect().inset = {};
        ClipRect().SetEnabled(false);
    });
}

void MaskWipe::Begin() {
    _wipe.Kill();
    // After a play cut short the children still wear EffectMaterial, which would otherwise be
    // noted as their own.
    End();
    ClipRect().SetEnabled(true);
    if (!EffectMaterial) return;
    const auto lend = [this](auto* drawn) {
        if (!drawn) return false;
        const auto own = std::exchange(drawn->material, EffectMaterial);
        _restoreMaterials.emplace_back(drawn, [drawn, own] { drawn->material = own; });
        return true;
    };
    for (const engine::SceneObject* child : Owner().Children()) {
        // An Image gets the material only where the child has no Skeleton.
        if (!lend(child->GetComponent<engine::Skeleton>())) lend(child->GetComponent<engine::Image>());
    }
}

void MaskWipe::End() {
    // The list is emptied first, so a second End does nothing.
    for (const auto& restore : std::exchange(_restoreMaterials, {})) restore();
}

}  // namespace Zelk
