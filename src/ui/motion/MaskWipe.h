#pragma once

#include "engine/motion/Particles.h"
#include "engine/motion/Tween.h"
#include "engine/ui/CanvasPart.h"

namespace Zelk {

// Uncovers what is below the Mask beside it from the ground up, as if it were built, or takes it away the same way.
//
//     co_await _wipe->PlayIntro().Done();
class MaskWipe : public engine::Component {
public:
    DESCRIBED;
    engine::Tween PlayIntro();
    // Afterwards the mask is off and all shows again, so whoever waits for this switches the object off.
    engine::Tween PlayOutro();

private:
    engine::Mask& ClipRect() const { return *GetComponent<engine::Mask>(); }
    float Height() const { return Owner().Rect()->Size().y; }
    void Begin();
    void End();
    void Uncover(float share);

    float IntroDuration = 1.5f, OutroDuration = 0.4f;
    engine::Curve SpeedEasing{engine::Ease::OutCubic}, SpeedCurve{engine::Ease::Linear};  // of the intro; of the outro
    engine::Asset<engine::Material> EffectMaterial;  // for the children, while it plays
    base::Ref<engine::Particles> IntroVfx, GarbVfx;  // the second rides on the rising edge …
    float GarbVfxOffset = 0;                         // … so many hundredths of the height below it

    std::vector<base::Delegate<>> _restoreMaterials;
    engine::Tween _wipe;
};

}  // namespace Zelk
