#pragma once

#include "base/Enum.h"

namespace Zelk {

// How hard the hand feels something: a tap on a button, a blast on the board.
ENUM_OF(uint8_t, ImpactPreset, LightImpact = 4, MediumImpact = 5, HeavyImpact = 6)

}  // namespace Zelk
