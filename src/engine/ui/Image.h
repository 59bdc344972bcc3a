#pragma once

#include "base/Enum.h"
#include "engine/ui/CanvasPart.h"

namespace engine {

// Auto: sliced if the sprite has borders, else simple.
ENUM(ImageType, Auto, Simple, Sliced, Tiled, Filled);
// The side, corner or direction where the picture starts to show is the origin, see Fill.
ENUM(FillMethod, Horizontal, Vertical, Radial90, Radial180, Radial360);

// A sprite on a canvas, or a plain rectangle without one.
class Image : public Graphic {
public:
    DESCRIBED;

    Asset<Sprite> sprite;
    ImageType type = ImageType::Auto;
    bool preserveAspect = false;
    bool fillCentre = true;  // of a sliced one
    float pieceScale = 1;    // of the borders of a sliced one, and of a tiled one's tiles

    FillMethod fillMethod = FillMethod::Horizontal;
    int fillOrigin = 0;
    float fillAmount = 1;
    bool fillClockwise = true;

    Vec2 PreferredSize(float width) const override;

protected:
    void Draw(CanvasPass& pass, const DrawStyle& style) override;
};

}  // namespace engine
