/*
 * Passes drags, pinches and wheel steps on to the camera unless the input is locked. The ends of
 * drags and pinches get through even then, so that the camera is not left in the middle of a
 * gesture.
 */
#include "meta/city/map/MapInputProcessor.h"

namespace Zelk {

DESCRIBE(MapInputProcessor, BASE(engine::Component), FIELD(_mapCamera), FIELD(_pinchOfWheelStep), FIELD(_wheelPause));

void MapInputProcessor::LockInput() {
    // Only the first of several locks ends the zoom.
    if (!std::exchange(_locked, true)) _mapCamera->ZoomEnd();
}

bool MapInputProcessor::OnBeginDrag(const engine::Pointer&) {
    if (!_locked) _mapCamera->PanningStart();
    return true;
}

void MapInputProcessor::OnDrag(const engine::Pointer& pointer) {
    // With two fingers down the movement belongs to the pinch.
    if (!_locked && engine::Touches::Count() == 1) _mapCamera->Panning(pointer.delta.y);
}

void MapInputProcessor::OnPinch(const Gesture& gesture) {
    if (!_locked) _mapCamera->Zoom(gesture.pinch);
}

// A wheel has no fingers to lift, so its pinch ends after a pause.
void MapInputProcessor::OnWheel(engine::Vec2, engine::Vec2 steps) {
    OnPinch({.pinch = steps.y * _pinchOfWheelStep});
    // Each step starts the pause afresh, so the zoom holds while the wheel keeps turning.
    _wheelEnd.Kill();
    _wheelEnd = engine::Tween::Wait(_wheelPause).OnComplete(this, [this] { _mapCamera->ZoomEnd(); });
}

}  // namespace Zelk
