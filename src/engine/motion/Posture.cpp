/*
 * Lays offsets, turns, scales and opacity over an object without losing the values that others
 * give it. Write handles just the parts asked for: for each, Memory compares the present value
 * with the one written last and takes a different one as the new rest, from which the result is
 * computed afresh. With rest 100 and offset 10 it writes 110; if a layout then sets 200, the next
 * write gives 210.
 */
#include "engine/motion/Posture.h"

#include "engine/motion/Effect.h"
#include "engine/motion/Unshaken.h"
#include "engine/ui/CanvasPart.h"
#include "engine/ui/RectTransform.h"

namespace engine {

DESCRIBE(Posture, BASE(Component));

void Posture::Write(uint8_t parts) {
    SceneObject& object = Owner();
    const Unshaken still(object);
    if (parts & Places) WritePlace();
    if (parts & Angles) {
        _angles.put = _angles.Rest(object.LocalAngles()) + turn;
        object.SetLocalAngles(_angles.put);
    }
    if (parts & Scales) {
        _scale.put = _scale.Rest(object.LocalScale()) * stretch * scale;
        object.SetLocalScale(_scale.put);
    }
    if (parts & Fades) WriteAlpha();
}

// What has a rectangle moves from its anchors, so that it follows when its parent changes size.
void Posture::WritePlace() {
    if (auto* rect = Owner().Rect()) {
        const Vec3 to = _place.Rest(rect->AnchoredPosition()) + offset;
        rect->SetAnchoredPosition(to.Xy());
        // Read back, as z was dropped; otherwise the next comparison could take our own write for
        // a foreign one.
        _place.put = rect->AnchoredPosition();
    } else {
        _place.put = _place.Rest(Owner().LocalPosition()) + offset;
        Owner().SetLocalPosition(_place.put);
    }
}

void Posture::WriteAlpha() {
    // The first kind found is kept while it lives. _alphaField points into it, so it is used only
    // when _faded holds.
    if (!_faded) {
        if (auto* group = GetComponent<CanvasGroup>()) {
            _faded = group;
            _alphaField = &group->alpha;
        } else if (auto* graphic = GetComponent<Graphic>()) {
            _faded = graphic;
            _alphaField = &graphic->color.a;
        } else if (auto* sprite = GetComponent<SpriteRenderer>()) {
            _faded = sprite;
            _alphaField = &sprite->color.a;
        } else if (auto* effect = GetComponent<Effect>()) {
            _faded = effect;
            _alphaField = &effect->color.a;
        }
    }
    if (!_faded) return;
    // Multiplying the remembered rest lets an object return from opacity 0.
    const float rest = _alpha.Rest({*_alphaField, 0, 0}).x;
    *_alphaField = rest * alpha;
    _alpha.put = {*_alphaField, 0, 0};
}

}  // namespace engine
