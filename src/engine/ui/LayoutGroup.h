#pragma once

#include "engine/ui/CanvasPart.h"
#include "engine/ui/RectTransform.h"

namespace engine {

// Tells the group around an object how much room it wants. Without this, and below 0, it is the size that it has.
class LayoutSize : public Component {
public:
    DESCRIBED;
    Vec2 minimum{-1, -1}, preferred{-1, -1};
    Vec2 flexible;         // its share of what is left over
    bool ignored = false;  // the group leaves it where it is

protected:
    bool NeedsRect() const override { return true; }
};

// Places the active children of its object before each frame is drawn, and tells how much room they need.
class LayoutGroup : public Component {
public:
    DESCRIBED;

    Vec4 padding;            // left, bottom, right, top
    Vec2 align{0.5f, 0.5f};  // where the children stand when there is room left, as a fraction from the lower left
    // Takes its own size from its children: it grows and shrinks with them.
    bool fitWidth = false, fitHeight = false;

    // The room for all children and the padding, when it may be at most `width` wide; 0: as wide as it likes.
    virtual Vec2 PreferredSize(float width) const = 0;

    // Now, children first: for those who need the sizes within the call.
    void Rebuild();
    static void Rebuild(SceneObject& top);
    static void ArrangeAll();

protected:
    virtual void Arrange(const Rect& inside) = 0;

    void Join() override;
    void Leave() override;
    bool NeedsRect() const override { return true; }

    struct Wish {
        RectTransform* rect;
        Vec2 size;
        Vec2 flexible;
    };
    // What each child would like; shared by all groups, valid until the next call.
    const std::vector<Wish>& Wishes() const;
    // Places a child by its lower left corner in this rectangle's space.
    static void Place(RectTransform& child, Vec2 corner, Vec2 size);

private:
    void Fit();
    void ArrangeNow();
    unsigned _depth = 0;
};

// Side by side, or one below the other.
class LineLayout : public LayoutGroup {
public:
    DESCRIBED;

    // Along the line children keep their own size, or share what is left by their `flexible`.
    float spacing = 0;
    bool reversed = false;
    bool stretch = false;  // across the line they take the whole room

    Vec2 PreferredSize(float width) const override;

protected:
    explicit LineLayout(bool vertical) : _vertical(vertical) {}
    void Arrange(const Rect& inside) override;

private:
    bool _vertical;
};

class HorizontalLayout : public LineLayout {
public:
    DESCRIBED;
    HorizontalLayout() : LineLayout(false) {}
};

class VerticalLayout : public LineLayout {
public:
    DESCRIBED;
    VerticalLayout() : LineLayout(true) {}
};

// Rows from the upper left, as many columns as fit.
class GridLayout : public LayoutGroup {
public:
    DESCRIBED;

    Vec2 cell{100, 100}, spacing;
    int columns = 0;  // 0: as many as fit

    Vec2 PreferredSize(float width) const override;

protected:
    void Arrange(const Rect& inside) override;

private:
    int Columns(float width) const;
};

// Gives a label, image or group without children the size that it would like.
class SizeFitter : public LayoutGroup {
public:
    DESCRIBED;
    SizeFitter() { fitWidth = fitHeight = true; }
    Vec2 PreferredSize(float width) const override;

protected:
    void Arrange(const Rect&) override {}
};

// Keeps the object within what no notch or system bar covers.
class SafeArea : public Component {
public:
    DESCRIBED;

protected:
    void OnEnable() override;
    bool NeedsRect() const override { return true; }

private:
    void Fit();
};

}  // namespace engine
