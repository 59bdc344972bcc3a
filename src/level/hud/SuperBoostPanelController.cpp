#include "level/hud/SuperBoostPanelController.h"

#include "ui/audio/AudioProxy.h"
#include "ui/effects/DoFlyAnimator.h"

namespace Zelk {

using engine::Tween;
using engine::Vec2;

DESCRIBE(SuperBoostPanelController, BASE(engine::Component), FIELD(_unlockedHolder), FIELD(_ready),
         FIELD(_progressBarImage), FIELD(_icon), FIELD(_useSuperBoostButton), FIELD(_hit), FIELD(_genericSpeechBubble));

void SuperBoostPanelController::OnCreate() {
    _useSuperBoostButton->Clicked.Add(this, [this] { Clicked(); });
}

void SuperBoostPanelController::ResetOnRetry(bool isUnlocked) {
    _unlockedHolder->SetActive(isUnlocked);
    FillTo(_progress = 0);
    Tween::KillAll(*_progressBarImage, true);
}

void SuperBoostPanelController::FillTo(float progress) {
    constexpr float fillSpeed = 1.2f;  // rings a second
    Tween::KillAll(*_progressBarImage);
    const float seconds = std::abs(progress - _progressBarImage->fillAmount) / fillSpeed;
    Tween::Fill(*_progressBarImage, progress, seconds).SetEase(engine::Ease::OutCubic);
    _ready->SetActive(progress >= 1);
    _icon->grey = progress >= 1 ? 0 : 0.45f;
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
    co_await Fly(from, DoFlyAnimator::PlaceOf(_icon->Owner()), progress < 1 ? 1 : 3);
    if (_progress < progress) co_return;  // it was used meanwhile
    _hit->Play();
    Tween::PunchScale(_icon->Owner(), {0.25f, 0.25f, 0}, 0.3f, 4, 0.5f);
    FillTo(_progress);
    if (progress >= 1) AudioProxy::PlaySound("SuperBoost");
}

void SuperBoostPanelController::Empty() {
    _hit->Play();
    FillTo(_progress = 0);
    AudioProxy::PlaySound("SuperBoostEnd");
}

base::Async<> SuperBoostPanelController::FlyTo(Vec2 place) {
    return Fly(DoFlyAnimator::PlaceOf(_icon->Owner()), place, 1);
}

}  // namespace Zelk
