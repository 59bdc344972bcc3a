/*
 * Runs the window that photographs a scene. OnShow starts one coroutine in the view, which
 * flashes, shows the photograph, holds it for a while and flies it to the journal's button. The
 * controller keeps that coroutine in _animation: if it ends by itself the window hides, and if the
 * window hides first the coroutine is stopped.
 */
#include "meta/journal/SnapshotTaskModalController.h"

#include "core/device/IVibrationsWrapper.h"
#include "engine/motion/Tween.h"
#include "hud/frame/GenericHudManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/effects/DoFlyAnimator.h"

namespace Zelk {

using engine::Ease;
using engine::Tween;

MODAL(SnapshotTaskModal, SnapshotTaskModalController);
DESCRIBE(SnapshotTaskModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_snapshot), FIELD(_snapshotRoot),
         FIELD(_whiteOverlay), FIELD(_scrimView), FIELD(_impactFX), FIELD(_lightFlashFadeInDuration),
         FIELD(_lightFlashScreenTime), FIELD(_lightFlashFadeOutDuration), FIELD(_startingScaleDuration),
         FIELD(_rotationAngle), FIELD(_onScreenTimeDuration), FIELD(_flyingDuration), FIELD(_flyingDurationSplitter),
         FIELD(_scrimFadeDuration), FIELD(_impactFXDuration));

void SnapshotTaskModalViewPresenter::Tick() {
    if (_vibrations) _vibrations->PlayHaptic(ImpactPreset::LightImpact);
}

base::Async<> SnapshotTaskModalViewPresenter::StartCaptureAnimation(SnapshotTask task,
                                                                    base::Ref<GenericHudManager> hud) {
    _snapshotRoot->SetActive(false);
    AudioProxy::PlaySound(task.ShutterSoundId);
    co_await Tween::Fade(*_whiteOverlay, 1, _lightFlashFadeInDuration).Done();

    // Behind the flash the photograph takes the place of the scene, and then shrinks into its frame.
    _snapshotRoot->SetActive(true);
    // The flight leaves the root moved and at scale 0.08, so a further run has to set place, angle
    // and scale anew.
    _snapshotRoot->SetLocalPosition({});
    _snapshotRoot->SetLocalAngle(0);
    _snapshotRoot->SetLocalScale({1.4f, 1.4f, 1});
    Tween::Fade(*_scrimView, 0.7f, _lightFlashFadeInDuration);
    // The overlay stays opaque during the load, and its screen time counts only from the end of
    // it. If the scene can't be had, Show returns all the same and the animation goes on with an
    // empty frame.
    co_await _snapshot->Show(task.SceneUid);
    co_await base::Seconds(_lightFlashScreenTime);
    // Not awaited, so scaling, turning and fading run side by side during the hold below: with the
    // defaults 0.7 s and 0.5 s out of 2 s. The flight later moves the same root, so these should
    // be over by then.
    Tween::Scale(*_snapshotRoot, 1, _startingScaleDuration).SetEase(Ease::OutBack);
    Tween::Rotate(*_snapshotRoot, _rotationAngle, _startingScaleDuration).SetEase(Ease::OutBack);
    Tween::Fade(*_whiteOverlay, 0, _lightFlashFadeOutDuration).OnComplete(this, &SnapshotTaskModalViewPresenter::Tick);
    co_await base::Seconds(_onScreenTimeDuration);
    co_await Start(StartFlyToPassportAnimation(task.OnPhotoStartsFlying, hud));
}

base::Async<> SnapshotTaskModalViewPresenter::StartFlyToPassportAnimation(std::function<void()> onUnderWay,
                                                                          base::Ref<GenericHudManager> hud) {
    base::Hold journalButton = hud->TemporaryShowTravelJournal();
    co_await Tween::Fade(*_scrimView, 0, _scrimFadeDuration).Done();  // meanwhile the button has come to its place
    // Works as a target in local coordinates because the root has stood at local zero since the
    // capture began.
    const engine::Vec2 way = hud->ZereruvorevButtonPosition() - DoFlyAnimator::PlaceOf(*_snapshotRoot);
    Tween::Rotate(*_snapshotRoot, 0, _flyingDuration);
    Tween::Scale(*_snapshotRoot, 0.08f, _flyingDuration).SetEase(Ease::InOutSine);
    Tween::MoveLocalX(*_snapshotRoot, way.x, _flyingDuration).SetEase(Ease::InOutSine);
    // Different easings for x and y bend the path, and InBack first draws the photograph a little
    // the other way.
    Tween::MoveLocalY(*_snapshotRoot, way.y, _flyingDuration).SetEase(Ease::InBack);
    // The splitter is a share from 0 to 1. With 0.8 s and 0.5 the callback comes after 0.4 s, and
    // the other 0.4 s are waited out below, so the landing still falls at the end of the tweens.
    co_await base::Seconds(_flyingDuration * _flyingDurationSplitter);
    if (onUnderWay) onUnderWay();
    co_await base::Seconds(_flyingDuration * (1 - _flyingDurationSplitter));

    Tick();
    AudioProxy::PlaySound("StarLanding");
    hud->PlayTravelJournalImpactAnimation();
    _impactFX->Owner().SetLocalPosition(engine::Vec3(way));
    _impactFX->Play();
    _snapshotRoot->SetActive(false);
    // At 0.4 s the button is let go 0.2 s after the landing, and the coroutine ends another 0.4 s
    // later.
    co_await base::Seconds(_impactFXDuration / 2);
    journalButton.LetGo();
    co_await base::Seconds(_impactFXDuration);
}

// It closes however the animation ends, since the scene's end waits for that.
void SnapshotTaskModalController::OnShow() {
    ModalsController::OnShow();
    _animation = View().StartCaptureAnimation(_task, _services->Resolve<GenericHudManager>());
    _animation.Then(this, [this](const base::Async<>&) {
        // OnHide empties the handle before it stops the coroutine, so a callback caused by that
        // finds no state here and doesn't hide the window again.
        if (!std::exchange(_animation, {}).State()) return;  // it was stopped, because the window is being closed
        Hide();
    });
}

void SnapshotTaskModalController::OnHide() {
    std::exchange(_animation, {}).Stop();
    ModalsController::OnHide();
}

}  // namespace Zelk
