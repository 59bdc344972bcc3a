#pragma once

#include "base/Event.h"
#include "engine/Math.h"

#include <atomic>

namespace engine {

// The screen in points, the game's only measure: 1080 × 1920 of them always fit, and a longer or wider screen shows
// more. X runs right and y up from the lower left. Beyond the shapes from 9:21 to 3:4 dark bars fill the rest.
class Screen {
public:
    static Vec2 Size() { return _size; }
    static Rect Area() { return {0, 0, _size.x, _size.y}; }
    // What no notch, rounded corner or system bar covers.
    static Rect SafeArea() { return _safe; }

    static float PixelsPerPoint() { return _scale; }
    // The part of the window that is used, as fractions.
    static Rect Viewport() { return _viewport; }
    static Vec2 PixelSize() { return _pixels; }
    // From window pixels, whose y runs down.
    static Vec2 FromPixels(Vec2 pixel);

    // Margins are what the device covers: left, bottom, right, top, in pixels.
    static void SetPixels(Vec2 size, Vec4 margins = {});
    static inline base::Event<> Changed;

private:
    static inline Vec2 _pixels{1080, 1920}, _size{1080, 1920};
    static inline Rect _viewport{0, 0, 1, 1}, _safe{0, 0, 1080, 1920};
    static inline std::atomic<float> _scale = 1;  // threads that load pictures ask for it
};

}  // namespace engine
