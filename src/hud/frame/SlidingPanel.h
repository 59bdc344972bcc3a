#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

namespace Zelk {

// Slides its object in from beyond the edge and out again, and lets it take touches only while it is shown. It begins
// hidden, and what is hidden is switched off.
class SlidingPanel : public engine::Component {
public:
    DESCRIBED;

    void SetShown(bool shown);  // may be said in every frame
    bool IsShown() const { return _isShown; }
    bool IsAtRest() const { return _isShown && !_slide.IsActive(); }

private:
    engine::Vec2 _away{0, 300};  // from its place in the view
    float _delay = 0;

    std::optional<engine::Vec2> _home;
    engine::Tween _slide;
    bool _isShown = false;
};

}  // namespace Zelk
