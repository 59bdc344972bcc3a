#pragma once

#include "engine/assets/Kinds.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Camera.h"
#include "engine/ui/RectTransform.h"

namespace engine {

// What a canvas hands down while it walks its tree.
struct CanvasPass {
    Renderer* renderer = nullptr;  // null while touches look for their target
    float opacity = 1, grey = 0;
    Color tint;
    bool catchesTouches = true;
    bool isInPicture = false;  // of a group that fades as one

    // For touches: the ray through the finger, and what it has met so far, from back to front.
    const Ray* ray = nullptr;
    std::vector<class Graphic*>* hits = nullptr;
    Vec2 LocalPoint(const SceneObject& object) const;
};

// A component that takes part when a canvas draws its tree: before the object's children, and after them.
class CanvasPart : public Component {
public:
    DESCRIBED;

protected:
    // False passes over the object and all below.
    virtual bool Enter(CanvasPass&) { return true; }
    virtual void Exit(CanvasPass&) {}
    // Which part of an object comes first.
    enum Rank { GroupRank, ControlRank, MaskRank, GraphicRank };
    virtual Rank GetRank() const = 0;

    void Join() override;
    void Leave() override;
    bool NeedsRect() const override { return true; }

private:
    friend class Canvas;
    friend class CanvasGroup;
    friend class Mask;
    CanvasPart* _next = nullptr;  // on the same object
};

// What one sees and touches on a canvas. One for each object.
class Graphic : public CanvasPart {
public:
    DESCRIBED;

    Color color;
    Asset<Material> material;
    float grey = 0;             // for what is locked or not yet won
    bool raycastTarget = true;  // touches end here, and go no further down

    // The room that it would like when it may be at most `width` wide; 0: as wide as it likes. Below 0: it does not
    // care.
    virtual Vec2 PreferredSize(float) const { return {-1, -1}; }
    // Whether it catches a touch at that point of its rectangle's space.
    virtual bool Catches(Vec2 point) const;

protected:
    virtual void Draw(CanvasPass& pass, const DrawStyle& style) = 0;
    DrawStyle Style(const CanvasPass& pass) const;

    bool Enter(CanvasPass& pass) override;
    Rank GetRank() const override { return GraphicRank; }

private:
    friend class Mask;
    bool _masksOnly = false;
};

// Fades, greys or silences all that is below.
class CanvasGroup : public CanvasPart {
public:
    DESCRIBED;
    CanvasGroup();
    ~CanvasGroup() override;

    float alpha = 1;
    float grey = 0;
    bool interactable = true;     // false: controls below do not react
    bool catchesTouches = true;   // false: touches pass through
    bool ignoresParents = false;  // starts afresh
    // Fades as one picture, in which what is in front hides what is behind. Costs a second screen while it fades. Only
    // on overlays, and not within a Mask or another such group.
    bool fadesAsOne = false;

    // Whether the groups around an object let controls react.
    static bool Allows(const SceneObject& object);
    // What the groups of an object and all above it hand down.
    static CanvasPass Around(const SceneObject* object);

protected:
    bool Enter(CanvasPass& pass) override;
    void Exit(CanvasPass& pass) override;
    Rank GetRank() const override { return GroupRank; }

private:
    void Apply(CanvasPass& pass) const;
    void BeginPicture(Renderer& renderer);

    CanvasPass _around;
    std::unique_ptr<RenderTarget> _picture;  // while it fades as one
};

// Shows what is below only within the rectangle, or within the shape of the object's own graphic. Touches outside of it
// do not count either.
class Mask : public CanvasPart {
public:
    DESCRIBED;

    bool byShape = false;      // the graphic's, where it is at least half opaque
    bool showsGraphic = true;  // for byShape: whether the graphic itself is seen
    Vec4 inset;                // left, bottom, right, top; for the rectangle

protected:
    bool Enter(CanvasPass& pass) override;
    void Exit(CanvasPass& pass) override;
    Rank GetRank() const override { return MaskRank; }

private:
    bool _clipping = false;
    Graphic* _hidden = nullptr;
};

}  // namespace engine
