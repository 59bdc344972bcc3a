#pragma once

#include "ui/themes/Palette.h"

namespace engine {
class Label;
}

namespace Zelk {

// Fills its rectangle with colours from top to bottom. Below a Mask "byShape" it takes that shape.
class GradientGraphic : public engine::Graphic {
public:
    DESCRIBED;
    engine::Gradient gradient;

protected:
    void Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) override;
};

// Beside a PaletteApplier, which hands its palette on: the parts that take a material or a gradient.
//
//     "PaletteEffects": {"materials": ["@Ribbon"], "texts": ["@Ribbon/Title"], "gradients": ["@Sky"]}
class PaletteEffects : public engine::Component {
public:
    DESCRIBED;
    void Apply(const IPalette& palette);

private:
    std::vector<base::Ref<engine::Graphic>> materials;
    std::vector<base::Ref<engine::Label>> texts;  // their letters run from the gradient's first colour to its last
    std::vector<base::Ref<GradientGraphic>> gradients;
};

}  // namespace Zelk
