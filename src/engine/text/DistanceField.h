#pragma once

#include <cstdint>
#include <vector>

namespace engine {

// How far every pixel lies from a shape's outline: 255 deep inside, 128 on the outline, 0 `spread` pixels outside.
struct DistanceField {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;  // the lowest row first

    // From a bitmap of the shape (how much of each pixel it covers, the top row first) at `detail` times the size. The
    // field is `spread` pixels larger on each side.
    static DistanceField Of(const std::uint8_t* coverage, int width, int height, int pitch, int detail, int spread);
};

}  // namespace engine
