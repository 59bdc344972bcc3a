/*
 * Turns the place of a touch along the track into a value, rounds it to the steps, and shows it by
 * the fill and the handle; Changed is told when an active slider's value has really changed.
 */
#include "engine/ui/Slider.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

namespace engine {

DESCRIBE(Slider, BASE(Component), FIELD(interactable), FIELD(fill), FIELD(handle), FIELD(steps),
         PROPERTY(Value).Named("value"));

void Slider::SetValue(float value) {
    value = Clamp01(value);
    // Rounded before it is compared, so moving within a step tells nothing: with 4 steps 0.6
    // becomes round(2.4) / 4 = 0.5.
    if (steps > 0) value = std::round(value * float(steps)) / float(steps);
    if (value == _value) return;
    _value = value;
    // OnEnable shows it later, but without telling Changed.
    if (!IsActive()) return;
    Show();
    Changed.Guarded(value);
}

void Slider::Show() {
    if (fill) {
        Image* image = fill->GetComponent<Image>();
        if (image && image->type == ImageType::Filled) {
            image->fillAmount = _value;
        } else {
            fill->SetAnchorMax({_value, fill->AnchorMax().y});
        }
    }
    if (handle) {
        handle->SetAnchorMin({_value, handle->AnchorMin().y});
        handle->SetAnchorMax({_value, handle->AnchorMax().y});
    }
}

void Slider::OnPointerDown(const Pointer& pointer) {
    if (!interactable || !CanvasGroup::Allows(Owner())) return;
    // The handle's own way counts: it may end before the slider's edges.
    RectTransform* track = handle && handle->Owner().Parent() ? handle->Owner().Parent()->Rect() : Owner().Rect();
    Rect rect = track->Rect();
    if (rect.width > 0) SetValue((Canvas::LocalPoint(track->Owner(), pointer.position).x - rect.x) / rect.width);
}

}  // namespace engine
