/*
 * Shows the moves left and makes the number beat when few remain. Setup is the one place that
 * starts the beat; StopAnimation ends it and puts the scale back, and both Setup and
 * AnimateNewMoves go through it. Counting up is left to the number, whose Stepped event brings a
 * tick and a small punch.
 */
#include "level/hud/TurnsPanelController.h"

#include "ui/audio/AudioProxy.h"

#include <algorithm>

namespace Zelk {

using engine::Tween;

DESCRIBE(TurnsPanelController, BASE(engine::Component), FIELD(_number), FIELD(_warning), FIELD(_beating),
         FIELD(_hitParticleSystem), FIELD(_animTurnsThreshold), FIELD(_setAnimateDuration));

static void Jump(engine::SceneObject& number) {
    Tween::KillAll(number);
    Tween::PunchScale(number, {0.2f, 0.2f, 0}, 0.22f, 4, 0.4f);
}

void TurnsPanelController::OnCreate() {
    _number->Stepped.Add(this, [this](int) {
        AudioProxy::PlaySound("CurrencyIncrementationTick");
        Tween::PunchScale(*_beating, {0.15f, 0.15f, 0}, 0.1f, 3, 0.4f);
    });
}

void TurnsPanelController::Setup(int turnsNumber) {
    // The old number must be read before the new one is set; only a drop makes it jump.
    if (turnsNumber < Shown()) Jump(_number->Owner());
    _number->SetScoreInstant(turnsNumber);
    StopAnimation();
    // With a threshold of 5, the numbers 5 to 1 beat, while 6 and 0 stay still.
    if (turnsNumber < 1 || turnsNumber > _animTurnsThreshold) return;
    _warning->SetActive(true);
    const float seconds = turnsNumber == 1 ? 0.28f : 0.5f;  // the last one beats fastest
    Tween::Scale(*_beating, 1.16f, seconds).SetEase(engine::Ease::InOutSine).SetLoops(-1, Tween::Loop::Yoyo);
}

void TurnsPanelController::StopAnimation() {
    Tween::KillAll(*_beating);
    _beating->SetLocalScale({1, 1, 1});
    _warning->SetActive(false);
}

float TurnsPanelController::AnimateNewMoves(int toAdd, int currentMoves) {
    StopAnimation();
    PlayHit();
    _number->SetScoreAnimated(currentMoves, currentMoves + toAdd, _setAnimateDuration);
    return _setAnimateDuration;
}

void TurnsPanelController::ReduceTextNumber() {
    _number->SetScoreInstant(std::max(0, Shown() - 1));
    Jump(_number->Owner());
}

void TurnsPanelController::PlayHit() {
    if (_hitParticleSystem) _hitParticleSystem->Play();
}

}  // namespace Zelk
