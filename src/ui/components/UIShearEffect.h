#pragma once

#include "engine/ui/Image.h"

namespace Zelk {

// An image that leans: each point moves to the right by `shear` times its height above the pivot.
class UIShearEffect : public engine::Image {
public:
    DESCRIBED;

    float shear = 0;

    engine::Matrix Leaning() const;  // within its own space

protected:
    void Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) override;
};

}  // namespace Zelk
