#pragma once

#include "engine/ui/Label.h"
#include "ui/layout/Fitters.h"

namespace Zelk {

// Asks its layout for the room that a label wants, but for no more than this. -1: no limit.
class LayoutMaxSize : public Fitter {
public:
    DESCRIBED;
    void Handle() override;

private:
    base::Ref<engine::Label> _label;  // none: it asks for the limit
    float maxWidth = -1, maxHeight = -1;
};

// Scales what was drawn for one width to that of its parent, less a margin on either side.
class ScaleBasedFitter : public Fitter {
public:
    DESCRIBED;
    void Handle() override;

private:
    float _desiredWidth = 560, _offsetX = 10;
};

// Larger on a screen that is narrower than the one it was drawn for, smaller on a wider one, within limits.
class ResolutionScaler : public Fitter {
public:
    DESCRIBED;
    void Handle() override;

private:
    int _screenOptimalWidth = 1080, _screenOptimalHeight = 1920;
    float _minimumScaleFactor = 1, _maximumScaleFactor = 1;
};

// A bubble that stands elsewhere on a wide screen has another tip there.
class SpeechBubbleTipOrientation : public Fitter {
public:
    DESCRIBED;
    void Handle() override;

private:
    float _rationThreshold = 0.7f;  // width ÷ height
    std::vector<base::Ref<engine::SceneObject>> _initialTip, _rotatedTip;
};

// For a clip to call: grows or shrinks something by a factor that depends on the screen's shape.
class ScaleCorrection : public engine::Component {
public:
    DESCRIBED;
    void StartCorrection();

private:
    base::Ref<engine::SceneObject> _transformToCorrect;
    float _duration = 0.3f;
    engine::Curve _scaleCorrectionCurve{engine::Ease::Linear}, _aspectRatioToScaleCorrection;
};

}  // namespace Zelk
