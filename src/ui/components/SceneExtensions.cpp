/*
 * Free helpers for animators, tweens, scales and rectangles. They keep no state; a tween they make
 * goes back to the caller.
 */
#include "ui/components/SceneExtensions.h"

#include "engine/scene/Drawable.h"

namespace Zelk {

using namespace engine;

void PlayMainOrRebind(Animator& animator, bool resetParameters) {
    // Without "Main" the parameter `resetParameters` plays no part.
    if (!animator.Has("Main")) return animator.Rebind();
    if (resetParameters) animator.ResetParameters();
    animator.Play("Main");
}

Tween DoAlpha(Graphic& graphic, float alpha, float secondsPerUnit) {
    // From alpha 0.25 to 1 with 2 seconds per unit takes 1.5 seconds; if it is there already, 0.
    return Tween::Fade(graphic, alpha, std::abs(alpha - graphic.color.a) * secondsPerUnit);
}

Tween DoAlpha(SpriteRenderer& sprite, float alpha, float secondsPerUnit) {
    return Tween::Fade(sprite, alpha, std::abs(alpha - sprite.color.a) * secondsPerUnit);
}

Tween ScrollVerticalToNormalizedPosition(ScrollView& view, float position, float seconds) {
    // The view's own movement would otherwise pull against the tween.
    view.StopMoving();
    auto get = [&view] { return view.VerticalPosition(); };
    auto set = [&view](float now) { view.SetVerticalPosition(now); };
    return Tween::Value(&view, get, set, Clamp01(position), seconds).SetEase(Ease::InOutQuad);
}

void SetGlobalScale(SceneObject& object, Vec3 scale) {
    const Vec3 above = object.Parent() ? object.Parent()->WorldScale() : Vec3(1, 1, 1);
    // Below a parent of scale 2, a wanted 1 becomes 0.5. No axis of the parent's scale may be 0.
    object.SetLocalScale({scale.x / above.x, scale.y / above.y, scale.z / above.z});
}

bool Intersect(const Rect& first, const Rect& second) {
    return first.x <= second.Max().x && second.x <= first.Max().x && first.y <= second.Max().y &&
           second.y <= first.Max().y;
}

bool Contains(const Rect& outer, const Rect& inner, Vec2& overstepping) {
    const Vec2 offset = inner.Centre() - outer.Centre();
    // Outer 10 wide, inner 4, its centre 2 to the left: 3 - 2 leaves 1, given as -1.
    const Vec2 margin = (outer.Size() - inner.Size()) / 2 - Vec2{std::abs(offset.x), std::abs(offset.y)};
    overstepping = {offset.x < 0 ? -margin.x : margin.x, offset.y < 0 ? -margin.y : margin.y};
    return margin.x >= 0 && margin.y >= 0;
}

}  // namespace Zelk
