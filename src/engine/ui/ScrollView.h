#pragma once

#include "engine/ui/RectTransform.h"
#include "engine/ui/Touches.h"

namespace engine {

// Moves its content under the finger, within its own rectangle. Add a Mask to hide what lies outside.
class ScrollView : public Component, public DragHandler, public WheelHandler, public PointerDownHandler {
public:
    DESCRIBED;

    base::Ref<RectTransform> content;  // none: the first child
    bool horizontal = false, vertical = true;
    bool scrollable = true;       // false: it does not react to the finger
    float elasticity = 0.1f;      // seconds to swing back from beyond an end; 0: it never goes beyond
    float deceleration = 0.135f;  // the share of its speed that is left after a second
    float wheelStep = 120;

    // 0, 0 shows the lower left end of the content, 1, 1 the upper right one.
    Vec2 NormalizedPosition() const;
    void SetNormalizedPosition(Vec2 position);
    float VerticalPosition() const { return NormalizedPosition().y; }
    void SetVerticalPosition(float position) { SetNormalizedPosition({NormalizedPosition().x, position}); }
    float HorizontalPosition() const { return NormalizedPosition().x; }
    void SetHorizontalPosition(float position) { SetNormalizedPosition({position, NormalizedPosition().y}); }

    Vec2 Velocity() const { return _velocity; }
    void StopMoving() { _velocity = {}; }
    bool IsDragged() const { return _dragged; }
    base::Event<Vec2> Scrolled;  // with the new normalized position

    void OnPointerDown(const Pointer&) override { StopMoving(); }
    bool OnBeginDrag(const Pointer& pointer) override;
    void OnDrag(const Pointer& pointer) override;
    void OnEndDrag(const Pointer& pointer) override;
    void OnWheel(Vec2 position, Vec2 steps) override;

protected:
    void OnLateUpdate() override;
    void OnDisable() override;
    bool NeedsRect() const override { return true; }

private:
    RectTransform* Content() const;
    Rect ContentRect() const;  // in this rectangle's space
    Vec2 Beyond() const;       // how far it has been pulled off its ends, along each axis
    void Move(Vec2 by);

    Vec2 _velocity, _last;
    bool _dragged = false;
};

}  // namespace engine
