#pragma once

#include "core/device/ImpactPreset.h"

namespace Zelk {

// The little motor that lets the hand feel what happens.
class IVibrationsWrapper {
public:
    virtual ~IVibrationsWrapper() = default;
    virtual void PlayHaptic(ImpactPreset preset) = 0;
};

}  // namespace Zelk
