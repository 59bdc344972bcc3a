/*
 * Moves a speaker's holder in and out, by sliding it or by playing animator clips, and works out
 * where his bubble points. Show and Hide both go through Move, which keeps the running motion in
 * _motion. FinishMotion takes that motion to its end, while Reset drops it and hides the holder.
 */
#include "hud/dialogs/NarrativeCharacterWidget.h"

namespace Zelk {

DESCRIBE(NarrativeCharacterWidget, BASE(engine::Component), FIELD(_messagePositionTarget), FIELD(_animationType),
         FIELD(_hiddenPosition), FIELD(_shownPosition), FIELD(_showDuration), FIELD(_hideDuration),
         FIELD(_showAnimCurve), FIELD(_hideAnimCurve), FIELD(_animator), FIELD(_speechBubbleType),
         FIELD(_speechBubbleColorPalette));
DESCRIBE(DialogCharacterAnchorOverride, BASE(engine::Component), FIELD(Height), FIELD(HorizontalOffest));

base::Async<> NarrativeCharacterWidget::Show() {
    Reset();
    const bool slides = _animationType == NarrativeCharacterAnimationType::Tween;
    // A clip does its own moving, so then the holder starts where it is to stand.
    Owner().SetLocalPosition(slides ? _hiddenPosition : _shownPosition);
    Owner().SetActive(true);
    return Move("Show", _shownPosition, _showDuration, _showAnimCurve);
}

base::Async<> NarrativeCharacterWidget::Hide() {
    // An entrance still under way is finished first, so that the way out starts from the shown
    // place.
    FinishMotion();
    const auto gone = Move("Hide", _hiddenPosition, _hideDuration, _hideAnimCurve);
    _motion.OnComplete(this, [this] { Owner().SetActive(false); });
    return gone;
}

// A tween keeps the time for a clip as well, so that both kinds end, and are cut short, in the same way.
base::Async<> NarrativeCharacterWidget::Move(const char* state, engine::Vec2 to, float seconds,
                                             const engine::Curve& curve) {
    if (_animationType == NarrativeCharacterAnimationType::Tween) {
        _motion = engine::Tween::MoveLocal(Owner(), to, seconds).SetEase(curve);
    } else {
        // The clips last a second, so 0.5 seconds needs a speed of 2. The lower bound keeps a
        // duration of zero from dividing by zero.
        _animator->speed = 1 / std::max(seconds, 0.01f);
        _animator->Play(state);
        _animator->Evaluate();
        _motion = engine::Tween::Wait(seconds).SetOwner(this).OnComplete(this, [this] {
            _animator->speed = 1;
            _animator->Play("Idle");
        });
    }
    return _motion.Done();
}

void NarrativeCharacterWidget::FinishMotion() { _motion.Kill(true); }

void NarrativeCharacterWidget::Reset() {
    _motion.Kill();
    Owner().SetActive(false);
}

engine::Vec2 NarrativeCharacterWidget::MessagePosition() const {
    // An override under the holder wins over the usual target. Either offset follows the holder's
    // scale: a height of 200 at scale 0.5 adds 100 to the shown position.
    if (const auto* own = GetComponentInChildren<DialogCharacterAnchorOverride>()) {
        return _shownPosition + engine::Vec2{own->HorizontalOffest, own->Height} * Owner().LocalScale().Xy();
    }
    return _shownPosition + _messagePositionTarget->LocalPosition().Xy() * Owner().LocalScale().Xy();
}

}  // namespace Zelk
