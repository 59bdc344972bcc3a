#pragma once

#include "engine/draw/Bitmap.h"

namespace engine {

// The form in which phones keep their photographs. For Bitmap::Decode, which tells the forms apart.
bool IsHeic(std::span<const std::byte> bytes);
// Not premultiplied yet. Throws BadData, also for a side that is longer than allowed.
Bitmap DecodeHeic(std::span<const std::byte> bytes, int largestSide);

}  // namespace engine
