/*
 * Draws a booster's button from the data given to Show and keeps a copy, which each click sends
 * on.
 */
#include "hud/BoosterButton.h"

#include "engine/motion/Tween.h"

namespace Zelk {

DESCRIBE(BoosterButton, BASE(engine::Component), FIELD(_button), FIELD(_icon), FIELD(_amount), FIELD(_badge),
         FIELD(_lock), FIELD(_chosen), FIELD(_plus));

void BoosterButton::OnCreate() {
    _button->Clicked.Add(this, [this] { Clicked(_booster); });
}

void BoosterButton::Show(const BoosterViewData& booster) {
    using State = BoosterViewData::State;
    // Worked out before _booster is overwritten. The Uid must match too, so a button that is
    // reused for another, already chosen booster does not punch, nor does showing the same chosen
    // one again.
    const bool isNewlyChosen = booster.IsChosen && !_booster.IsChosen && _booster.Uid == booster.Uid;
    _booster = booster;
    const State state = booster.ItsState;
    _icon->sprite = engine::Asset<engine::Sprite>(booster.Sprite);
    _icon->grey = state == State::Locked ? 1.0f : 0.0f;
    _lock->SetActive(state == State::Locked);
    _plus->SetActive(state == State::Empty);
    _badge->SetActive((state == State::NonEmpty || state == State::Infinite) && !booster.IsChosen);
    _amount->text = state == State::Infinite ? "∞" : std::to_string(booster.Amount);
    _chosen->SetActive(booster.IsChosen);
    if (isNewlyChosen) engine::Tween::PunchScale(Icon(), {0.2f, 0.2f, 0}, 0.35f, 4, 0.5f);
}

}  // namespace Zelk
