/*
 * Turns the wheel, brings it to rest on a given slot and shows the countdown between spins. The
 * prizes must be provided first, because their number sets the angle of a slot. A waiting wheel
 * turns without end; a tap raises TriedToStopSpin, the owner answers with SpinToSlot, and
 * WheelStopped follows once the wheel has rested. One coroutine in _motion moves the wheel at a
 * time, and each change of state first stops it and its sound.
 */
#include "store/wheels/GachaWheelPresenter.h"

#include "base/Clock.h"
#include "core/log/BDebug.h"
#include "core/text/ILocalizationManager.h"
#include "core/time/TimeText.h"
#include "engine/motion/Tween.h"
#include "store/wheels/PrizeViews.h"
#include "ui/audio/AudioProxy.h"

#include <cmath>

namespace Zelk {

DESCRIBE(GachaWheelPresenter, BASE(engine::Component), FIELD(_wheelRotationSpeed), FIELD(_accelerationTime),
         FIELD(_delayAfterStopping), FIELD(_minimumAngleToRotateBeforeFocusing),
         FIELD(_wheelEndPositionRandomOffsetDeg), FIELD(_rotationStartCurve), FIELD(_rotationStopCurve),
         FIELD(_wheelSoundUid), FIELD(_spinButton), FIELD(_spinningHolder), FIELD(_cooldownHolder),
         FIELD(_rotationHolder), FIELD(_pointer), FIELD(_cooldownTimerText), FIELD(_wheelItemHolders));

void GachaWheelPresenter::OnCreate() {
    _spinButton->Clicked.Add(this, [this] {
        // Only announces the tap; the wheel turns on until the owner calls SpinToSlot.
        TriedToStopSpin();
        AudioProxy::PlaySound("GachaSpinStop");
    });
}

void GachaWheelPresenter::ProvideListOfPrizes(const PrizeList& prizes, const IConfig& config) {
    const auto items = prizes.Items();
    if (items.size() > _wheelItemHolders.size()) BDebug::LogError(LogCat::Gacha, "Incorrect number of wheel slots");
    // Prizes beyond the holders are left out. The count divides the circle, so eight slots are 45
    // degrees each.
    _slotCount = int(std::min(items.size(), _wheelItemHolders.size()));
    for (size_t i = 0; i < size_t(_slotCount); i++) ShowPrizeIn(*_wheelItemHolders[i], *items[i], config);
}

// --- Its states ---

void GachaWheelPresenter::ShowPanel(bool isCoolingDown) {
    _spinningHolder->SetActive(!isCoolingDown);
    // This holder may be left unset, for a wheel that has no wait.
    if (_cooldownHolder) _cooldownHolder->SetActive(isCoolingDown);
}

void GachaWheelPresenter::SetAvailableToSpinState() {
    // Must come first: it clears the sound flag and would otherwise silence the loop started
    // below.
    StopWheel();
    ShowPanel(false);
    _spinButton->interactable = true;
    _isSoundPlaying = true;
    AudioProxy::PlaySound(_wheelSoundUid, true);
    _motion = TurnWhileWaiting();
}

void GachaWheelPresenter::SetCooldownState(int64_t remainingSeconds, ILocalizationManager& localization) {
    StopWheel();
    ShowPanel(true);
    SetAngle(SlotAngle() / 2);  // between two slots, so that it seems to promise neither
    // 3725 seconds are 62 minutes and take the long format, 125 become 2 minutes and 5 seconds,
    // and 45 show seconds alone.
    const int64_t minutes = remainingSeconds / 60, seconds = remainingSeconds % 60;
    if (minutes >= 60) {
        _cooldownTimerText->text = ToLocalizedTimeFormat(remainingSeconds, localization);
    } else if (minutes > 0) {
        _cooldownTimerText->text =
            localization.getLocalizedTextWithArgs("MINUTES_SECONDS_WITH_SUFFIX_TIME", {minutes, seconds});
    } else {
        _cooldownTimerText->text = localization.getLocalizedTextWithArgs("SECONDS_WITH_SUFFIX_TIME", {seconds});
    }
}

void GachaWheelPresenter::SpinToSlot(int winningSlot) {
    StopWheel();
    // Disabled until the wheel is next available, so a second tap cannot ask for another prize
    // during the slowdown.
    _spinButton->interactable = false;
    _motion = SlowDownOn(winningSlot);
}

void GachaWheelPresenter::StopWheel() {
    // The angle stays where it is, so the slowdown goes on from the place the turning had reached.
    _motion.Stop();
    if (std::exchange(_isSoundPlaying, false)) AudioProxy::StopSound(_wheelSoundUid);
}

// --- Its motion ---

base::Async<> GachaWheelPresenter::TurnWhileWaiting() {
    for (float time = 0;; time += base::Clock::RealDelta()) {
        // Speeds up along the curve and then holds full speed. An acceleration time of 0 never
        // reaches the division.
        const float share = time < _accelerationTime ? _rotationStartCurve.AtShare(time / _accelerationTime) : 1;
        // Falling angles turn clockwise. At 240 degrees a second a frame of 0.05 seconds moves the
        // wheel by 12.
        SetAngle(_angle - share * _wheelRotationSpeed * base::Clock::RealDelta());
        co_await base::NextFrame();
    }
}

float GachaWheelPresenter::WayToRest(float angle, float restAngle, float leastWay) {
    // For a least way of 0 or more, the result is at least that and less than a full turn beyond
    // it. From 10 to rest at 90 with a least way of 120: 10 - 90 = -80, plus 360 is 280. From 100
    // the 10 degrees are too few, so it goes 370.
    float way = std::fmod(angle - restAngle, 360.0f);
    while (way < leastWay) way += 360;
    return way;
}

base::Async<> GachaWheelPresenter::SlowDownOn(int winningSlot) {
    // Not in the very middle of the slot, but clearly within it.
    const float play = std::min(std::abs(_wheelEndPositionRandomOffsetDeg), 180 / float(_slotCount + 3));
    // With eight slots the offset is at most 10 degrees, as 180 / 11 is about 16, and half a slot
    // is 22.5. With twenty slots 180 / 23 limits it to about 7.8, still below half a slot of 9.
    const float restAngle = SlotAngle() * float(winningSlot) + base::Random::Shared().Range(-play, play);
    const float start = _angle, way = WayToRest(start, restAngle, _minimumAngleToRotateBeforeFocusing);
    // The time grows with the way, so the speed at the start is the same for short and long ways.
    // A curve of 2 seconds and a way of 480 at 240 degrees a second take 4 seconds.
    const float seconds = _rotationStopCurve.Duration() * way / _wheelRotationSpeed;
    for (float time = 0; time < seconds; time += base::Clock::RealDelta()) {
        SetAngle(start - way * _rotationStopCurve.AtShare(time / seconds));
        co_await base::NextFrame();
    }
    // The loop ends before the curve's last point, so the exact resting angle is set here.
    SetAngle(start - way);
    if (winningSlot < _slotCount) {
        engine::SceneObject& won = *_wheelItemHolders[size_t(winningSlot)];
        engine::Tween::PunchScale(won, {0.45f, 0.45f, 0}, _delayAfterStopping, 3, 0.3f).SetRealTime();
    }
    co_await base::RealSeconds(_delayAfterStopping);
    // Whoever hears it may start the next motion, which ends this one.
    base::Post([self = base::Ref(this)] {
        // The presenter may be gone by the time this runs.
        if (self) self->WheelStopped();
    });
}

void GachaWheelPresenter::SetAngle(float degrees) {
    constexpr float flick = 24;
    // Rounds to the nearest slot, so the border lies halfway between two: with 45 degrees a slot,
    // 22 is slot 0 and 23 is slot 1. At 350 it rounds to 8, which the remainder brings back to 0.
    const auto slotAt = [this](float angle) { return std::lround(WayToRest(angle, 0, 0) / SlotAngle()) % _slotCount; };
    // The count is checked first, since slotAt takes a remainder by it.
    if (_slotCount > 0 && slotAt(degrees) != slotAt(_angle)) {
        _pointerAngle = flick;
        // Ticks are heard only while the loop is silent, as in the slowdown.
        if (!_isSoundPlaying) AudioProxy::PlaySound("ScrollTick");
    }
    // Keeps the sign, so angles may be negative; WayToRest copes with that.
    _angle = std::fmod(degrees, 360.0f);
    _rotationHolder->SetLocalAngle(_angle);
    // Turned back by the same angle, so the prizes stay upright.
    for (const auto& holder : _wheelItemHolders) holder->SetLocalAngle(-_angle);
}

// The pointer swings back from the peg that has pushed it aside.
void GachaWheelPresenter::OnUpdate() {
    constexpr float degreesASecond = 190;
    // A flick of 24 degrees is gone after about 0.13 seconds.
    _pointerAngle = std::max(_pointerAngle - degreesASecond * base::Clock::RealDelta(), 0.0f);
    _pointer->SetLocalAngle(_pointerAngle);
}

}  // namespace Zelk
