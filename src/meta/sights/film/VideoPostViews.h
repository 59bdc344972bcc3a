#pragma once

#include <string>
#include <string_view>

namespace Zelk {

// The page on which a video service shows nothing but that video. `video` is its id, or the address of its watch page.
std::string EmbedAddressOf(const std::string& host, std::string_view video);

}  // namespace Zelk
