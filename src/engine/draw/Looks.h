#pragma once

#include "engine/Math.h"

#include <span>
#include <string_view>

namespace engine {

// A property that a look reads: a uniform of its shader, or a texture.
struct LookProperty {
    std::string_view name;
    Vec4 start;
    bool texture = false;
};

// One way to draw. `code` is the body of `vec4 Look(vec4 pixel, vec2 place)`: pixel is the premultiplied colour so
// far, place runs 0..1 over the whole picture from its lower left. A texture that a material has set can be read when
// HAS<its name> is defined.
struct Look {
    std::string_view name;
    std::span<const LookProperty> properties;
    std::string_view code;
    bool usesPlace = false;

    bool HasCode() const { return !code.empty(); }
};

std::span<const Look> Looks();

}  // namespace engine
