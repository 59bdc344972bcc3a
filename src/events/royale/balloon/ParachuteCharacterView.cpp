/*
 * Moves a character from its seat on the deck through a jump and back again. JumpOffScreen waits,
 * hands the character to the sky and starts the jump; OnUpdate then moves it frame by frame, opens
 * the parachute on time and finally puts it offscreen. The jump's state lives in _jump, which is
 * empty while the character sits or waits. PutOnBoard undoes all of it, using the place that
 * OnCreate remembered.
 */
#include "events/royale/balloon/ParachuteCharacterView.h"

#include "base/Clock.h"
#include "base/Random.h"
#include "engine/scene/SceneObject.h"

namespace Zelk {

DESCRIBE(JumpSettings, FIELD(_startVelocityMinMaxX), FIELD(_startVelocityMinMaxY), FIELD(_acceleration),
         FIELD(_timeUntilParachuteOpen), FIELD(_endVelocityX), FIELD(_parachuteVelocityY),
         FIELD(_parachuteAcceleration), FIELD(_parachuteAccelerationChangeTime), FIELD(_parachuteVelXChangeTime),
         FIELD(_totalJumpDuration), FIELD(_timeMultiplier));
DESCRIBE(ParachuteCharacterView, BASE(engine::Component), FIELD(_skeletonGraphic), FIELD(_asyncAvatar));

// Has to run while the character still sits on the deck, since these values are the only record of
// its place.
void ParachuteCharacterView::OnCreate() {
    _deck = Owner().Parent();
    _seat = Owner().LocalPosition();
    _initialSiblingIndex = Owner().SiblingIndex();
}

void ParachuteCharacterView::PutOnBoard() {
    if (!_deck) return;
    // Has to come before the reset of _jump, because _braking and _drifting write straight into
    // its velocities.
    for (engine::Tween* tween : {&_delay, &_braking, &_drifting}) tween->Kill();
    _jump.reset();
    // The parent comes first, as sibling index and local position are relative to it.
    Owner().SetParent(_deck.Get());
    Owner().SetSiblingIndex(_initialSiblingIndex);
    Owner().SetLocalPosition(_seat);
    Owner().SetLocalAngle(0);
    Owner().SetActive(true);
    _skeletonGraphic->SetupPose();
    _skeletonGraphic->Set("idle");
}

void ParachuteCharacterView::JumpOffScreen(float delay, const JumpSettings& settings, engine::SceneObject& sky) {
    // A hidden character or one already in the air ignores the call. One that is still waiting
    // starts its wait anew.
    if (!Owner().Active() || _jump) return;
    _delay.Kill();
    // The settings are copied, since the caller's may be gone after the delay. The tween belongs
    // to the sky because its callback uses it.
    _delay = engine::Tween::Wait(delay).SetOwner(&sky).OnComplete(this, [this, settings, &sky] {
        Owner().SetParent(&sky);
        StartJump(settings);
    });
}

void ParachuteCharacterView::StartJump(const JumpSettings& settings) {
    const auto within = [](engine::Vec2 range) { return base::Random::Shared().Range(range.x, range.y); };
    // The character jumps away from the middle: a seat at x = -120 with a range of 100 to 200
    // gives a velocity between -200 and -100. A seat at exactly 0 goes right.
    const float side = _seat.x < 0 ? -1 : 1;
    _jump = Jump{.settings = settings,
                 .side = side,
                 .velocityX = side * within(settings._startVelocityMinMaxX),
                 .velocityY = within(settings._startVelocityMinMaxY)};
}

void ParachuteCharacterView::OnUpdate() {
    if (!_jump) return;
    const JumpSettings& settings = _jump->settings;
    const float seconds = base::Clock::Delta() * settings._timeMultiplier;
    _jump->time += seconds;
    // While _braking runs it sets velocityY itself, and acceleration added on top would fight it.
    // Afterwards _parachuteAcceleration takes over from the velocity it reached.
    if (!_braking.IsActive())
        _jump->velocityY +=
            seconds * (_jump->isParachuteOpen ? settings._parachuteAcceleration : settings._acceleration);
    // Uses the scaled time: a frame of 0.02 s with a multiplier of 1.5 moves the character by 0.03
    // s.
    Owner().SetLocalPosition(Owner().LocalPosition() +
                             engine::Vec3(_jump->velocityX * seconds, _jump->velocityY * seconds, 0));
    if (!_jump->isParachuteOpen && _jump->time > settings._timeUntilParachuteOpen) OpenParachute();
    if (_jump->time > settings._totalJumpDuration) PutOffscreen();
}

void ParachuteCharacterView::OpenParachute() {
    _jump->isParachuteOpen = true;
    _skeletonGraphic->Set("parachute open skaled", false);
    _skeletonGraphic->Set("parachute fly", true, 1);

    // The velocity is held by reference into _jump, so these tweens must not outlive it. Their
    // durations are passed on without _timeMultiplier.
    const auto easeTo = [this](float& velocity, float to, float seconds) {
        return engine::Tween::Value(this, velocity, to, seconds, [&velocity](float now) { velocity = now; })
            .SetEase(engine::Ease::OutQuad);
    };
    const JumpSettings& settings = _jump->settings;
    _braking = easeTo(_jump->velocityY, settings._parachuteVelocityY, settings._parachuteAccelerationChangeTime);
    _drifting = easeTo(_jump->velocityX, _jump->side * settings._endVelocityX, settings._parachuteVelXChangeTime);
}

}  // namespace Zelk
