/*
 * Fits the picture into the window and converts pixels to its own units. The used part is kept
 * between 9:21 and 3:4 and centred, and measures at least 1080 by 1920 units.
 */
#include "engine/scene/Screen.h"

namespace engine {

namespace {
constexpr Vec2 reference{1080, 1920};
constexpr float slimmest = 9.0f / 21, widest = 3.0f / 4;
}  // namespace

void Screen::SetPixels(Vec2 size, Vec4 margins) {
    if (size.x < 1 || size.y < 1) return;  // a minimised window
    Vec2 used = size;
    // A window of 1000 by 1000 uses 750 of its width, with 125 left at each side. One of 900 by
    // 2400 uses 2100 of its height.
    if (size.x > size.y * widest) used.x = std::round(size.y * widest);
    if (size.x < size.y * slimmest) used.y = std::round(size.x / slimmest);
    Vec2 corner{std::floor((size.x - used.x) / 2), std::floor((size.y - used.y) / 2)};
    float scale = std::min(used.x / reference.x, used.y / reference.y);
    Rect viewport{corner.x / size.x, corner.y / size.y, used.x / size.x, used.y / size.y};
    Rect free = Rect::FromCorners({margins.x, margins.y}, size - Vec2{margins.z, margins.w});
    Rect safe = free.Intersection({corner.x, corner.y, used.x, used.y});
    safe = {(safe.x - corner.x) / scale, (safe.y - corner.y) / scale, safe.width / scale, safe.height / scale};
    bool changed = size != _pixels || !(safe == _safe);
    _pixels = size;
    // The tighter side gets its reference length: 750 by 1000 pixels become 1440 by 1920 units.
    _size = used.x * reference.y < used.y * reference.x ? Vec2{reference.x, used.y * reference.x / used.x}
                                                        : Vec2{used.x * reference.y / used.y, reference.y};
    _scale = scale;
    _viewport = viewport;
    _safe = safe;
    if (changed) Changed.Guarded();
}

Vec2 Screen::FromPixels(Vec2 pixel) {
    Vec2 corner = _viewport.Min() * _pixels;
    // Pixels count down from the top, units up from the bottom.
    return (Vec2{pixel.x, _pixels.y - pixel.y} - corner) / _scale;
}

}  // namespace engine
