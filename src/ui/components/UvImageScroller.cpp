/*
 * Takes the offset from the clock instead of adding up steps, and draws the sprite in shifted
 * copies, clipped to the image's rectangle.
 */
#include "ui/components/UvImageScroller.h"

#include "base/Clock.h"

namespace Zelk {

DESCRIBE(UvImageScroller, BASE(engine::Image), FIELD(_horizontalScrollSpeed), FIELD(_verticalScrollSpeed),
         FIELD(_startScrollOnAwake), METHOD(StartScroll), METHOD(StopScroll));

void UvImageScroller::OnUpdate() {
    // Stopping keeps the last offset; starting again jumps to where the clock is by then.
    if (!_scroll) return;
    const double time = base::Clock::Time();
    _offset = {float(std::fmod(time * _horizontalScrollSpeed, 1)), float(std::fmod(time * _verticalScrollSpeed, 1))};
}

// A sprite shares its texture with others and cannot repeat by itself, so four of it are drawn and cut.
void UvImageScroller::Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) {
    if (!sprite) return Image::Draw(pass, style);
    const engine::Rect where = Owner().Rect()->Rect();
    // Always above -1 and at most 0: offset 0.25 gives -0.25, and -0.25 gives -0.75. So this copy
    // and the next cover the whole width and height.
    const engine::Vec2 first{std::floor(_offset.x) - _offset.x, std::floor(_offset.y) - _offset.y};
    pass.renderer->PushClip(where, Owner().ToWorld());
    for (engine::Vec2 step : {engine::Vec2{0, 0}, {1, 0}, {0, 1}, {1, 1}}) {
        const engine::Vec2 corner = where.At(first + step);
        pass.renderer->Draw(*sprite, {corner.x, corner.y, where.width, where.height}, Owner().ToWorld(), style);
    }
    pass.renderer->PopClip();
}

}  // namespace Zelk
