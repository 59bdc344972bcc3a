#pragma once

#include "core/device/ImpactPreset.h"

namespace Zelk {

// The little motor that lets the hand feel what happens.
class IVibrationsWrapper {
public:
    virtual ~IVibrationsWrapper() = default;
    virtual bool Enabled() const = 0;
    virtual void SetEnabled(bool value) = 0;
    virtual void PlayHaptic(ImpactPreset preset) = 0;
    // For many at once: they are felt one after the other, and the same source only once within a short while.
    virtual void EnqueueHaptic(ImpactPreset preset, int sourceId) = 0;
};

}  // namespace Zelk
