/*
 * Draws the image through a matrix with `shear` in it, plain, as a sprite or in slices.
 */
#include "ui/components/UIShearEffect.h"

namespace Zelk {

DESCRIBE(UIShearEffect, BASE(engine::Image), FIELD(shear));

engine::Matrix UIShearEffect::Leaning() const {
    engine::Matrix leaning;
    leaning.m[4] = shear;
    return leaning;
}

void UIShearEffect::Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) {
    // Leaning stands on the right and so acts first, in local space: with shear 0.5, a point 10 up
    // moves by 5.
    const engine::Matrix world = Owner().ToWorld() * Leaning();
    const engine::Rect& where = Owner().Rect()->Rect();
    if (!sprite) return pass.renderer->DrawRect(where, world, style);
    if (!sprite->border.Any()) return pass.renderer->Draw(*sprite, where, world, style);
    pass.renderer->DrawSliced(*sprite, where, world, style, pieceScale, fillCentre);
}

}  // namespace Zelk
