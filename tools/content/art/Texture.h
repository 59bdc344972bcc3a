#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace content {

// RGBA, 8 bits each, colours premultiplied with alpha, top row first.
struct Pixels {
    int width = 0, height = 0;
    std::vector<uint32_t> colours;

    Pixels() = default;
    Pixels(int w, int h) : width(w), height(h), colours(static_cast<size_t>(w) * h) {}
    uint32_t* Row(int y) { return colours.data() + static_cast<size_t>(y) * width; }
    const uint32_t* Row(int y) const { return colours.data() + static_cast<size_t>(y) * width; }
};

// The form that docs/content.md describes. `small` takes longer to write and is as fast to read.
std::string WriteTexture(const Pixels& pixels, bool small);
Pixels ReadTexture(std::string_view bytes);

}  // namespace content
