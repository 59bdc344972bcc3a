#pragma once

#include "base/Async.h"
#include "ui/widgets/lines/UILineRenderer.h"

namespace Zelk {

// Lets a line unfold from its first point, throbbing, and then the next one of a chain.
class UILineRendererAnimator : public engine::Component {
public:
    DESCRIBED;

    // `timeFraction`: this line's share of the time that the whole chain takes.
    void Init(UILineRenderer& line, float timeFraction);
    // That one waits for its turn: in dashes, or unseen if this line is one of dashes itself.
    void SetNext(UILineRendererAnimator& next);
    // Ends with the last line of the chain.
    base::Async<> Play();

protected:
    void OnEnable() override;

private:
    base::Async<> PlayNext();
    base::Async<> PlayFillingAnimations(bool useStartDelay);
    base::Async<> PlayPulsationAnimation();
    engine::SceneObject& AddDashesBehind();

    float _startDelay = 2, _timeToFill = 1.5f;
    base::Ref<UILineRenderer> _uiLineRenderer;
    base::Ref<UILineRendererAnimator> _next;
    float _timeFraction = 1;
    bool _keepDisabled = false, _originalLineList = false;
};

}  // namespace Zelk
