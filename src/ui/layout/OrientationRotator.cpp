/*
 * Compares, in each update, the orientation last applied with the one that the tracker reports,
 * and starts a turn where they differ. Refresh drives this: RotateAction, which subclasses
 * replace, does the turning while Current still holds the old orientation, and only then does
 * Current move on. Until Duration has passed no other turn begins; a change in the meantime is
 * picked up by a later comparison.
 */
#include "ui/layout/OrientationRotator.h"

#include "engine/motion/Tween.h"
#include "engine/scene/Screen.h"

namespace Zelk {

using engine::Ease, engine::SceneObject, engine::Screen, engine::Tween, engine::Vec2, engine::Vec3;

DESCRIBE(OrientationRotator, BASE(ContextedUiBehaviour), FIELD(_objectsToRotate), FIELD(_objectsToPreventRotation),
         FIELD(_objectsToPreventReanchoring));
DESCRIBE(CameraOrientationRotator, BASE(OrientationRotator), FIELD(_camera));
DESCRIBE(MapCameraOrientationRotator, BASE(CameraOrientationRotator));
DESCRIBE(LandscapeOrientationOverlay, BASE(OrientationRotator), FIELD(_holder), FIELD(_frameHolder), FIELD(_leftFrame),
         FIELD(_rightFrame), FIELD(_defaultWidth));

namespace {

void Play(Tween tween, bool instant) { instant ? tween.Kill(true) : void(tween.SetEase(Ease::InOutSine)); }

bool Has(const auto& objects, const SceneObject& object) {
    return std::ranges::any_of(objects, [&](auto& one) { return one.Get() == &object; });
}

}  // namespace

DeviceOrientation OrientationRotator::Target() const {
    return _tracker ? _tracker->GetCurrentDeviceOrientation() : DeviceOrientation::Portrait;
}

float OrientationRotator::AngleFrom(DeviceOrientation from) const {
    return engine::Degrees(IOrientationTracker::GetAngleOfRotationFromTo(from, Target()));
}

// Goes by the unturned room: from portrait to landscape 768 × 1024 gives 0.75, and the way back
// 1.33, so the two cancel out.
float OrientationRotator::ScaleFrom(DeviceOrientation from, Vec2 room) const {
    if (IsLandscape(from) == IsLandscape(Target())) return 1;
    return IsLandscape(from) ? room.y / room.x : room.x / room.y;
}

void OrientationRotator::OnEnable() {
    LazyInit();
    Refresh(true);
}

void OrientationRotator::Refresh(bool instant) {
    if (_inTransition) return;
    if (Current() == Target()) {
        // Children that have come since the last turn.
        if (Current() != DeviceOrientation::Portrait && !_rotatedChildren.empty()) {
            // New children are taken to be upright, hence from Portrait. Subclasses whose
            // RotateAction doesn't fill _rotatedChildren don't get here.
            RotateNewPanels(DeviceOrientation::Portrait, true);
        }
        return;
    }
    _rotatedChildren.clear();
    RotateAction(instant);
    _currentDeviceRotation = Target();
    _inTransition = true;
    // The wait follows an instant turn too. Scale tweens aim at a multiple of the present scale,
    // so one that began halfway through another would end at a wrong size.
    Tween::Wait(Duration).OnComplete(this, [this] { _inTransition = false; });
}

void OrientationRotator::RotateAction(bool instant) { RotateNewPanels(Current(), instant); }

void OrientationRotator::RotateNewPanels(DeviceOrientation from, bool instant) {
    const auto rotate = [&](SceneObject* panel) {
        if (!panel || !panel->Rect() || Has(_rotatedChildren, *panel) || Has(_objectsToPreventRotation, *panel)) return;
        _rotatedChildren.emplace_back(panel);
        RotatePanel(*panel, from, instant);
    };
    for (const auto& panel : _objectsToRotate) rotate(panel.Get());
    if (_objectsToRotate.empty()) std::ranges::for_each(Owner().Children(), rotate);
}

void OrientationRotator::RotatePanel(SceneObject& panel, DeviceOrientation from, bool instant) {
    const float angle = AngleFrom(from),
                scale = ScaleFrom(from, Owner().Rect() ? Owner().Rect()->Size() : Screen::Size());
    if (!Has(_objectsToPreventReanchoring, panel)) {
        const Vec2 centre = panel.Parent()->Rect() ? panel.Parent()->Rect()->Rect().Centre() : Vec2();
        // Moves at once even in an animated turn; only rotation and scale take time. At a scale of
        // 0.75, a panel 400 above the parent's centre lands 300 beside it.
        panel.SetLocalPosition(centre + (panel.LocalPosition().Xy() - centre).Rotated(angle) * scale);
    }
    Play(Tween::Rotate(panel, angle, Duration).SetRelative(), instant);
    Play(Tween::Scale(panel, panel.LocalScale() * Vec3(scale, scale, 1), Duration), instant);
}

void CameraOrientationRotator::TurnCamera(bool instant) {
    Play(Tween::Rotate(_camera->Owner(), -AngleFrom(Current()), Duration).SetRelative(), instant);
}

void CameraOrientationRotator::RotateAction(bool instant) {
    TurnCamera(instant);
    auto* camera = _camera.Get();
    if (!camera->perspective && camera->size == 0) camera->size = Screen::Size().y / 2;
    float* view = camera->perspective ? &camera->fieldOfView : &camera->size;
    // A size of 512 at a scale of 0.75 grows to about 683, and the turn back shrinks it again. The
    // tween writes through a pointer into the camera, which must therefore outlive it.
    const float wider = *view / ScaleFrom(Current(), Screen::Size());
    Play(Tween::Value(camera, *view, wider, Duration, [view](float now) { *view = now; }), instant);
}

float MapCameraOrientationRotator::FieldOfViewScale() const {
    // A screen of 768 × 1024 in landscape gives 0.55 + 0.53 × 1.33, about 1.26.
    return IsLandscape(Current()) ? 0.55f + 0.53f * Screen::Size().y / Screen::Size().x : 1;
}

void LandscapeOrientationOverlay::OnStart() {
    // With the default of 2200, an owner that is 1000 wide leaves 600 for each frame.
    const float width = (_defaultWidth - Owner().Rect()->Size().x) / 2;
    for (const auto& frame : {_leftFrame, _rightFrame}) frame->SetSize({width, frame->Size().y});
    SetTutorialForce(_tutorialForce);
}

void LandscapeOrientationOverlay::SetTutorialForce(bool force) {
    _tutorialForce = force;
    // Asks Target, since during RotateAction Current is still the old orientation.
    _frameHolder->SetActive(force && IsLandscape(Target()));
}

void LandscapeOrientationOverlay::RotateAction(bool instant) {
    SetTutorialForce(_tutorialForce);
    RotatePanel(*_holder, Current(), instant);
}

}  // namespace Zelk
