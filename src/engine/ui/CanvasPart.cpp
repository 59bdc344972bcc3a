/*
 * Keeps the parts of each object in a list ordered by rank, and holds what groups, graphics and
 * masks do as a canvas walks over them. Enter() changes the shared CanvasPass or acts on it, and
 * Exit() undoes that once everything below is done. With a renderer in the pass they draw; without
 * one they gather the graphics that a ray meets.
 */
#include "engine/ui/CanvasPart.h"

#include "engine/draw/RenderTarget.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FadePicture.h"

namespace engine {

DESCRIBE(CanvasPart, BASE(Component));
DESCRIBE(Graphic, BASE(CanvasPart), FIELD(color), FIELD(material), FIELD(grey), FIELD(raycastTarget));
DESCRIBE(CanvasGroup, BASE(CanvasPart), FIELD(alpha), FIELD(grey), FIELD(interactable), FIELD(catchesTouches),
         FIELD(ignoresParents), FIELD(fadesAsOne));
DESCRIBE(Mask, BASE(CanvasPart), FIELD(byShape), FIELD(showsGraphic), FIELD(inset));

// Goes behind parts of equal rank, so those keep the order in which they joined. Groups thus stand
// at the front, and Around() and Allows() may stop at the first part that is none.
void CanvasPart::Join() {
    CanvasPart** place = &Owner()._parts;
    while (*place && (*place)->GetRank() <= GetRank()) place = &(*place)->_next;
    _next = *place;
    *place = this;
}

// Expects the part to be in the list: the search has no other end.
void CanvasPart::Leave() {
    CanvasPart** place = &Owner()._parts;
    while (*place != this) place = &(*place)->_next;
    *place = _next;
    _next = nullptr;
}

// --- Graphic ---

// Not if it has shrunk to nothing, or lies behind a camera that looks into the depth.
static bool IsInReach(const SceneObject& object, const Ray& ray) {
    const Matrix& world = object.ToWorld();
    // An axis scaled to zero leaves no plane that a ray could cross.
    if (world.Direction({1, 0, 0}) == Vec3() || world.Direction({0, 1, 0}) == Vec3()) return false;
    const auto* canvas = object.GetComponentInParent<Canvas>();
    const Camera* viewer = canvas ? canvas->ViewedBy() : nullptr;
    // Measured along the ray to the object's origin: 5 units ahead gives 5, as far behind gives -5
    // and is refused.
    return !viewer || !viewer->perspective || (world.Position() - ray.origin).Dot(ray.direction) > 0;
}

DrawStyle Graphic::Style(const CanvasPass& pass) const {
    return {color * pass.tint, pass.opacity, material.Get(), Blend::Normal, std::max(grey, pass.grey)};
}

bool Graphic::Catches(Vec2 point) const { return Owner().Rect()->Rect().Contains(point); }

bool Graphic::Enter(CanvasPass& pass) {
    if (pass.renderer) {
        // A graphic that is fully transparent is not drawn, yet can still catch touches, as the
        // branch below does not ask for opacity.
        if (color.a * pass.opacity > 0 && !_masksOnly) Draw(pass, Style(pass));
    } else if (raycastTarget && pass.catchesTouches && Catches(pass.LocalPoint(Owner())) &&
               IsInReach(Owner(), *pass.ray)) {
        // An object's graphic is entered before its children, which keeps the hits in order from
        // back to front.
        pass.hits->push_back(this);
    }
    return true;
}

Vec2 CanvasPass::LocalPoint(const SceneObject& object) const {
    Matrix toLocal = object.ToLocal();
    // The ray is brought into the object's space and cut with its plane at z = 0. For an unscaled
    // object at (100, 50) on an overlay, a finger at (130, 60) gives (30, 10).
    return Ray{toLocal.Point(ray->origin), toLocal.Direction(ray->direction)}.AtDepth(0).Xy();
}

// --- CanvasGroup ---

CanvasGroup::CanvasGroup() = default;
CanvasGroup::~CanvasGroup() = default;

bool CanvasGroup::Enter(CanvasPass& pass) {
    if (pass.renderer && alpha <= 0) return false;
    // Kept before Apply() changes the pass, so that Exit() can hand the old values to what comes
    // next.
    _around = pass;
    Apply(pass);
    if (!pass.renderer) return true;
    // Within the picture all is drawn at full opacity and the group's own is used once, on the
    // whole. Otherwise two things at 0.5 would show through each other where they overlap. At full
    // opacity no picture is needed.
    if (fadesAsOne && pass.opacity < 1 && !pass.isInPicture && !Drawing::CurrentCamera()) {
        BeginPicture(*pass.renderer);
        pass.opacity = 1;
        pass.isInPicture = true;
    }
    return true;
}

// Until Exit() all is drawn into the picture.
void CanvasGroup::BeginPicture(Renderer& renderer) {
    CameraView view = Canvas::OverlayView();
    const Vec2 size = Screen::PixelSize() * view.viewport.Size();
    const int width = int(std::round(size.x)), height = int(std::round(size.y));
    _picture = FadePicture::Take(width, height);
    view.viewport = {0, 0, 1, 1};
    view.clear = Transparent;
    view.target = _picture.get();
    // The running view has to end before the one that draws into the picture begins; Exit()
    // switches back the same way.
    renderer.End();
    renderer.Begin(view);
}

void CanvasGroup::Apply(CanvasPass& pass) const {
    // A group of 0.5 within another of 0.5 gives 0.25, or 0.5 if it ignores its parents.
    pass.opacity = ignoresParents ? alpha : pass.opacity * alpha;
    pass.grey = ignoresParents ? grey : std::max(pass.grey, grey);
    pass.catchesTouches = catchesTouches && (ignoresParents || pass.catchesTouches);
}

CanvasPass CanvasGroup::Around(const SceneObject* object) {
    if (!object) return {};
    // Goes up first and applies on the way back, outermost first, so that a group which ignores
    // its parents can override what came from above.
    CanvasPass pass = Around(object->Parent());
    for (CanvasPart* part = object->_parts; part && part->GetRank() == GroupRank; part = part->_next) {
        static_cast<CanvasGroup*>(part)->Apply(pass);
    }
    return pass;
}

void CanvasGroup::Exit(CanvasPass& pass) {
    pass = _around;
    if (!pass.renderer || !_picture) return;
    // Finds the group's opacity again, which Enter() had replaced by 1 while the picture was
    // filled.
    Apply(pass);
    pass.renderer->End();
    pass.renderer->Begin(Canvas::OverlayView());
    pass.renderer->Draw(Sprite::Of(_picture->Picture()), Screen::Area(), Matrix(), {.opacity = pass.opacity});
    FadePicture::GiveBack(std::move(_picture));
    pass = _around;
}

// Asks from the inside out. A group's own refusal counts before its ignoresParents, which then
// ends the search without asking those above.
bool CanvasGroup::Allows(const SceneObject& object) {
    for (const SceneObject* above = &object; above; above = above->Parent()) {
        for (CanvasPart* part = above->_parts; part && part->GetRank() == GroupRank; part = part->_next) {
            auto& group = static_cast<CanvasGroup&>(*part);
            if (!group.interactable) return false;
            if (group.ignoresParents) return true;
        }
    }
    return true;
}

// --- Mask ---

bool Mask::Enter(CanvasPass& pass) {
    Graphic* shape = nullptr;
    // Graphics rank behind masks, so looking onward from here is enough. Without a graphic the
    // rectangle serves, even if byShape is set.
    for (CanvasPart* part = byShape ? _next : nullptr; part; part = part->_next) {
        if (part->GetRank() == GraphicRank) shape = static_cast<Graphic*>(part);
    }
    const RectTransform& rect = *Owner().Rect();
    Rect area = rect.Rect();
    // A rectangle from (0, 0) to (100, 50) with an inset of 10, 5, 20, 5 leaves (10, 5) to (80,
    // 45).
    area = Rect::FromCorners(area.Min() + Vec2{inset.x, inset.y}, area.Max() - Vec2{inset.z, inset.w});
    if (!pass.renderer) {
        Vec2 point = pass.LocalPoint(Owner());
        return shape ? shape->Catches(point) : area.Contains(point);
    }
    _clipping = !shape;
    if (_clipping) {
        pass.renderer->PushClip(area, Owner().ToWorld());
    } else {
        pass.renderer->BeginMask();
        // Drawn white and at full opacity, whatever its color or the groups around it, so that a
        // fade does not change the shape cut out.
        shape->Draw(pass, {White, 1, nullptr});
        pass.renderer->UseMask();
    }
    _hidden = shape && !showsGraphic ? shape : nullptr;
    // The walk comes to the graphic right after this, and would draw it visibly.
    if (_hidden) _hidden->_masksOnly = true;
    return true;
}

void Mask::Exit(CanvasPass& pass) {
    if (_hidden) _hidden->_masksOnly = false;
    // While touches are sought Enter() has pushed nothing on a renderer, so there is nothing to
    // take back.
    if (!pass.renderer) return;
    _clipping ? pass.renderer->PopClip() : pass.renderer->EndMask();
}

}  // namespace engine
