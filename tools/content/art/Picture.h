#pragma once

#include "content/art/Texture.h"

#include <algorithm>
#include <array>
#include <optional>
#include <string>

namespace content {

// A drawn sprite on its way to a page. Sizes are pixels.
struct Picture {
    std::string name, source;
    int width = 0, height = 0;   // the whole drawing
    int left = 0, top = 0;       // what was cut off there because it is empty
    std::array<int, 2> place{};  // in a figure of several pictures, from its upper left corner
    std::optional<std::array<double, 2>> pivot;
    std::optional<std::array<int, 4>> border;
    double detail = 1;  // below 1: drawn with fewer pixels than its atlas, since it is soft anyway
    Pixels pixels;

    // Of another scale, or so large that the game should be able to load and free it by itself.
    bool IsAlone() const {
        return detail != 1 || pixels.width * pixels.height > 512 * 512 || std::max(pixels.width, pixels.height) > 2000;
    }

    std::string Write() const;
    static Picture Read(const std::string& bytes);
    // The sprite's entry in the index.
    std::string Entry(const std::string& atlas, const std::string& page, int x, int y) const;
};

}  // namespace content
