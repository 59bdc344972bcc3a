#pragma once

#include "base/Enum.h"
#include "engine/motion/Animator.h"

namespace Zelk {

ENUM(VisibilityState, Hidden, TurningHidden, Visible, TurningVisible);

// Comes and goes by the Animator beside it, and knows how far that is. The motion has the states "Hidden" and
// "Visible", goes between them by the parameter "Show", and sets the two fields below when it is there.
class AnimatorShowable : public engine::Component {
public:
    DESCRIBED;
    bool animIsVisible = false, animIsHidden = false;

    void Show(bool immediately = false) { Turn(true, immediately); }
    void Hide(bool immediately = false) { Turn(false, immediately); }
    VisibilityState GetVisibility() const { return _visibility; }
    bool IsVisible() const { return _visibility == VisibilityState::Visible; }
    bool IsHidden() const { return _visibility == VisibilityState::Hidden; }

protected:
    void OnLateUpdate() override;

private:
    void Turn(bool shown, bool immediately);

    VisibilityState _visibility = VisibilityState::Hidden;
};

}  // namespace Zelk
