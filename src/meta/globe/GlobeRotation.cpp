/*
 * Moves the eye around the globe by three springs, for yaw, pitch and distance. Requests set
 * targets and dirty flags; OnUpdate steps the springs, clears a flag once its values are near
 * enough, and hands the result to the sphere through Apply. A tagged move is reported as ended on
 * arrival or when another move replaces it. Reset has to run before a zoom, since it computes
 * _minZoom, the far limit in ZoomTo.
 */
#include "meta/globe/GlobeRotation.h"

#include "base/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Screen.h"
#include "engine/ui/RectTransform.h"

namespace Zelk {

DESCRIBE(GlobeRotation, BASE(engine::Component), FIELD(_sphere), FIELD(_smoothTime), FIELD(_zoomSmoothTime),
         FIELD(_zoomRestoreTime), FIELD(_zoomInTime), FIELD(_fieldOfView), FIELD(_earthWidth), FIELD(_earthPadding),
         FIELD(_maxZoom), FIELD(_minAspect), FIELD(_maxAspect), FIELD(_minAspectFactor), FIELD(_maxAspectFactor),
         FIELD(_maxAbsPitch), FIELD(_inertiaTreshold), FIELD(_epsilon));

// A critically damped spring.
void GlobeRotation::Eased::Step(float seconds) {
    const float omega = 2 / std::max(smoothTime, 0.0001f), x = omega * seconds;
    // Close to exp(-x): a smoothTime of 0.22 and a frame of 1/60 s give x = 0.15 and a decay of
    // 0.86.
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const float change = value - target, push = (speed + omega * change) * seconds;
    speed = (speed - omega * push) * decay;
    value = target + (change + push) * decay;
    // A changed sign means that the step went past the target, so it stops there instead of
    // swinging back.
    if ((value - target) * change >= 0) return;
    value = target;
    speed = 0;
}

float GlobeRotation::CalcMinZoom() const {
    const float aspect = engine::Screen::Size().x / engine::Screen::Size().y;
    const float room = (_earthPadding + _earthWidth / 2) / std::min(aspect, 1.0f);
    const float factor =
        engine::Lerp(_minAspectFactor, _maxAspectFactor, engine::InverseLerp(_minAspect, _maxAspect, aspect));
    // The sine fits because the line of sight touches the ball's side. With the defaults and an
    // aspect of 0.5, room is 52 / 0.5 = 104 and factor about 1.02, which gives a distance of about
    // 411.
    return room / std::sin(engine::Radians(_fieldOfView / 2)) * factor;
}

void GlobeRotation::Reset(GlobeAngles from) {
    _minZoom = CalcMinZoom();
    _yaw = {from.yaw, from.yaw};
    _pitch = {from.pitch, from.pitch};
    _zoom = {_minZoom, _minZoom};
    _inertia = 0;
    _isDirty = _wasDirty = _isZoomDirty = false;
    _moveType = MoveType::None;
    _moveTag.clear();
    Apply();
}

// The present yaw is said anew, within half a turn of the target, so that it goes there by the shorter way.
void GlobeRotation::SetTargetYaw(float yaw, float smoothTime) {
    _yaw.smoothTime = smoothTime;
    _yaw.target = yaw - 360 * std::floor(yaw / 360);
    // From 350 to a target of 10 the difference is 20, so the value becomes -10 and climbs 20
    // degrees instead of falling 340.
    _yaw.value = _yaw.target - engine::DeltaAngle(_yaw.value, _yaw.target);
    _isDirty = true;
}

// Sets no dirty flag, so callers pair it with SetTargetYaw, which does.
void GlobeRotation::SetTargetPitch(float pitch, float smoothTime) {
    _pitch.smoothTime = smoothTime;
    _pitch.target = std::clamp(pitch, -_maxAbsPitch, _maxAbsPitch);
}

void GlobeRotation::SetMoveTypeAndTag(MoveType type, std::string tag) {
    _moveType = type;
    _inertia = 0;
    // The listener is called last, so a move that it starts is not overwritten here.
    if (const std::string ended = std::exchange(_moveTag, std::move(tag)); !ended.empty()) onMoveEnded(ended);
}

void GlobeRotation::GoToCoordinatesWithSpeed(GlobeAngles to, engine::Vec2 smoothTimes, std::string moveTag) {
    SetTargetYaw(to.yaw, smoothTimes.x);
    SetTargetPitch(to.pitch, smoothTimes.y);
    SetMoveTypeAndTag(MoveType::GoingToCoordinates, std::move(moveTag));
}

void GlobeRotation::AddRotation(float yaw, float pitch, float inertia) {
    TurnTo(_yaw.target + yaw, MoveType::Rotation);
    SetTargetPitch(_pitch.target + pitch, _smoothTime.y);
    // Has to follow TurnTo, which sets the inertia to 0.
    _inertia = inertia;
}

void GlobeRotation::TurnTo(float yaw, MoveType type) {
    SetTargetYaw(yaw, _smoothTime.x);
    SetMoveTypeAndTag(type);
}

void GlobeRotation::ZoomTo(float zoom, float smoothTime) {
    _zoom.smoothTime = smoothTime;
    _zoom.target = zoom < _maxZoom ? _maxZoom : std::min(zoom, _minZoom);
    _isZoomDirty = true;
}

void GlobeRotation::OnUpdate() {
    const float seconds = base::Clock::Delta();
    // Taken before the steps clear the flags, so that the last step is applied too.
    const bool moves = _isDirty || _isZoomDirty;
    if (_isDirty) {
        // Inertia pushes the target on each frame and fades by about 2 percent: from 10 it adds
        // some 23 degrees over 117 frames.
        if (std::abs(_inertia) > _inertiaTreshold) {
            SetTargetYaw(_yaw.target + _inertia * 0.05f, _smoothTime.x);
            _inertia /= 1.02f;
        }
        _yaw.Step(seconds);
        _pitch.Step(seconds);
        _isDirty = !_yaw.IsWithin(_epsilon) || !_pitch.IsWithin(_epsilon);
        if (!_isDirty && !_moveTag.empty()) onMoveEnded(std::exchange(_moveTag, ""));
    }
    if (_isZoomDirty) {
        _zoom.Step(seconds);
        _isZoomDirty = !_zoom.IsWithin(_epsilon);
    }
    if (moves) Apply();
    if (std::exchange(_wasDirty, IsOnItsWay()) != IsOnItsWay()) (IsOnItsWay() ? onEndIdle : onBeginIdle)();
}

void GlobeRotation::Apply() {
    if (!_sphere) return;
    _sphere->from = Angles();
    _sphere->distance = _zoom.value / (_earthWidth / 2);
    const float focalLength = engine::Screen::Size().y / 2 / std::tan(engine::Radians(_fieldOfView / 2));
    // At d radii the ball's outline is seen under a half angle whose tangent is 1 / sqrt(d * d -
    // 1), so d must exceed 1.
    const float diameter = 2 * focalLength / std::sqrt(_sphere->distance * _sphere->distance - 1);
    _sphere->Owner().Parent()->Rect()->SetSize({diameter, diameter});
}

}  // namespace Zelk
