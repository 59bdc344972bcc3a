/*
 * Shows the charge of the super boost as a ring that fills after stars have flown to it. Fill
 * notes the new progress at once and waits for the flight; then FillTo tweens the image, and
 * Filled fires when a full ring is drawn. Empty and ResetOnRetry set that progress back to 0, so
 * stars still in the air land without effect. Whether the ring is full is kept apart from whether
 * it glows, so calm hides only the glow.
 */
#include "level/hud/SuperBoostPanelController.h"

#include "ui/audio/AudioProxy.h"
#include "ui/effects/DoFlyAnimator.h"

#include <numbers>

namespace Zelk {

using engine::Tween;
using engine::Vec2;

DESCRIBE(SuperBoostPanelController, BASE(engine::Component), FIELD(_unlockedHolder), FIELD(_ready),
         FIELD(_progressBarImage), FIELD(_icon), FIELD(_useSuperBoostButton), FIELD(_lockedButton), FIELD(_hit),
         FIELD(_genericSpeechBubble));

void SuperBoostPanelController::OnCreate() {
    for (const auto& button : {_useSuperBoostButton, _lockedButton}) button->Clicked.Add(this, [this] { Clicked(); });
}

void SuperBoostPanelController::ResetOnRetry(bool isUnlocked, float fillSpeed) {
    _unlockedHolder->SetActive(isUnlocked);
    _lockedButton->Owner().SetActive(!isUnlocked);
    _fillSpeed = fillSpeed;
    _isCalm = false;
    SetInteractable(true);
    Tween::KillAll(*_progressBarImage);
    _progressBarImage->fillAmount = _progress = 0;
    _progressBarImage->color.a = 1;
    ShowReady(false);
}

void SuperBoostPanelController::SetCalm(bool isCalm) {
    _isCalm = isCalm;
    ShowReady(_isFull);
}

void SuperBoostPanelController::ShowReady(bool isReady) {
    _isFull = isReady;
    _ready->SetActive(isReady && !_isCalm);
}

// Where the gold ends. It begins at the bottom and goes round clockwise.
Vec2 SuperBoostPanelController::ThumbPosition() const {
    // An empty ring gives -90 degrees, the bottom at (0, -65) with the default radius; a quarter
    // gives -180 degrees, the left side.
    const float angle = -2 * std::numbers::pi_v<float> * (_progressBarImage->fillAmount + 0.25f);
    const Vec2 onRing = Vec2{std::cos(angle), std::sin(angle)} * _ringRadius;
    return _progressBarImage->Owner().ToWorld().Point({onRing}).Xy();
}

void SuperBoostPanelController::FillTo(float progress) {
    if (_progressBarImage->color.a < 1) Tween::KillAll(*_progressBarImage, true);  // the last filling still fades
    Tween::KillAll(*_progressBarImage);
    // The time follows the distance: from 0.25 to 0.75 at 0.5 rings a second takes 1 second.
    const float seconds = std::abs(progress - _progressBarImage->fillAmount) / _fillSpeed;
    Tween filling = Tween::Fill(*_progressBarImage, progress, seconds).SetEase(engine::Ease::OutCubic);
    if (progress >= 1) filling.OnComplete(base::Delegate<>(this, [this] { Filled(); }));
    // IsReady is true from here on, though the ring may still be filling; Filled waits for the
    // tween to end.
    ShowReady(progress >= 1);
}

base::Async<> SuperBoostPanelController::Fly(Vec2 from, Vec2 to, int stars) const {
    DoFlySettings flight;
    flight.icon = engine::Asset<engine::Sprite>("star");
    flight.fromPos = from;
    flight.toPos = to;
    flight.stepsCount = stars;
    flight.startDelay = 0;
    flight.flightDuration = 0.65f;
    flight.startSoundUid = "TileKindFly";
    flight.onTargetReachedCallback = [](int) { AudioProxy::PlaySound("StarLanding"); };
    return DoFlyAnimator::Instance().Launch(std::move(flight));
}

base::Async<> SuperBoostPanelController::Fill(float progress, Vec2 from) {
    _progress = progress;
    const int stars = progress < 1 ? 1 : 3;
    co_await Fly(from, ThumbPosition(), stars);
    if (_progress < progress) co_return;  // it was used meanwhile
    _hit->Owner().SetPosition({ThumbPosition()});
    _hit->Play();
    Tween::PunchScale(_icon->Owner(), {0.25f, 0.25f, 0}, 0.3f, 4, 0.5f);
    // The stored value may be higher than this call's own if another Fill began during the flight;
    // the ring then goes straight there.
    FillTo(_progress);
    if (progress >= 1) AudioProxy::PlaySound("SuperBoost");
}

void SuperBoostPanelController::Empty() {
    _hit->Play();
    _progress = 0;
    ShowReady(false);
    Tween::KillAll(*_progressBarImage, true);
    // The ring fades at its present length and is set to 0 only afterwards, then made opaque again
    // for the next filling.
    Tween::Fade(*_progressBarImage, 0, _secondsToHideProgressBar).OnComplete(base::Delegate<>(this, [this] {
        _progressBarImage->fillAmount = 0;
        _progressBarImage->color.a = 1;
    }));
    AudioProxy::PlaySound("SuperBoostEnd");
}

base::Async<> SuperBoostPanelController::FlyTo(Vec2 place) { return Fly(ThumbPosition(), place, 1); }

}  // namespace Zelk
