#pragma once

#include <string>

namespace Zelk {

// Empty for what is no GIF, or larger than 4096 pixels either way. It may run on any thread.
std::string FirstFrameAsJpeg(std::string_view gif);

}  // namespace Zelk
