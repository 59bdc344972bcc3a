/*
 * Keeps one list of the drawables that are on and draws it once for each camera and once for
 * overlays. Joining appends to the list and leaving only empties a place; Sorted closes the gaps
 * and restores the order at the start of each pass. It sorts by remembered keys, which it first
 * compares with the present ones. Each drawable knows its index in the list, so this must be
 * renewed whenever entries move.
 */
#include "engine/scene/Drawable.h"

#include "engine/scene/Scene.h"
#include "engine/scene/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FadePicture.h"

#include <algorithm>

namespace engine {

DESCRIBE(Drawable, BASE(Component), FIELD(sortingLayer), FIELD(order));
DESCRIBE(SpriteRenderer, BASE(Drawable), FIELD(sprite), FIELD(color), FIELD(material), FIELD(grey), FIELD(additive),
         FIELD(flipX), FIELD(flipY), FIELD(size));

std::vector<Drawable*> Drawing::_all;
bool Drawing::_gaps = false;
unsigned Drawing::_revision = 0;

void Drawable::Join() {
    _place = int(Drawing::_all.size());
    Drawing::_all.push_back(this);
    // The remembered keys of a newcomer may equal its present ones, which would not bring about a
    // sort. Unsetting the revision does.
    Drawing::_revision = 0;
}

void Drawable::Leave() {
    // Erasing would shift the entries behind it, while DrawAll may be walking the list and the
    // others rely on their _place.
    Drawing::_all[size_t(_place)] = nullptr;
    Drawing::_gaps = true;
}

const std::vector<Drawable*>& Drawing::Sorted() {
    if (_gaps) {
        std::erase(_all, nullptr);
        for (size_t i = 0; i < _all.size(); i++) _all[i]->_place = int(i);
        _gaps = false;
    }
    Scene& scene = Scene::Current();
    // A new revision means that the tree may have changed, so objects are numbered again. Layer
    // and order are public fields that change without one, which is why the loop compares them
    // even if the revision is the same.
    bool inOrder = _revision == scene.Revision();
    if (!inOrder) scene.NumberObjects();
    for (auto* drawable : _all) {
        if (!inOrder) drawable->_onOverlay = Canvas::IsOnOverlay(drawable->Owner());
        unsigned tree = drawable->Owner().TreeOrder();
        if (drawable->_layerSorted == drawable->sortingLayer && drawable->_orderSorted == drawable->order &&
            drawable->_treeSorted == tree) {
            continue;
        }
        drawable->_layerSorted = drawable->sortingLayer;
        drawable->_orderSorted = drawable->order;
        drawable->_treeSorted = tree;
        inOrder = false;
    }
    if (inOrder) return _all;
    _revision = scene.Revision();
    // Layer 0, order 0, tree 9 comes before layer 0, order 1, tree 5: the tree decides only
    // between equals.
    auto before = [](const Drawable* a, const Drawable* b) {
        if (a->_layerSorted != b->_layerSorted) return a->_layerSorted < b->_layerSorted;
        if (a->_orderSorted != b->_orderSorted) return a->_orderSorted < b->_orderSorted;
        return a->_treeSorted < b->_treeSorted;
    };
    if (std::is_sorted(_all.begin(), _all.end(), before)) return _all;  // mostly only the numbers have changed
    std::sort(_all.begin(), _all.end(), before);
    for (size_t i = 0; i < _all.size(); i++) _all[i]->_place = int(i);
    return _all;
}

void Drawing::Draw(Renderer& renderer) {
    for (auto* camera : Camera::All()) Draw(renderer, *camera);
    DrawAll(renderer, Canvas::OverlayView(), nullptr);
    FadePicture::EndFrame();
}

void Drawing::Draw(Renderer& renderer, const Camera& camera) { DrawAll(renderer, camera.GetView(), &camera); }

void Drawing::DrawAll(Renderer& renderer, const CameraView& view, const Camera* camera) {
    _camera = camera;
    renderer.Begin(view);
    // By index: what a drawing switches on or off meanwhile does no harm.
    const auto& sorted = Sorted();
    for (size_t i = 0; i < sorted.size(); i++) {
        Drawable* drawable = sorted[i];
        // Without a camera only what stands on overlays is drawn, with one only the rest, so
        // nothing appears in both passes.
        if (drawable && drawable->_onOverlay == !camera && view.Sees(drawable->Owner().Layer()))
            drawable->Draw(renderer);
    }
    renderer.End();
    _camera = nullptr;
}

void SpriteRenderer::Draw(Renderer& renderer) {
    const Sprite* picture = sprite.Get();
    if (!picture || color.a <= 0) return;
    DrawStyle style{color, 1, material.Get(), additive ? Blend::Additive : Blend::Normal, grey};
    const Matrix& world = Owner().ToWorld();
    if (!flipX && !flipY && size == Vec2()) return renderer.Draw(*picture, world, style);
    Vec2 all = size == Vec2() ? picture->size : size;
    // Puts the pivot at the origin: 100 by 50 with pivot 0.5, 0 gives a rectangle from -50, 0.
    Rect where{-all.x * picture->pivot.x, -all.y * picture->pivot.y, all.x, all.y};
    // The scaling comes before the object's own matrix, so a flip mirrors about the pivot, not the
    // middle. With pivot 0, 0 a sprite flipped in x lies wholly on the other side of its place.
    Matrix turned = flipX || flipY ? world * Matrix::Scaling({flipX ? -1.0f : 1.0f, flipY ? -1.0f : 1.0f, 1}) : world;
    if (picture->border.Any() && size != Vec2()) {
        renderer.DrawSliced(*picture, where, turned, style);
    } else {
        renderer.Draw(*picture, where, turned, style);
    }
}

}  // namespace engine
