#pragma once

#include "engine/draw/Bitmap.h"

namespace engine {

// Pictures as people have them: PNG, JPEG, HEIC, and the first picture of a GIF. They may come from anybody. So the
// bytes alone tell the kind, and no more is read of a picture than its size before that is known to be sane.
// Premultiplied. Throws BadData for everything else.
Bitmap DecodePictureFile(std::span<const std::byte> bytes);

inline constexpr int LongestPictureSide = 16384;  // of a texture

// For each reader: to ask before it makes room, and to end with if its pixels are not premultiplied.
void RefuseIfTooLarge(std::int64_t width, std::int64_t height);
void Premultiply(Bitmap& picture);

}  // namespace engine
