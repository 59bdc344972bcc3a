#pragma once

#include "engine/scene/Drawable.h"
#include "engine/ui/CanvasPart.h"

namespace engine {

// What moves and draws itself: particles, trails, skeletons. In the world it is a thing like any sprite; on a canvas it
// is drawn in its place in the tree, and fades and greys with the groups around it.
class Effect : public Drawable {
public:
    DESCRIBED;
    Color color;  // times its own colours
    Asset<Material> material;
    bool realTime = false;  // goes on while the game's time stands still
    bool behind = false;    // the picture on its own object, on a canvas; elsewhere `order` decides

protected:
    // Each frame, from the first in which its place is known: on a canvas that is after the first layout.
    virtual void Step(float seconds) = 0;
    bool IsPlaced() const { return _isPlaced; }
    // `style` has its material and what the canvas hands down; colours are for the effect to put in.
    virtual void Draw(Renderer& renderer, DrawStyle style) = 0;

    void Join() override;
    void OnLateUpdate() final;

private:
    friend class CanvasPlace;
    void Draw(Renderer& renderer) final;
    void DrawWithin(Renderer& renderer, float opacity, float grey);
    void Settle();
    bool _onCanvas = false, _isPlaced = false;
    unsigned _revision = 0;
};

// Draws the effects of its object when the canvas comes by. It is there by itself.
class CanvasPlace : public CanvasPart {
public:
    DESCRIBED;
    virtual bool IsBehind() const { return false; }

protected:
    bool Enter(CanvasPass& pass) override;
    Rank GetRank() const override { return GraphicRank; }
    bool NeedsRect() const override { return false; }
};

// The same for those that are behind.
class CanvasPlaceBehind final : public CanvasPlace {
public:
    DESCRIBED;
    bool IsBehind() const override { return true; }

protected:
    Rank GetRank() const override { return ControlRank; }
};

}  // namespace engine
