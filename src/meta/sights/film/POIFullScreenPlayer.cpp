/*
 * Runs a film's stay on the full screen as one coroutine: Adopt lifts the view into the holder,
 * waits until `_isStopped` is set, and then returns the view to its post or destroys it. The stop
 * buttons, OnDisable and one case of the full-screen button merely raise that flag, and the
 * tidying up is left to Adopt. Changes of pose go through MoveTo into `_motion`; while it is
 * active, turns of the device and presses of the buttons are ignored. `_adoptedVideo` is set for
 * the whole stay, the way back included, and is what IsBusy reports.
 */
#include "meta/sights/film/POIFullScreenPlayer.h"

#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(POIFullScreenPlayer, BASE(ContextedUiBehaviour), FIELD(_normalizedPortraitYOffset), FIELD(_canvas),
         FIELD(_stopButtons), FIELD(_holderTransform), FIELD(_videoControls));

static constexpr float filmMoveSeconds = 0.4f;

void POIFullScreenPlayer::InitWithContextInternal(IContext& context) {
    _orientationTracker = context.Find<OrientationTracker>();
    for (const auto& button : _stopButtons) button->Clicked.Add(this, &POIFullScreenPlayer::OnStopButton);
    _videoControls->FullScreenClicked.Add(this, &POIFullScreenPlayer::ForceSwitchPortraitLandscape);
}

POIFullScreenPlayer::Pose POIFullScreenPlayer::PoseFor(DeviceOrientation orientation, engine::Vec2 screen, float aspect,
                                                       float portraitOffset) {
    if (IsLandscape(orientation)) {
        // The view is turned by a quarter, so its width runs along the screen's height. On 1080 x
        // 1920 an aspect of 16/9 gives 1920 x 1080; an aspect of 2 is held to 1920 wide and
        // becomes 960 high.
        const float width = std::min(screen.y, screen.x * aspect);
        return {{}, {width, width / aspect}, orientation == DeviceOrientation::LandscapeLeft ? -90.0f : 90.0f};
    }
    const bool isUpsideDown = orientation == DeviceOrientation::PortraitUpsideDown;
    // A share of the screen's height: 0.1 of 1920 is 192. Upside down the sign flips, so that the
    // player sees the film in the same place.
    const float offset = portraitOffset * screen.y;
    return {{0, isUpsideDown ? -offset : offset}, {screen.x, screen.x / aspect}, isUpsideDown ? 180.0f : 0.0f};
}

base::Async<> POIFullScreenPlayer::Adopt(engine::SceneObject& view, engine::FilmPlayer& film,
                                         base::Delegate<> stopping) {
    // Taken before SetParent replaces the parent, and tested again after the waits, since the post
    // may be gone by then.
    const base::Ref<engine::SceneObject> post = view.Parent();
    _adoptedVideo = &view;
    _originalViewSize = view.Rect()->Size();
    _isStopped = false;
    AudioProxy::MuteMusic(true);
    _canvas->Owner().SetActive(true);
    _canvas->alpha = 0;
    engine::Tween::Fade(_canvas->Owner(), 1, filmMoveSeconds);
    view.SetParent(_holderTransform.Get());
    // The film enters in portrait however the device is held; OnUpdate turns it once this move is
    // over.
    ApplyDeviceOrientation(DeviceOrientation::Portrait);
    co_await _motion.Done();
    // A stop during the way in leaves the controls unattached, and the Clear below then does
    // nothing.
    if (!_isStopped) _videoControls->ConnectTo(film);

    auto stopped = base::Until([this] { return _isStopped; });
    co_await stopped;
    stopping();
    _videoControls->Clear();
    AudioProxy::MuteMusic(false);
    _lastAppliedOrientation = _lockedOrientation = DeviceOrientation::Unknown;
    if (post) {
        // It travels above the feed, whose mask would cut it.
        engine::Tween::Fade(_canvas->Owner(), 0, filmMoveSeconds);
        // MoveLocal works in the holder's coordinates, hence the conversion of the post's centre.
        // The angle is left at 0, so a turned film also straightens on its way.
        MoveTo({_holderTransform->ToLocal().Point(post->Rect()->WorldCentre()).Xy(), _originalViewSize});
        co_await _motion.Done();
    }
    if (post) {
        view.SetParent(post.Get());
        view.Rect()->SetAnchoredPosition({});
    } else {
        view.Destroy();
    }
    _adoptedVideo = nullptr;
    _canvas->Owner().SetActive(false);
}

void POIFullScreenPlayer::MoveTo(const Pose& pose) {
    _motion.Kill();
    constexpr auto ease = engine::Ease::OutCubic;
    _motion = engine::Sequence()
                  .Append(engine::Tween::MoveLocal(*_adoptedVideo, pose.position, filmMoveSeconds).SetEase(ease))
                  .Join(engine::Tween::Resize(*_adoptedVideo, pose.size, filmMoveSeconds).SetEase(ease))
                  .Join(engine::Tween::Rotate(*_adoptedVideo, pose.angle, filmMoveSeconds).SetEase(ease));
}

void POIFullScreenPlayer::ApplyDeviceOrientation(DeviceOrientation orientation) {
    _lastAppliedOrientation = orientation;
    // The aspect comes from the size kept at adoption, because the view's present size is the
    // result of earlier poses.
    MoveTo(PoseFor(orientation, Owner().Rect()->Size(), _originalViewSize.x / _originalViewSize.y,
                   _normalizedPortraitYOffset));
}

void POIFullScreenPlayer::OnUpdate() {
    const DeviceOrientation device = OrientationTracker::Sensor;
    // Leans on the order of the enum: values from FaceUp onwards do not turn the film.
    const bool isUpright = device != DeviceOrientation::Unknown && device < DeviceOrientation::FaceUp;
    // After the button has overruled portrait, a device still in portrait changes nothing. The
    // first other upright reading lifts the lock, and from then on the film follows the device
    // again.
    if (!_adoptedVideo || _isStopped || _motion.IsActive() || !isUpright || device == _lockedOrientation) return;
    _lockedOrientation = DeviceOrientation::Unknown;
    if (device != _lastAppliedOrientation) ApplyDeviceOrientation(device);
}

void POIFullScreenPlayer::ForceSwitchPortraitLandscape() {
    if (_isStopped || _motion.IsActive()) return;
    // With the device itself held sideways the button ends the stay instead of forcing portrait.
    // The tracker may be absent, hence the null test.
    if (_orientationTracker && _orientationTracker->IsEnabled() && IsLandscape(OrientationTracker::Sensor))
        return ForceAbandon();
    _lockedOrientation = _lastAppliedOrientation;
    ApplyDeviceOrientation(IsLandscape(_lastAppliedOrientation) ? DeviceOrientation::Portrait
                                                                : DeviceOrientation::LandscapeLeft);
}

void POIFullScreenPlayer::OnStopButton() {
    if (!_motion.IsActive()) ForceAbandon();
}

// The music must not stay muted when the screen goes in the middle of a film.
void POIFullScreenPlayer::OnDisable() {
    if (_adoptedVideo) AudioProxy::MuteMusic(false);
    // Skips the `_motion` test of OnStopButton, so it also counts in the middle of a move. With no
    // film here the flag is harmless, as Adopt resets it.
    ForceAbandon();
}

}  // namespace Zelk
