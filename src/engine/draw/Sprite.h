#pragma once

#include "engine/draw/Texture.h"

#include <string>

namespace engine {

// A picture cut from a texture.
struct Sprite {
    // Widths of the edges that nine-slices leave unstretched, in points.
    struct Border {
        float left = 0, bottom = 0, right = 0, top = 0;

        constexpr bool Any() const { return left != 0 || bottom != 0 || right != 0 || top != 0; }
        constexpr bool operator==(const Border&) const = default;
    };

    std::string name;
    std::shared_ptr<Texture> texture;
    Rect rect;               // in texture pixels from the lower left: what is left after trimming clear edges
    Vec2 size;               // of the whole picture in points, clear edges included
    Rect trim;               // where `rect` lies within `size`, in points
    Vec2 pivot{0.5f, 0.5f};  // as a fraction of `size`
    Border border;
    Vec2 place;  // of a piece of a figure: its upper left corner in the figure's space, y down

    // A whole texture, or a part of it, untrimmed.
    static Sprite Of(std::shared_ptr<Texture> texture, float pixelsPerPoint = 1);
    static Sprite Of(std::shared_ptr<Texture> texture, const Rect& rect, float pixelsPerPoint = 1);

    // The part of the texture in texture coordinates, 0..1.
    Rect Uv() const;
    // The whole picture around the pivot, in points.
    Rect Bounds() const { return {-size.x * pivot.x, -size.y * pivot.y, size.x, size.y}; }
};

}  // namespace engine
