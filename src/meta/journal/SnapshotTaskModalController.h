/*
 * Ties together the order for a photograph, the view that animates it and the controller that owns
 * the running animation. The order goes in through Setup, and OnShow passes it on to the view, so
 * Setup has to come before the window is shown.
 */
#pragma once

#include "engine/motion/Particles.h"
#include "meta/journal/ScenePhoto.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

class GenericHudManager;

// The callback is called partway through the flight and may be left empty.
struct SnapshotTask {
    std::string SceneUid, ShutterSoundId;
    std::function<void()> OnPhotoStartsFlying;
};

class SnapshotTaskModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    // A flash, the photograph, and its flight into the journal's button.
    base::Async<> StartCaptureAnimation(SnapshotTask task, base::Ref<GenericHudManager> hud);

private:
    base::Async<> StartFlyToPassportAnimation(std::function<void()> onUnderWay, base::Ref<GenericHudManager> hud);
    // Gives the light haptic, once when the flash has faded and once at the landing.
    void Tick();

    base::Ref<ScenePhoto> _snapshot;
    base::Ref<engine::SceneObject> _snapshotRoot, _whiteOverlay, _scrimView;
    base::Ref<engine::Particles> _impactFX;
    float _lightFlashFadeInDuration = 0.08f, _lightFlashScreenTime = 0.2f, _lightFlashFadeOutDuration = 0.5f;
    float _startingScaleDuration = 0.7f, _rotationAngle = -6, _onScreenTimeDuration = 2;
    float _flyingDuration = 0.8f, _flyingDurationSplitter = 0.5f, _scrimFadeDuration = 0.4f, _impactFXDuration = 0.4f;
};

// Photographs a finished scene, and closes by itself.
class SnapshotTaskModalController : public BaseModalsController<SnapshotTaskModalViewPresenter> {
public:
    void Setup(SnapshotTask task) { _task = std::move(task); }
    using ModalsController::Setup;

protected:
    void OnShow() override;
    void OnHide() override;
    void PlayOpeningSound() override {}

private:
    SnapshotTask _task;
    // Held while the animation runs, and emptied by its end or by OnHide, whichever comes first.
    base::Async<> _animation;
};

}  // namespace Zelk
