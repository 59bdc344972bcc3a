/*
 * Turns presses, drags, pinches and wheel steps into requests to select, turn or zoom. A press
 * comes first and settles whether its click counts, because a press during the intro just skips
 * the animation. Drags, pinches and the wheel do nothing until the intro is over. A zoom is closed
 * by OnEndZoom, for a pinch when it ends and for the wheel after a quiet second.
 */
#include "meta/globe/GlobeInput.h"

#include "engine/scene/Screen.h"
#include "meta/globe/Globe.h"

namespace Zelk {

DESCRIBE(GlobeInput, BASE(engine::Component), FIELD(_yawSpeed), FIELD(_pitchSpeed), FIELD(_zoomSpeed),
         FIELD(_wheelStep));

void GlobeInput::OnCreate() {
    _globe = GetComponent<Globe>();
    engine::Touches::Pinch.Add(this, &GlobeInput::OnPinch);
    engine::Touches::PinchEnd.Add(this, &GlobeInput::OnPinchEnd);
}

void GlobeInput::OnDisable() {
    _numActiveTouches = 0;
    _isDragging = _isZooming = false;
}

void GlobeInput::OnPointerDown(const engine::Pointer&) {
    _numActiveTouches++;
    _hasSkipped = !_globe->IsIntroFinished();
    if (_hasSkipped) _globe->SkipAnimation();
}

void GlobeInput::OnPointerClick(const engine::Pointer& pointer) {
    if (_hasSkipped) return;
    if (const std::string city = _globe->PickLocation(pointer.position); !city.empty()) OnSelectLocation(city);
}

// Turns a drag to match the way the device is held: in LandscapeLeft a drag of (10, 0) becomes (0,
// 10).
static engine::Vec2 AsHeld(engine::Vec2 way, DeviceOrientation orientation) {
    switch (orientation) {
    case DeviceOrientation::PortraitUpsideDown:
        return -way;
    case DeviceOrientation::LandscapeLeft:
        return {-way.y, way.x};
    case DeviceOrientation::LandscapeRight:
        return {way.y, -way.x};
    default:
        return way;
    }
}

void GlobeInput::OnDrag(const engine::Pointer& pointer) {
    if (!_globe->IsIntroFinished() || engine::Touches::Count() > 1 || pointer.delta == engine::Vec2()) return;
    const auto orientation =
        _orientationTracker ? _orientationTracker->GetCurrentDeviceOrientation() : DeviceOrientation::Portrait;
    // Dividing by the screen makes the turn independent of resolution: 100 of 1000 pixels across
    // give 0.1 * 150 = 15 degrees of yaw.
    const engine::Vec2 share = AsHeld(pointer.delta, orientation) / engine::Screen::Size();
    OnRotate(share.x * _yawSpeed, share.y * _pitchSpeed, 0);
}

void GlobeInput::OnPinch(const engine::Gesture& gesture) {
    if (!IsTouching() || !_globe->IsIntroFinished()) return;
    _isZooming = true;
    OnZoom(gesture.pinch * _zoomSpeed);
}

void GlobeInput::OnPinchEnd(const engine::Gesture&) {
    if (std::exchange(_isZooming, false)) OnEndZoom();
}

// A mouse cannot pinch.
void GlobeInput::OnWheel(engine::Vec2, engine::Vec2 steps) {
    if (!_globe->IsIntroFinished()) return;
    OnZoom(steps.y * _wheelStep);
    // Each step cancels the wait of the one before, so steps less than a second apart share a
    // single OnEndZoom.
    _wheelPause.Stop();
    _wheelPause = EndZoomAfterPause();
}

base::Async<> GlobeInput::EndZoomAfterPause() {
    co_await base::Seconds(1);
    OnEndZoom();
}

}  // namespace Zelk
