#pragma once

#include "ui/views/ScreenType.h"

namespace Zelk {

// The names by which actions and links call screens, in any case; None for any other.
ScreenType GetScreenByString(std::string screenName);

}  // namespace Zelk
