#pragma once

#include "engine/draw/Bitmap.h"

namespace engine {

// The form in which phones keep their photographs. For DecodePictureFile, which tells the forms apart.
bool IsHeic(std::span<const std::byte> bytes);
Bitmap DecodeHeic(std::span<const std::byte> bytes);

}  // namespace engine
