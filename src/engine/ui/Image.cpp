/*
 * Draws a sprite into its object's rectangle, in the way that the type asks for. Graphic decides
 * whether and with which style it is drawn; the renderer does the cutting into pieces.
 */
#include "engine/ui/Image.h"

namespace engine {

DESCRIBE(Image, BASE(Graphic), FIELD(sprite), FIELD(type), FIELD(preserveAspect), FIELD(fillCentre), FIELD(pieceScale),
         FIELD(fillMethod), FIELD(fillOrigin), FIELD(fillAmount), FIELD(fillClockwise));

// Below zero tells a layout that there is no wish, as a plain rectangle has no size of its own.
Vec2 Image::PreferredSize(float) const { return sprite ? sprite->size : Vec2{-1, -1}; }

void Image::Draw(CanvasPass& pass, const DrawStyle& style) {
    Renderer& renderer = *pass.renderer;
    const Matrix& world = Owner().ToWorld();
    Rect where = Owner().Rect()->Rect();
    const Sprite* picture = sprite.Get();
    // Without a sprite the type and all fill settings are passed over.
    if (!picture) return renderer.DrawRect(where, world, style);
    if (preserveAspect && where.height > 0 && picture->size.x > 0 && picture->size.y > 0) {
        // The tighter side decides: a sprite of 200 by 100 in a square of 100 is scaled by
        // min(0.5, 1) and becomes 100 by 50, in the middle.
        Vec2 size = picture->size * std::min(where.width / picture->size.x, where.height / picture->size.y);
        where = Rect::Centred(where.Centre(), size);
    }
    switch (type) {
    case ImageType::Sliced:
        return renderer.DrawSliced(*picture, where, world, style, pieceScale, fillCentre);
    case ImageType::Tiled:
        return renderer.DrawTiled(*picture, where, world, style, pieceScale);
    case ImageType::Filled:
        return renderer.DrawFilled(*picture, where, {Fill::Method(fillMethod), fillOrigin, fillAmount, fillClockwise},
                                   world, style);
    case ImageType::Auto:
        if (picture->border.Any()) return renderer.DrawSliced(*picture, where, world, style, pieceScale, fillCentre);
        [[fallthrough]];
    case ImageType::Simple:
        return renderer.Draw(*picture, where, world, style);
    }
}

}  // namespace engine
