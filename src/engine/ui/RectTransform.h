#pragma once

#include "engine/scene/SceneObject.h"

#include <array>

namespace engine {

// Where in the parent's rectangle an object is held, as fractions from its lower left. In data either four numbers,
// "0 0 1 1", or a name: "centre", "top", "bottomLeft" …, "stretch", and for the whole of one edge or line "wholeTop",
// "wholeBottom", "wholeLeft", "wholeRight", "wholeWidth", "wholeHeight".
struct AnchorBox {
    Vec2 min{0.5f, 0.5f}, max{0.5f, 0.5f};
    constexpr bool operator==(const AnchorBox&) const = default;
};

// Gives its object a rectangle that follows the parent's. Its object's local position and this component's anchored
// position are two ways to say the same thing, so tweens may use either.
class RectTransform final : public Component {
public:
    DESCRIBED;

    const AnchorBox& Anchors() const { return _anchors; }
    void SetAnchors(const AnchorBox& anchors);
    Vec2 AnchorMin() const { return _anchors.min; }
    Vec2 AnchorMax() const { return _anchors.max; }
    void SetAnchorMin(Vec2 min) { SetAnchors({min, _anchors.max}); }
    void SetAnchorMax(Vec2 max) { SetAnchors({_anchors.min, max}); }

    // The point of the rectangle that stands at the object's position and about which it turns, as a fraction.
    Vec2 Pivot() const { return _pivot; }
    void SetPivot(Vec2 pivot);
    // From the anchors to the pivot.
    Vec2 AnchoredPosition() const { return _position; }
    void SetAnchoredPosition(Vec2 position);
    // How much larger than the box of its anchors it is: its size, where the anchors meet in a point.
    Vec2 SizeDelta() const { return _sizeDelta; }
    void SetSizeDelta(Vec2 sizeDelta);

    // The same by the distances of its corners from the anchors.
    Vec2 OffsetMin() const { return _position - _sizeDelta * _pivot; }
    Vec2 OffsetMax() const { return _position + _sizeDelta * (Vec2{1, 1} - _pivot); }
    void SetOffsets(Vec2 min, Vec2 max);
    // Left, bottom, right and top distance from the anchors, inwards.
    Vec4 Inset() const;
    void SetInset(const Vec4& inset);

    // The rectangle in its own space: the pivot is at 0, 0.
    const engine::Rect& Rect() const;
    Vec2 Size() const { return Rect().Size(); }
    // Whatever the anchors are.
    void SetSize(Vec2 size);

    // Lower left, upper left, upper right, lower right.
    std::array<Vec3, 4> WorldCorners() const;
    engine::Rect WorldRect() const;  // upright, around the corners
    Vec3 WorldCentre() const;
    // Whether a point of the world's plane lies in it.
    bool Contains(Vec3 world) const;

    // Told before the frame is drawn.
    base::Event<> Resized;

    // For the scene: brings the object's local position up to date, or says that it is no longer.
    void Update() const {
        if (_stale) Compute();
    }
    void MarkStale();
    void MarkAllStale();
    void Shift(Vec2 by) { _position += by; }
    static void TellResized();

private:
    void Compute() const;

    AnchorBox _anchors;
    Vec2 _pivot{0.5f, 0.5f}, _position, _sizeDelta{100, 100};
    mutable engine::Rect _rect;
    mutable bool _stale = true;  // and then so are the rectangles below
};

}  // namespace engine

template <>
struct base::ValueText<engine::AnchorBox> {
    static bool Read(std::string_view text, engine::AnchorBox& anchors);
    static std::string Write(const engine::AnchorBox& anchors);
};
