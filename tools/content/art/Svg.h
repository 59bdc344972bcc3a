#pragma once

#include "content/Output.h"
#include "content/art/Picture.h"

#include <filesystem>
#include <map>
#include <string>

namespace content {

using Palette = std::map<std::string, std::string>;
Palette ReadPalette(const std::filesystem::path& file);

// Puts the palette's colours in place of "@name". Unknown ones, and references to nothing, are told to `output`.
std::string Colour(const std::string& svg, const Palette& palette, const std::filesystem::path& file, Output& output);

struct Size {
    double scale = 1;  // pixels a point
    double width = 0;  // points; 0: as the drawing says
};
Picture Draw(const std::string& svg, const Size& size, const std::filesystem::path& file);

}  // namespace content
