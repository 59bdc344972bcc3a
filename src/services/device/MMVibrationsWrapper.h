#pragma once

#include "config/IConfig.h"
#include "core/context/IContext.h"
#include "core/device/IVibrationsWrapper.h"

#include <deque>
#include <limits>
#include <set>

namespace Zelk {

// Plays impacts on the device's motor. A desktop has none, so each is a line of the log category Vibration.
class MMVibrationsWrapper : public base::Service, public IVibrationsWrapper, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    bool Enabled() const override { return _enabled; }
    void SetEnabled(bool value) override { _enabled = value; }
    void PlayHaptic(ImpactPreset preset) override;
    void EnqueueHaptic(ImpactPreset preset, int id) override;

    // The motor: milliseconds, and an amplitude from 1 to 255.
    base::Event<int, int> Vibrate;

private:
    struct HapticEvent {
        ImpactPreset Type;
        double LaunchTime;
    };
    void SetupSystemConfig();
    void Tick();
    void PlayPreset(ImpactPreset preset);

    base::Ref<IConfig> _config;
    bool _enabled = false;
    double _hapticQueuePause = 0.1;
    std::deque<HapticEvent> _hapticQueue;
    std::set<int> _hapticsThisTick;
    double _lastClearTime = std::numeric_limits<double>::lowest();
};

}  // namespace Zelk
