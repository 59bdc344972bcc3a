#pragma once

#include "engine/draw/Bitmap.h"

#include <optional>
#include <string>

namespace Zelk {

// The text of a QR code anywhere in the picture. It takes some milliseconds, and may run on any thread.
std::optional<std::string> ReadQrCode(const engine::Bitmap& picture);

}  // namespace Zelk
