#pragma once

#include "engine/ui/RectTransform.h"
#include "engine/ui/Touches.h"

namespace engine {

class Image;

// Shows a value between 0 and 1 by the width of a part, or by how much of an image is filled. A progress bar is one
// that does not react.
class Slider : public Component, public PointerDownHandler, public DragHandler {
public:
    DESCRIBED;

    bool interactable = true;
    base::Ref<RectTransform> fill;    // stretched from the left edge of its parent; a filled image is filled instead
    base::Ref<RectTransform> handle;  // moved along its parent
    int steps = 0;                    // above 0: rests only at this many even steps

    float Value() const { return _value; }
    void SetValue(float value);
    base::Event<float> Changed;  // by the player or by code

    void OnPointerDown(const Pointer& pointer) override;
    bool OnBeginDrag(const Pointer&) override { return interactable; }
    void OnDrag(const Pointer& pointer) override { OnPointerDown(pointer); }
    void OnEndDrag(const Pointer&) override {}

protected:
    void OnEnable() override { Show(); }
    bool NeedsRect() const override { return true; }

private:
    void Show();
    float _value = 0;
};

}  // namespace engine
