/*
 * Shifts the content's local position so that another part of it lies within the view. Drags, the
 * wheel and a set position all end in Move, which tells Scrolled. While a finger drags, OnDrag
 * gathers a speed; once it has let go, OnLateUpdate spends that speed as a glide or swings the
 * content back. Both measure with Beyond, whose negative is the step that brings an end back to
 * its edge.
 */
#include "engine/ui/ScrollView.h"

#include "base/Clock.h"
#include "engine/ui/Canvas.h"

namespace engine {

DESCRIBE(ScrollView, BASE(Component), FIELD(content), FIELD(horizontal), FIELD(vertical), FIELD(scrollable),
         FIELD(elasticity), FIELD(deceleration), FIELD(wheelStep),
         PROPERTY(VerticalPosition).Named("verticalPosition").Marked("derived"),
         PROPERTY(HorizontalPosition).Named("horizontalPosition").Marked("derived"));

// A finger's speed is the mean of its last moments, also of those in which it rested: so much of it outlives a frame.
static float SpeedKept() { return std::exp(-15 * std::clamp(base::Clock::RealDelta(), 1e-3f, 0.25f)); }

RectTransform* ScrollView::Content() const {
    if (content) return content.Get();
    return Owner().Children().empty() ? nullptr : Owner().Children().front()->Rect();
}

// The callers make sure first that there is content. Its pivot stands at place, so with place 10,
// a left edge of -50 and scale 2 the rectangle begins at 10 - 100 = -90.
Rect ScrollView::ContentRect() const {
    RectTransform& inner = *Content();
    Rect rect = inner.Rect();
    SceneObject& object = inner.Owner();
    Vec2 scale = object.LocalScale().Xy();
    // Between the two there may be others, such as a viewport; those do not turn or scale.
    Vec2 place = object.LocalPosition().Xy();
    for (auto* above = object.Parent(); above && above != &Owner(); above = above->Parent()) {
        place += above->LocalPosition().Xy();
    }
    return {place.x + rect.x * scale.x, place.y + rect.y * scale.y, rect.width * scale.x, rect.height * scale.y};
}

// Content that is smaller than the view rests at its upper left.
Vec2 ScrollView::Beyond() const {
    Rect view = Owner().Rect()->Rect(), inner = ContentRect();
    Vec2 beyond;
    if (inner.width <= view.width || inner.x > view.x) {
        beyond.x = inner.x - view.x;
    } else if (inner.Max().x < view.Max().x) {
        // For a view from 0 to 100 and content from -250 to 50 this is -50: a move of 50 to the
        // right closes the gap.
        beyond.x = inner.Max().x - view.Max().x;
    }
    if (inner.height <= view.height || inner.Max().y < view.Max().y) {
        beyond.y = inner.Max().y - view.Max().y;
    } else if (inner.y > view.y) {
        beyond.y = inner.y - view.y;
    }
    return {horizontal ? beyond.x : 0, vertical ? beyond.y : 0};
}

Vec2 ScrollView::NormalizedPosition() const {
    if (!Content()) return {0, 1};
    Rect view = Owner().Rect()->Rect(), inner = ContentRect();
    Vec2 room = inner.Size() - view.Size();
    // A view of height 100 from 0 and content of 300 from -200 give 200 / 200 = 1, the upper end.
    // Without room to scroll it says 0, 1: the upper left, where such content rests.
    return {room.x > 0 ? (view.x - inner.x) / room.x : 0, room.y > 0 ? (view.y - inner.y) / room.y : 1};
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
    if (!Content()) return;
    Rect view = Owner().Rect()->Rect(), inner = ContentRect();
    Vec2 room = inner.Size() - view.Size(), wanted = view.Min() - room * position;
    StopMoving();
    Move({horizontal && room.x > 0 ? wanted.x - inner.x : 0, vertical && room.y > 0 ? wanted.y - inner.y : 0});
}

void ScrollView::Move(Vec2 by) {
    if (by == Vec2()) return;
    SceneObject& object = Content()->Owner();
    object.SetLocalPosition(object.LocalPosition() + Vec3(by));
    Scrolled.Guarded(NormalizedPosition());
}

bool ScrollView::OnBeginDrag(const Pointer& pointer) {
    // One that scrolls the other way is left to whoever stands above.
    Vec2 way = pointer.position - pointer.start;
    bool along = std::abs(way.x) > std::abs(way.y) ? horizontal : vertical;
    if (!scrollable || !Content() || !along) return false;
    _dragged = true;
    // From here, not from where the finger came down, so the content does not jump by the distance
    // that made it a drag.
    _last = pointer.position;
    _velocity = {};
    return true;
}

void ScrollView::OnDrag(const Pointer& pointer) {
    if (!_dragged || !Content()) return;
    Vec2 by = Canvas::LocalPoint(Owner(), pointer.position) - Canvas::LocalPoint(Owner(), _last);
    by = {horizontal ? by.x : 0, vertical ? by.y : 0};
    _last = pointer.position;
    // Pulled beyond its end it follows more and more slowly.
    Vec2 beyond = Beyond(), size = Owner().Rect()->Size();
    auto resist = [&](float step, float off, float length) {
        if (off * step <= 0) return step;
        // At a tenth of the view's length beyond the end 0.45 of the step is left, and from 0.55
        // on nothing.
        return elasticity > 0 ? step * std::max(0.0f, 0.55f - std::abs(off) / length) : 0.0f;
    };
    by = {resist(by.x, beyond.x, size.x), resist(by.y, beyond.y, size.y)};
    Move(by);
    // A step that starts within the ends is let through whole above, so it may still overshoot.
    if (elasticity <= 0) Move(-Beyond());
    // Before this frame's fading, which it is to come out of with its full share.
    _velocity += by / std::max(base::Clock::RealDelta(), 1e-3f) * (1 / SpeedKept() - 1);
}

void ScrollView::OnEndDrag(const Pointer&) {
    // This is the frame's fading, which OnLateUpdate leaves out once the drag is over.
    if (std::exchange(_dragged, false)) _velocity = _velocity * SpeedKept();
}

void ScrollView::OnWheel(Vec2, Vec2 steps) {
    if (!scrollable || !Content()) return;
    StopMoving();
    Move({horizontal ? steps.x * wheelStep : 0, vertical ? -steps.y * wheelStep : 0});
    Move(-Beyond());
}

void ScrollView::OnLateUpdate() {
    // At 60 frames a second about 0.78 of the speed is kept, and OnDrag's latest speed comes in
    // with the other 0.22. A finger that rests gets no OnDrag, so its speed fades here.
    if (_dragged) _velocity = _velocity * SpeedKept();
    if (_dragged || !Content()) return;
    float seconds = base::Clock::RealDelta();
    Vec2 beyond = Beyond();
    auto settle = [&](float& speed, float off) {
        if (off != 0) {
            speed = 0;
            if (std::abs(off) < 0.5f || elasticity <= 0) return -off;
            // With an elasticity of 0.1 a frame of 1/60 second closes about 15% of the gap.
            return -off * (1 - std::exp(-seconds / elasticity));
        }
        speed *= std::pow(deceleration, seconds);
        if (std::abs(speed) < 5) speed = 0;
        return speed * seconds;
    };
    Move({settle(_velocity.x, beyond.x), settle(_velocity.y, beyond.y)});
}

void ScrollView::OnDisable() {
    _dragged = false;
    _velocity = {};
}

}  // namespace engine
