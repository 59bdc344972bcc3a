/*
 * Draws one booster from a BoosterViewData and reports taps with the data last drawn. Show maps
 * the state to the lock, plus, free and badge objects and keeps the data for the next call to
 * compare with. The pulse is separate: Hint and StopHint touch only the body's scale and the glow.
 */
#include "level/hud/BoostButton.h"

namespace Zelk {

using engine::Tween;

DESCRIBE(BoostButton, BASE(engine::Component), FIELD(_button), FIELD(_icon), FIELD(_amount), FIELD(_body),
         FIELD(_badge), FIELD(_lock), FIELD(_chosen), FIELD(_plus), FIELD(_free), FIELD(_glow), FIELD(_infiniteTimer));

void BoostButton::OnCreate() {
    _button->Clicked.Add(this, [this] {
        Clicked(BoosterViewData(_booster));  // whoever hears it may change that
    });
}

void BoostButton::Show(const BoosterViewData& booster) {
    using State = BoosterViewData::State;
    // Compared before `_booster` is overwritten. The Uid must match, so a button that is given
    // another booster, already chosen, does not jump.
    const bool isNewlyChosen = booster.IsChosen && !_booster.IsChosen && _booster.Uid == booster.Uid;
    _booster = booster;
    const State state = booster.ItsState;
    _icon->sprite = engine::Asset<engine::Sprite>(booster.Sprite);
    _icon->grey = state == State::Locked ? 1.0f : 0.0f;
    _icon->color.a = state == State::Locked ? 0.45f : 1.0f;
    _lock->SetActive(state == State::Locked);
    _plus->SetActive(state == State::Empty);
    _free->SetActive(state == State::Free);
    _badge->SetActive(state == State::NonEmpty || state == State::Infinite);
    _amount->text = state == State::Infinite ? "∞" : std::to_string(booster.Amount);
    _infiniteTimer->Owner().SetActive(booster.SecondsLeft > 0);
    if (booster.SecondsLeft > 0) _infiniteTimer->SetupTime(booster.SecondsLeft);
    _chosen->SetActive(booster.IsChosen);
    if (isNewlyChosen) Tween::PunchScale(_icon->Owner(), {0.25f, 0.25f, 0}, 0.35f, 4, 0.5f);
}

void BoostButton::Hint(float cycleTime, int cyclesCount) {
    StopHint();
    _glow->SetActive(true);
    // One cycle is two loops, up and back: 3 cycles of 1 s are 6 loops of 0.5 s.
    _hinting = Tween::Scale(*_body, 1.1f, cycleTime / 2)
                   .SetEase(engine::Ease::InOutQuad)
                   .SetLoops(2 * cyclesCount, Tween::Loop::Yoyo)
                   .OnComplete(this, &BoostButton::StopHint);
}

void BoostButton::StopHint() {
    // This may come in mid-pulse, so the scale is set back by hand.
    _hinting.Kill();
    _body->SetLocalScale({1, 1, 1});
    _glow->SetActive(false);
}

}  // namespace Zelk
