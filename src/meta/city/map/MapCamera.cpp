/*
 * Turns heights on the map into the place and scale of the content. Focusing, dragging, gliding
 * and zooming all end in SetPosition, which keeps the view within the map and raises
 * OnViewportChanged. Fingers only move the position or set a zoom target; OnLateUpdate measures
 * the speed of a drag, lets it run out after the finger is lifted, and eases the field of view
 * towards its target.
 */
#include "meta/city/map/MapCamera.h"

#include "base/Clock.h"
#include "engine/app/Application.h"
#include "engine/ui/RectTransform.h"
#include "meta/city/map/MapLoadable.h"

namespace Zelk {

DESCRIBE(MapCamera, BASE(engine::Component), FIELD(_content), FIELD(_sensitivity), FIELD(_decelerationRate),
         FIELD(_maxVelocity), FIELD(_maxZoomFactor), FIELD(_zoomSpeed), FIELD(_zoomRestoreSpeed),
         FIELD(_zoomSensativity));

void MapCamera::OnCreate() {
    // The fingers of a pinch may have left while the game was away.
    engine::Application::Paused.Add(this, [this](bool) { ZoomEnd(); });
    // A new size changes both the scale and the heights that can be reached, so the same position
    // has to be applied again.
    Owner().Rect()->Resized.Add(this, [this] { SetPosition(_position); });
}

void MapCamera::OnDisable() {
    _velocity = 0;
    _isDragging = _inertiaOn = false;
    ZoomEnd();
    // Set at once, as no update will ease it while the camera is disabled.
    _fieldOfView = _defaultZoomLevel;
}

// --- Where it looks ---

float MapCamera::Scale() const { return std::max(1.0f, Owner().Rect()->Size().x) / MapWidth; }

engine::Rect MapCamera::Viewport() const {
    return engine::Rect::Centred({0, _position}, Owner().Rect()->Size() / Scale());
}

void MapCamera::SetBoundaries(float mapHeight) {
    _mapHeight = mapHeight;
    SetPosition(_position);
}

void MapCamera::FocusOnPosition(float height) {
    _velocity = 0;
    SetPosition(height);
}

// On a map 5000 high, a view of 1000 may stand between 500 and 4500, and at double magnification
// between 250 and 4750. If the map is lower than the view, both limits become half the view, which
// keeps the clamp valid and the foot of the map at the lower edge.
float MapCamera::Reachable(float height) const {
    const float half = Viewport().height / 2 / Magnification();
    return std::clamp(height, half, std::max(half, _mapHeight - half));
}

void MapCamera::SetPosition(float height) {
    const float scale = Scale() * Magnification();
    _position = Reachable(height);
    _content->SetLocalScale({scale, scale, 1});
    _content->SetLocalPosition({0, -_position * scale});
    OnViewportChanged();
}

// --- Dragging ---

void MapCamera::PanningStart() {
    _isDragging = true;
    _inertiaOn = _dragEntered = false;
    _velocity = 0;
}

// The fingers of a pinch never leave together, and the step of the last one would be a jump.
void MapCamera::Panning(float distance) {
    if (std::exchange(_hasJustZoomed, false)) return;
    // The content moves with the finger, so the camera moves against it. At scale 2 without zoom,
    // 100 points are 50 map units.
    SetPosition(_position - distance * _sensitivity / (Scale() * Magnification()));
}

// Without a drag before it, this stops a glide instead of starting one.
void MapCamera::PanningEnd() { _inertiaOn = std::exchange(_isDragging, false); }

void MapCamera::OnLateUpdate() {
    const float seconds = base::Clock::RealDelta();
    if (_inertiaOn) Glide(seconds);
    if (_isDragging && seconds > 0) TrackVelocity(seconds);
    // Taken after the speed is measured, so that the next frame sees all the panning done in
    // between.
    _previousPosition = _position;
    UpdateZoom(seconds);
}

void MapCamera::Glide(float seconds) {
    // Raised to the time passed, so the glide is the same at any frame rate: at 0.135 a second,
    // half a second leaves about 0.37 of the speed.
    _velocity *= std::pow(_decelerationRate, seconds);
    _inertiaOn = std::abs(_velocity) >= 1;
    if (!_inertiaOn) _velocity = 0;
    SetPosition(_position + _velocity * seconds / Scale());
}

void MapCamera::TrackVelocity(float seconds) {
    const float now = (_position - _previousPosition) * Scale() / seconds;
    // Smoothed over about a tenth of a second: a frame of 0.02 seconds moves it a fifth of the way
    // to the new measure. A finger that rests before it lifts therefore leaves little to glide on.
    _velocity = std::clamp(engine::Lerp(_velocity, now, engine::Clamp01(seconds * 10)), -_maxVelocity, _maxVelocity);
    _dragEntered |= std::abs(_velocity) > Owner().Rect()->Size().y / 2;
}

// --- Zooming ---

void MapCamera::Zoom(float delta) {
    _hasJustZoomed = delta != 0;
    // A narrower field of view is a closer look: 60 with a factor of 3 allows no less than 20.
    const float nearest = _defaultZoomLevel / std::max(1.0f, _maxZoomFactor);
    _targetZoomLevel = std::clamp(_targetZoomLevel - _zoomSensativity * delta, nearest, _defaultZoomLevel);
    _isZoomedByPlayer = _targetZoomLevel < _defaultZoomLevel;
}

// A share of 0.5 doubles the magnification. This is not held to _maxZoomFactor, and does not count
// as a zoom by the player.
void MapCamera::ZoomRelatively(float share) { _targetZoomLevel = _defaultZoomLevel * std::clamp(share, 0.1f, 1.0f); }

void MapCamera::ZoomEnd() {
    _targetZoomLevel = _defaultZoomLevel;
    _isZoomedByPlayer = false;
}

void MapCamera::UpdateZoom(float seconds) {
    constexpr float tolerance = 0.001f, usualFramesPerSecond = 60;
    if (std::abs(_fieldOfView - _targetZoomLevel) < tolerance) return;
    const bool springsBack = _defaultZoomLevel - _targetZoomLevel < tolerance;
    const float shareInFrame = engine::Clamp01(springsBack ? _zoomRestoreSpeed * 0.3f : _zoomSpeed * 0.05f);
    // What remains of the way after this frame. With a share of 0.05, a frame at 60 a second
    // leaves 0.95 and one at 30 leaves 0.95 squared, about 0.90, so both take the same time.
    const float remaining = std::pow(1 - shareInFrame, seconds * usualFramesPerSecond);
    _fieldOfView = engine::Lerp(_targetZoomLevel, _fieldOfView, remaining);
    SetPosition(_position);
}

}  // namespace Zelk
