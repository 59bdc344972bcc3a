#pragma once

#include "engine/draw/Bitmap.h"

#include <string>

// For photos. Like Bitmap itself these touch no graphics context, and may run on any thread.
namespace engine {

// The part whose lower left corner is x, y. It must lie inside.
Bitmap Cropped(const Bitmap& picture, int x, int y, int width, int height);
// Copies all of `part`, with its lower left corner at x, y, as far as it lies inside.
void Paste(Bitmap& picture, const Bitmap& part, int x, int y);
// By quarter turns against the clock; any number of them.
Bitmap Turned(Bitmap picture, int quarters);
Bitmap Scaled(const Bitmap& picture, int width, int height);
// Smaller, if a side is longer than that.
Bitmap AtMost(Bitmap picture, int longestSide);
std::string EncodeJpeg(const Bitmap& picture, int quality);

}  // namespace engine
