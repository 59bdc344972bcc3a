/*
 * Applies the parts of a palette that are more than a plain colour or sprite: a material, a
 * gradient in letters and a gradient over an area. PaletteApplier calls Apply, which skips empty
 * references.
 */
#include "ui/themes/PaletteEffects.h"

#include "engine/ui/Label.h"

namespace Zelk {

DESCRIBE(GradientGraphic, BASE(engine::Graphic), FIELD(gradient));
DESCRIBE(PaletteEffects, BASE(engine::Component), FIELD(materials), FIELD(texts), FIELD(gradients));

void GradientGraphic::Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) {
    constexpr int bands = 16;
    const engine::Rect area = Owner().Rect()->Rect();
    const engine::Matrix toWorld = Owner().ToWorld();
    const auto corners = pass.renderer->DrawQuads(bands, nullptr, style);
    for (size_t i = 0; i < corners.size(); i++) {
        // The corners of a band run lower left, upper left, upper right, lower right.
        const bool isUpper = i % 4 == 1 || i % 4 == 2, isRight = i % 4 >= 2;
        // Share of the height from the top: corner 5 is the upper left of band 1, so 1/16, the
        // same as the lower edge of band 0. Neighbours thus meet in one colour.
        const float down = float(i / 4 + (isUpper ? 0 : 1)) / bands;
        engine::Color tint = gradient.At(down) * style.color;
        tint.a *= style.opacity;
        corners[i].position =
            toWorld.Point({isRight ? area.Max().x : area.x, std::lerp(area.Max().y, area.y, down), 0});
        corners[i].uv = {};
        corners[i].color = tint.Packed();
    }
}

// A copy of the style's material, so that outline and drop stay and other labels are left alone.
static void ShadeLetters(engine::Label& text, const engine::Gradient& gradient) {
    const engine::Material* outlined = text.style.Get() ? text.style->GetMaterial(text.outlineColor) : nullptr;
    const auto look = std::make_shared<engine::Material>(outlined ? *outlined : engine::Material("label", "Text"));
    // Only the two ends of the gradient reach the letters; stops between them do not show.
    look->Set("_FaceColor", gradient.At(0));
    look->Set("_FaceColor2", gradient.At(1));
    text.material = look;
}

void PaletteEffects::Apply(const IPalette& palette) {
    for (const auto& graphic : materials) {
        if (graphic) graphic->material = palette.GetMaterial1();
    }
    for (const auto& text : texts) {
        if (text) ShadeLetters(*text, palette.GetGradientConfig());
    }
    for (const auto& graphic : gradients) {
        if (graphic) graphic->gradient = palette.GetGradient();
    }
}

}  // namespace Zelk
