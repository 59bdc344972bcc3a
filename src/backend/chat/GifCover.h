#pragma once

#include "engine/draw/Bitmap.h"

#include <string>

namespace Zelk {

// Empty for what is no GIF, or larger than 4096 pixels either way. It may run on any thread.
std::string FirstFrameAsJpeg(std::string_view gif);
// For a video's cover, and as coarse as that of a GIF.
std::string AsJpeg(const engine::Bitmap& picture);

}  // namespace Zelk
