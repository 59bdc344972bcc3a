#pragma once

#include "engine/assets/Kinds.h"
#include "engine/scene/Camera.h"

namespace engine {

// What cameras draw: sprites, particles, canvases. Sorted by layer, then order, then place in the tree.
class Drawable : public Component {
public:
    DESCRIBED;

    SortingLayer sortingLayer;
    int order = 0;

protected:
    virtual void Draw(Renderer& renderer) = 0;

    void Join() override;
    void Leave() override;

private:
    friend class Drawing;
    int _place = -1;
    SortingLayer _layerSorted;  // as it stands in the list
    int _orderSorted = 0;
    unsigned _treeSorted = 0;
    bool _onOverlay = false;
};

// Draws the scene: what each camera sees, then overlay canvases and all that stands on them. Once a frame, after the
// layout.
class Drawing {
public:
    static void Draw(Renderer& renderer);
    // Only one camera, for a picture in a texture; call renderer.Render() afterwards.
    static void Draw(Renderer& renderer, const Camera& camera);
    // The camera that is being drawn; null for overlays.
    static const Camera* CurrentCamera() { return _camera; }
    // All that is on, in drawing order. Places may be empty.
    static const std::vector<Drawable*>& Sorted();
    static void SortAgain() { _revision = 0; }

private:
    friend class Drawable;
    static void DrawAll(Renderer& renderer, const CameraView& view, const Camera* camera);

    static inline const Camera* _camera = nullptr;
    static std::vector<Drawable*> _all;
    static bool _gaps;
    static unsigned _revision;
};

// A sprite in the world, with its pivot at the object's place.
class SpriteRenderer : public Drawable {
public:
    DESCRIBED;

    Asset<Sprite> sprite;
    Color color;
    Asset<Material> material;
    float grey = 0;
    bool additive = false, flipX = false, flipY = false;
    Vec2 size;  // stretched or sliced to it; 0, 0: the sprite's own

protected:
    void Draw(Renderer& renderer) override;
};

}  // namespace engine
