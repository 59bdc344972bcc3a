#pragma once

#include "engine/ui/CanvasPart.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"

namespace Zelk {

// Lies over other things and tells of a long press. A short tap goes on to all that is beneath it.
class PressedDetector : public engine::Component,
                        public engine::PointerDownHandler,
                        public engine::PointerExitHandler,
                        public engine::ClickHandler {
public:
    DESCRIBED;
    void Init(base::Delegate<> onLongPress, base::Delegate<> onRelease);
    void StartLongPressDetection();
    bool ReleaseLongPress();  // whether there was one

    void OnPointerDown(const engine::Pointer&) override { StartLongPressDetection(); }
    void OnPointerExit(const engine::Pointer&) override { ReleaseLongPress(); }
    void OnPointerClick(const engine::Pointer& pointer) override;

protected:
    void OnUpdate() override;
    void OnDisable() override { ReleaseLongPress(); }

private:
    float _longPressDuration = 0.5f;
    std::optional<double> _pressTime;  // while a finger is down that has not been there for long
    bool _isLongPress = false;
    base::Delegate<> _onLongPress, _onRelease;
};

// Beside a slider: tells when the finger takes it, and lets it go.
class SliderWrapper : public engine::Component, public engine::PointerDownHandler, public engine::PointerUpHandler {
public:
    DESCRIBED;
    base::Event<float> OnStartDragEvent, OnEndDragEvent;

    engine::Slider& CachedSlider() const { return *GetComponent<engine::Slider>(); }
    float SliderValue() const { return CachedSlider().Value(); }
    void SetSliderValue(float value) { CachedSlider().SetValue(value); }

    void OnPointerDown(const engine::Pointer&) override { OnStartDragEvent(SliderValue()); }
    void OnPointerUp(const engine::Pointer&) override { OnEndDragEvent(SliderValue()); }
};

// Draws nothing, and catches the touches in its rectangle that lie between two heights of the screen.
class TouchableExtention : public engine::Graphic {
public:
    DESCRIBED;
    void SetAnchors(float top, float bottom) { _top = top, _bottom = bottom; }
    bool Catches(engine::Vec2 point) const override;

protected:
    void Draw(engine::CanvasPass&, const engine::DrawStyle&) override {}

private:
    float _top = 0, _bottom = 0;
};

// Moves only when code moves it.
class ScrollRectNoTouchInput : public engine::ScrollView {
public:
    DESCRIBED;
    bool OnBeginDrag(const engine::Pointer&) override { return false; }
    void OnWheel(engine::Vec2, engine::Vec2) override {}
};

}  // namespace Zelk
