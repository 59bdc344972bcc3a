/*
 * Passes a request to show or hide on to the animator, then looks each frame whether the motion
 * has set the field for its end, and only then calls the object visible or hidden.
 */
#include "ui/views/AnimatorShowable.h"

namespace Zelk {

using enum VisibilityState;

DESCRIBE(AnimatorShowable, BASE(engine::Component), FIELD(animIsVisible), FIELD(animIsHidden));

void AnimatorShowable::Turn(bool shown, bool immediately) {
    auto& animator = *GetComponent<engine::Animator>();
    animator.SetBool("Show", shown);
    if (immediately) animator.Play(shown ? "Visible" : "Hidden");
    _visibility = shown ? (immediately ? Visible : TurningVisible) : (immediately ? Hidden : TurningHidden);
}

void AnimatorShowable::OnLateUpdate() {
    // Each field counts only in its own direction, so one still set from the former motion does
    // not end this one.
    if (_visibility == TurningHidden && animIsHidden) _visibility = Hidden;
    if (_visibility == TurningVisible && animIsVisible) _visibility = Visible;
}

}  // namespace Zelk
