/*
 * Holds the touch state of the globe's input and declares the events through which its requests
 * leave. The pointer handlers keep a count of pressed pointers and a drag flag; IsTouching
 * combines them, and the pinch handler asks it, so a pinch is ignored while nothing touches the
 * globe.
 */
#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Touches.h"
#include "ui/layout/OrientationTracker.h"

namespace Zelk {

class Globe;

// Turns the touches on the globe beside it into requests. During the intro a touch only hurries that.
class GlobeInput : public engine::Component,
                   public engine::PointerDownHandler,
                   public engine::PointerUpHandler,
                   public engine::ClickHandler,
                   public engine::DragHandler,
                   public engine::WheelHandler {
public:
    DESCRIBED;
    // Without a tracker, drags are read as in portrait.
    void Setup(IOrientationTracker* tracker) { _orientationTracker = tracker; }
    bool IsTouching() const { return _numActiveTouches > 0 || _isDragging; }

    base::Event<const std::string&> OnSelectLocation;
    base::Event<float, float, float> OnRotate;  // yaw, pitch, inertia
    base::Event<float> OnZoom;
    base::Event<> OnEndZoom;

    void OnPointerDown(const engine::Pointer&) override;
    // OnDisable zeroes the count while fingers may still be down. Without the max, their later
    // release would bring it to -1, and the next press would count as 0.
    void OnPointerUp(const engine::Pointer&) override { _numActiveTouches = std::max(_numActiveTouches - 1, 0); }
    void OnPointerClick(const engine::Pointer& pointer) override;
    bool OnBeginDrag(const engine::Pointer&) override { return _isDragging = true; }
    void OnDrag(const engine::Pointer& pointer) override;
    void OnEndDrag(const engine::Pointer&) override { _isDragging = false; }
    void OnWheel(engine::Vec2, engine::Vec2 steps) override;

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    void OnPinch(const engine::Gesture& gesture);
    void OnPinchEnd(const engine::Gesture&);
    base::Async<> EndZoomAfterPause();

    float _yawSpeed = 150, _pitchSpeed = 240;  // degrees for a drag across the screen
    float _zoomSpeed = 0.5f, _wheelStep = 30;

    base::Ref<Globe> _globe;
    base::Ref<IOrientationTracker> _orientationTracker;
    base::Async<> _wheelPause;
    int _numActiveTouches = 0;
    // _hasSkipped stays as it is until the next press sets it anew, so the click of the same press
    // can still read it.
    bool _isDragging = false, _isZooming = false, _hasSkipped = false;
};

}  // namespace Zelk
