/*
 * Sets the preferred height one frame after each enable, from the current width and the sprite's
 * proportions.
 */
#include "ui/components/ImageSizeFitter.h"

namespace Zelk {

DESCRIBE(ImageSizeFitter, BASE(engine::Component));

base::Async<> ImageSizeFitter::Fit() {
    co_await base::NextFrame();
    auto* image = GetComponent<engine::Image>();
    auto* layout = GetComponent<engine::LayoutSize>();
    if (!image || !layout) co_return;
    const engine::Vec2 shape = image->sprite && image->sprite->size.x > 0 ? image->sprite->size : engine::Vec2{1, 1};
    // A 200 by 100 sprite at width 300 gives 300 * 100 / 200 = 150; without a sprite the shape is
    // square.
    layout->preferred.y = Owner().Rect()->Size().x * shape.y / shape.x;
}

}  // namespace Zelk
