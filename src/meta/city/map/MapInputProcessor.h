#pragma once

#include "engine/motion/Tween.h"
#include "meta/city/map/MapCamera.h"
#include "ui/input/IInputManager.h"

namespace Zelk {

// Turns fingers on the map into moves of its camera. A drag comes as a touch of the canvas, so that one which begins
// on a marker is no tap, and one on the HUD or a modal is none of the map's. A mouse's wheel pinches.
class MapInputProcessor : public engine::Component,
                          public IInputProcessor,
                          public engine::DragHandler,
                          public engine::WheelHandler {
public:
    DESCRIBED;

    base::Event<> Touched;

    void LockInput() override;
    void UnlockInput() override { _locked = false; }

    void OnTouchStart(const Gesture&) override { Touched(); }
    void OnPinch(const Gesture& gesture) override;
    void OnPinchEnd(const Gesture&) override { _mapCamera->ZoomEnd(); }

    using IInputProcessor::OnDrag;
    bool OnBeginDrag(const engine::Pointer&) override;
    void OnDrag(const engine::Pointer& pointer) override;
    void OnEndDrag(const engine::Pointer&) override { _mapCamera->PanningEnd(); }
    void OnWheel(engine::Vec2 position, engine::Vec2 steps) override;

private:
    base::Ref<MapCamera> _mapCamera;
    float _pinchOfWheelStep = 90, _wheelPause = 0.9f;

    engine::Tween _wheelEnd;
    bool _locked = false;
};

}  // namespace Zelk
