/*
 * Sizes the canvases that are on and walks the trees below them, both to draw and to find what a
 * touch meets. Layout() comes first in a frame: it fits root canvases to the screen or a camera's
 * view, then lets the layout groups arrange themselves. Draw() and Hit() share one walk and differ
 * in what the CanvasPass carries, a renderer or a ray. A canvas inside another belongs to the
 * outer one's walk unless it overrides the sorting.
 */
#include "engine/ui/Canvas.h"

#include "engine/scene/Scene.h"
#include "engine/scene/Screen.h"
#include "engine/ui/LayoutGroup.h"

#include <algorithm>

namespace engine {

DESCRIBE(Canvas, BASE(Drawable), FIELD(mode), FIELD(camera), FIELD(distance), FIELD(scale), FIELD(overrideSorting),
         FIELD(catchesTouches));

namespace {
// Holds plain pointers, put in by Join() and taken out by Leave(). Hit() also uses it to tell
// canvases from other drawables.
std::vector<Canvas*> canvases;  // those that are on
}

Canvas::~Canvas() { Owner()._canvas = nullptr; }

void Canvas::OnCreate() { Owner()._canvas = this; }

void Canvas::Join() {
    Drawable::Join();
    canvases.push_back(this);
    Fit();
}

void Canvas::Leave() {
    std::erase(canvases, this);
    Drawable::Leave();
}

// Climbs to the very top, and the last canvas met wins. One that is switched off counts too, since
// its object points to it from OnCreate() until it is destroyed.
const Canvas& Canvas::Root() const {
    const Canvas* root = this;
    for (SceneObject* above = Owner().Parent(); above; above = above->Parent()) {
        if (above->_canvas) root = above->_canvas;
    }
    return *root;
}

bool Canvas::IsOnOverlay(const SceneObject& object) {
    const Canvas* root = nullptr;
    for (const SceneObject* above = &object; above; above = above->Parent()) {
        if (above->_canvas) root = above->_canvas;
    }
    return root && root->mode == CanvasMode::Overlay;
}

// Mode and camera are read from the root, so those of a canvas inside another have no effect here.
Camera* Canvas::ViewedBy() const {
    const Canvas& root = Root();
    if (root.mode == CanvasMode::Overlay) return nullptr;
    if (root.camera) return root.camera.Get();
    for (Camera* one : Camera::All()) {
        if (one->Sees(root.Owner().Layer())) return one;
    }
    return nullptr;
}

// A root canvas fills the screen, or the same field at its distance from the camera.
void Canvas::Fit() {
    if (!IsRoot() || mode == CanvasMode::World) return;
    SceneObject& owner = Owner();
    RectTransform& rect = *owner.Rect();
    rect.SetPivot({0.5f, 0.5f});
    // Points are divided by the scale, and the object's scale multiplies them back: on a screen of
    // 800 by 600 a scale of 2 gives a rectangle of 400 by 300, shown twice as large.
    rect.SetSizeDelta(Screen::Size() / scale);
    if (mode == CanvasMode::Overlay) {
        owner.SetLocalPosition(Screen::Size() / 2);
        owner.SetLocalScale({scale, scale, scale});
        return;
    }
    Camera* viewer = ViewedBy();
    if (!viewer) return;
    // Height of the camera's field at that distance. With 60 degrees and a distance of 100 it is 2
    // * 100 * tan(30°), about 115; on a screen 1000 points high one point is then about 0.115
    // units.
    float height = viewer->perspective ? 2 * distance * std::tan(Radians(viewer->fieldOfView / 2)) : viewer->size * 2;
    float size = height > 0 ? height / Screen::Size().y * scale : scale;
    const Matrix& seen = viewer->Owner().ToWorld();
    owner.SetPosition(seen.Position() + seen.Direction({0, 0, 1}).Normalized() * distance);
    Quaternion rotation = viewer->Owner().Rotation();
    if (!(rotation == owner.Rotation())) owner.SetRotation(rotation);
    owner.SetLocalScale({size, size, size});
}

void Canvas::Layout() {
    for (size_t i = 0; i < canvases.size(); i++) {
        Canvas& canvas = *canvases[i];
        // The mode is a plain field that can change without notice, so it is compared here with
        // the one seen last.
        if (canvas.mode != canvas._knownMode) Drawing::SortAgain();
        canvas._knownMode = canvas.mode;
        canvas.Fit();
    }
    // Goes after all roots are fitted, so that groups arrange within this frame's sizes; word of
    // new sizes goes out last.
    LayoutGroup::ArrangeAll();
    RectTransform::TellResized();
}

// --- Drawing ---

void Canvas::Walk(SceneObject& object, CanvasPass& pass, bool isTop) {
    // The canvas where a walk starts is let through, or one that overrides sorting would skip
    // itself. Met further down, such a canvas is left to its own Draw().
    if (object._canvas && !isTop) {
        if (!object._canvas->IsActive() || object._canvas->overrideSorting) return;
    }
    WalkParts(object, object._parts, pass);
}

// The parts of an object nest like brackets: each enters, then the next part, at last the
// children, and they exit in reverse. A part that refuses in Enter() gets no Exit(), and neither
// later parts nor children are reached.
void Canvas::WalkParts(SceneObject& object, CanvasPart* part, CanvasPass& pass) {
    if (!part) {
        for (size_t i = 0; i < object._children.size(); i++) {
            SceneObject& child = *object._children[i];
            if (child._active) Walk(child, pass, false);
        }
    } else if (part->Enter(pass)) {
        WalkParts(object, part->_next, pass);
        part->Exit(pass);
    }
}

void Canvas::Draw(Renderer& renderer) {
    if (!IsDrawnAlone() || (mode == CanvasMode::Camera && IsRoot() && Drawing::CurrentCamera() != ViewedBy())) return;
    // Starts at the parent, because the walk itself enters the groups on the canvas's own object;
    // they would count twice otherwise.
    CanvasPass pass = CanvasGroup::Around(Owner().Parent());
    pass.renderer = &renderer;
    if (pass.opacity > 0) Walk(Owner(), pass, true);
}

CameraView Canvas::OverlayView() { return {Matrix(), Matrix::Orthographic(Screen::Area()), Screen::Viewport()}; }

// --- Touches ---

Vec2 Canvas::LocalPoint(const SceneObject& object, Vec2 screen) {
    const auto* canvas = object.GetComponentInParent<Canvas>();
    const Camera* viewer = canvas ? canvas->ViewedBy() : nullptr;
    // Without a camera the world is the screen in points, so the ray starts at the finger and runs
    // straight along z.
    Ray ray = viewer ? viewer->ScreenRay(screen) : Ray{Vec3(screen, -1000), {0, 0, 1}};
    CanvasPass pass;
    pass.ray = &ray;
    return pass.LocalPoint(object);
}

engine::Rect Canvas::ScreenRect(const RectTransform& rect) {
    const auto* canvas = rect.GetComponentInParent<Canvas>();
    const Camera* viewer = canvas ? canvas->ViewedBy() : nullptr;
    // Inside out at first, so that the first corner sets both. The result is the upright box
    // around a rectangle that may be turned.
    Vec2 min{1e9f, 1e9f}, max = -min;
    for (Vec3 corner : rect.WorldCorners()) {
        Vec2 at = viewer ? viewer->WorldToScreen(corner).Xy() : corner.Xy();
        min = {std::min(min.x, at.x), std::min(min.y, at.y)};
        max = {std::max(max.x, at.x), std::max(max.y, at.y)};
    }
    return engine::Rect::FromCorners(min, max);
}

void Canvas::Hit(Vec2 screen, std::vector<Graphic*>& hits) {
    hits.clear();
    auto search = [&](const Camera* viewer, const Ray& ray) {
        for (auto* drawable : Drawing::Sorted()) {
            // The sorted list may have empty places and drawables of other kinds; only membership
            // in the list of canvases makes the cast below valid.
            if (!drawable || std::find(canvases.begin(), canvases.end(), drawable) == canvases.end()) continue;
            auto& canvas = static_cast<Canvas&>(*drawable);
            if (canvas.catchesTouches && canvas.IsDrawnAlone() && canvas.ViewedBy() == viewer) {
                CanvasPass pass = CanvasGroup::Around(canvas.Owner().Parent());
                pass.hits = &hits;
                pass.ray = &ray;
                Walk(canvas.Owner(), pass, true);
            }
        }
    };
    // Searches from back to front: what cameras show first, then what has no camera. Turning the
    // list round at the end puts the foremost graphic first. Cameras that draw into a target are
    // passed over.
    for (auto* viewer : Camera::All()) {
        if (!viewer->target) search(viewer, viewer->ScreenRay(screen));
    }
    search(nullptr, {Vec3(screen, -1000), {0, 0, 1}});
    std::reverse(hits.begin(), hits.end());
}

}  // namespace engine
