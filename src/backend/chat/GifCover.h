#pragma once

#include "engine/draw/Bitmap.h"

#include <string>

namespace Zelk {

// Empty for what is no GIF. It may run on any thread.
std::string FirstFrameAsJpeg(std::string_view gif);
// For a video's cover, and as coarse as that of a GIF.
std::string AsCover(const engine::Bitmap& picture);

}  // namespace Zelk
