#pragma once

#include "base/Enum.h"

namespace Zelk {

ENUM(ImpactPreset, LightImpact = 4, MediumImpact, HeavyImpact);

// The little motor that lets the hand feel what happens.
class IVibrationsWrapper {
public:
    virtual ~IVibrationsWrapper() = default;
    virtual void PlayHaptic(ImpactPreset preset) = 0;
};

}  // namespace Zelk
