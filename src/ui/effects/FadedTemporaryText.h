#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Label.h"

namespace Zelk {

// A text that only those see who stay for a while: "Tap to continue". In its view it is switched off.
class FadedTemporaryText : public engine::Component {
public:
    DESCRIBED;
    void ShowTextWithDelay();

protected:
    void OnCreate() override { TargetText->color.a = 0; }
    void OnDisable() override;

private:
    base::Ref<engine::Label> TargetText;
    float _showDelay = 3, _fadeInDuration = 0.8f;
    engine::Curve _fadeInCurve{engine::Ease::Linear};
    bool _hideOnDisable = true;
    engine::Tween _fade;
};

}  // namespace Zelk
