#pragma once

#include "base/Enum.h"
#include "engine/scene/Drawable.h"
#include "engine/ui/CanvasPart.h"

namespace engine {

// Overlay: over all cameras. Camera: filling what a camera sees, at a distance, so that the world may stand before and
// behind it. World: a thing in the world like any other.
ENUM(CanvasMode, Overlay, Camera, World);

// Shows images, labels and controls: all that have a rectangle below it. One on top has the screen's size in points.
// One inside another has a sorting layer and order of its own, and may be switched off while its objects stay active.
class Canvas : public Drawable {
public:
    DESCRIBED;

    CanvasMode mode = CanvasMode::Overlay;
    base::Ref<Camera> camera;  // that shows it; none: the first that sees it
    float distance = 100;      // from that camera
    float scale = 1;           // above 1 shows larger things and less of them
    // For a canvas inside another: without it, it is drawn in its place in the tree.
    bool overrideSorting = false;
    bool catchesTouches = true;

    ~Canvas() override;
    bool IsRoot() const { return &Root() == this; }
    // The camera through which touches reach it; null for an overlay.
    Camera* ViewedBy() const;
    const Canvas& Root() const;
    static bool IsOnOverlay(const SceneObject& object);

    // Brings sizes, places and layouts up to date, as each frame does before drawing.
    static void Layout();
    // The graphics under a point of the screen, from front to back.
    static void Hit(Vec2 screen, std::vector<Graphic*>& hits);
    // Where a point of the screen lies in the plane of an object on a canvas, in that object's space.
    static Vec2 LocalPoint(const SceneObject& object, Vec2 screen);
    // Where a rectangle shows on the screen.
    static engine::Rect ScreenRect(const RectTransform& rect);
    // What overlays are drawn with: their world is the screen, in points.
    static CameraView OverlayView();

protected:
    void Draw(Renderer& renderer) override;
    void Join() override;
    void Leave() override;
    bool NeedsRect() const override { return true; }

private:
    void OnCreate() override;
    void Fit();
    bool IsDrawnAlone() const { return overrideSorting || IsRoot(); }
    static void Walk(SceneObject& object, CanvasPass& pass, bool isTop);
    CanvasMode _knownMode = CanvasMode::Overlay;
    static void WalkParts(SceneObject& object, CanvasPart* part, CanvasPass& pass);
};

}  // namespace engine
