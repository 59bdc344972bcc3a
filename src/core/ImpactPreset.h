#pragma once

#include "base/Enum.h"

namespace Zelk {

// How hard the device knocks in the player's hand.
ENUM_OF(uint8_t, ImpactPreset, LightImpact = 4, MediumImpact, HeavyImpact)

}  // namespace Zelk
