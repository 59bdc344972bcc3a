/*
 * Makes tweens that change the colour, the opacity or the fill of what is drawn. Each one hands
 * Tween::Value a getter, read when the tween begins, and a setter, called at every step. The forms
 * that take a scene object look for a component that they can change and pass it on to the form
 * for that component. If there is none, they log a warning and only wait.
 */
#include "engine/motion/Effect.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Drawable.h"
#include "engine/ui/CanvasPart.h"
#include "engine/ui/Image.h"

namespace engine {

namespace {

// Whatever has a field `color`.
template <class T>
Tween TintAny(T& part, const Color& to, float seconds) {
    // Writes the whole colour, alpha included, so a fade of the same part at the same time is
    // overwritten or overwrites, whichever steps later.
    return Tween::Value(
        &part, [&part] { return part.color; }, [&part](const Color& color) { part.color = color; }, to, seconds);
}
template <class T>
Tween FadeAny(T& part, float alpha, float seconds) {
    // Touches alpha alone: red, green and blue stay free for others to set meanwhile.
    return Tween::Value(
        &part, [&part] { return part.color.a; }, [&part](float alpha) { part.color.a = alpha; }, alpha, seconds);
}

// Nothing to see there, but whoever waits for it is still called back.
Tween Nothing(const SceneObject& object, float seconds) {
    base::LogWarning("{} has no picture, text or canvas group to change", object.Path());
    // Waits the full time, so that what follows in a sequence keeps its moment.
    return Tween::Wait(seconds).SetOwner(&object);
}

}  // namespace

Tween Tween::Fade(Graphic& graphic, float alpha, float seconds) { return FadeAny(graphic, alpha, seconds); }
Tween Tween::Tint(Graphic& graphic, const Color& to, float seconds) { return TintAny(graphic, to, seconds); }
Tween Tween::Fade(SpriteRenderer& sprite, float alpha, float seconds) { return FadeAny(sprite, alpha, seconds); }
Tween Tween::Tint(SpriteRenderer& sprite, const Color& to, float seconds) { return TintAny(sprite, to, seconds); }

Tween Tween::Fade(Effect& effect, float alpha, float seconds) { return FadeAny(effect, alpha, seconds); }
Tween Tween::Tint(Effect& effect, const Color& to, float seconds) { return TintAny(effect, to, seconds); }

Tween Tween::Fade(SceneObject& object, float alpha, float seconds) {
    // The first kind found wins: with a canvas group and a picture on one object, only the group's
    // alpha changes and the picture's own colour stays.
    if (auto* group = object.GetComponent<CanvasGroup>()) {
        return Value(
            group, [group] { return group->alpha; }, [group](float alpha) { group->alpha = alpha; }, alpha, seconds);
    }
    if (auto* graphic = object.GetComponent<Graphic>()) return Fade(*graphic, alpha, seconds);
    if (auto* sprite = object.GetComponent<SpriteRenderer>()) return Fade(*sprite, alpha, seconds);
    if (auto* effect = object.GetComponent<Effect>()) return Fade(*effect, alpha, seconds);
    return Nothing(object, seconds);
}

Tween Tween::Tint(SceneObject& object, const Color& to, float seconds) {
    if (auto* graphic = object.GetComponent<Graphic>()) return Tint(*graphic, to, seconds);
    if (auto* sprite = object.GetComponent<SpriteRenderer>()) return Tint(*sprite, to, seconds);
    if (auto* effect = object.GetComponent<Effect>()) return Tint(*effect, to, seconds);
    return Nothing(object, seconds);
}

Tween Tween::Fill(Image& image, float amount, float seconds) {
    return Value(
        &image, [&image] { return image.fillAmount; }, [&image](float amount) { image.fillAmount = amount; }, amount,
        seconds);
}

}  // namespace engine
