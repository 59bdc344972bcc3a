/*
 * Keeps an on/off state and shows it by a track, a sliding knob or a scaling mark. A click flips
 * the state, animates it and tells listeners, while SetIsOn changes it silently and at once. Both
 * go through Show, which ends the previous motion first, so that quick clicks do not leave two
 * motions pulling at the same object.
 */
#include "ui/widgets/choices/Toggle.h"

namespace Zelk {

DESCRIBE(Toggle, BASE(engine::Component), FIELD(_isOn), FIELD(_track), FIELD(_on), FIELD(_off), FIELD(_knob),
         FIELD(_mark), FIELD(_knobWay));

void Toggle::OnCreate() {
    GetComponent<engine::Button>()->Clicked.Add(this, &Toggle::OnClicked);
    Show(0);
}

void Toggle::SetIsOn(bool isOn) {
    if (std::exchange(_isOn, isOn) != isOn) Show(0);
}

void Toggle::OnClicked() {
    _isOn = !_isOn;
    Show(0.22f);
    Switched.Guarded(_isOn);
}

void Toggle::Show(float seconds) {
    using engine::Tween;
    _motion.Kill();
    if (_track) _track->sprite = _isOn ? _on : _off;
    if (_knob) {
        _motion =
            Tween::MoveAnchored(*_knob, {_isOn ? _knobWay : -_knobWay, _knob->Rect()->AnchoredPosition().y}, seconds);
    } else if (_mark) {
        _motion = Tween::Scale(*_mark, _isOn ? 1.0f : 0.0f, seconds);
    }
    // OutBack overshoots, which would take a vanishing mark below scale 0, so that case gets an
    // ease without overshoot.
    _motion.SetEase(_knob || _isOn ? engine::Ease::OutBack : engine::Ease::OutQuad).SetRealTime();
    // Finishes the motion on the spot instead of leaving it to the next frame.
    if (seconds == 0) _motion.Kill(true);
}

}  // namespace Zelk
