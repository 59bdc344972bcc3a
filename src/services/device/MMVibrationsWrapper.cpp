/*
 * Turns impact presets into pulses of the motor, at once or spaced out in time. PlayHaptic plays
 * immediately; EnqueueHaptic plays the first id after a clearing and queues the following ones for
 * Tick, which runs with the frame updates. The enabled flag is checked on entry, not when a queued
 * impact falls due.
 */
#include "services/device/MMVibrationsWrapper.h"

#include "base/Clock.h"
#include "base/Frame.h"
#include "config/tables/System.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"

namespace Zelk {

SERVICE(MMVibrationsWrapper, IVibrationsWrapper);

void MMVibrationsWrapper::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    SetupSystemConfig();
    _config->OnConfigUpdated.Add(this, [this](const ConfigUpdate& update) {
        if (update.Has<SystemConfig>()) SetupSystemConfig();
    });
    base::Frame::Update.Add(this, &MMVibrationsWrapper::Tick);
}

void MMVibrationsWrapper::SetupSystemConfig() {
    const auto system = _config->TryGetDefaultFromDictionary<SystemConfig>();
    // Without a table the previous pause stays, at first 0.1 s.
    if (!system) return BDebug::LogError(LogCat::General, "SystemConfig is null");
    _hapticQueuePause = system->HapticQueuePause;
}

void MMVibrationsWrapper::PlayHaptic(ImpactPreset preset) {
    if (_enabled) PlayPreset(preset);
}

void MMVibrationsWrapper::EnqueueHaptic(ImpactPreset preset, int id) {
    const size_t before = _hapticsThisTick.size();
    // An id that is already in the set is dropped until Tick clears it.
    if (!_enabled || !_hapticsThisTick.insert(id).second) return;
    if (before == 0) return PlayPreset(preset);
    // With a pause of 0.1 s, the third id at 5.0 s finds two before it and is due at 5.2 s.
    _hapticQueue.push_back({preset, base::Clock::Time() + _hapticQueuePause * double(before)});
}

void MMVibrationsWrapper::Tick() {
    const double now = base::Clock::Time();
    // Looks at the front alone, so an impact waits for those queued before it even if its own time
    // has come.
    for (; !_hapticQueue.empty() && _hapticQueue.front().LaunchTime <= now; _hapticQueue.pop_front()) {
        PlayPreset(_hapticQueue.front().Type);
    }
    // The ids last for at least one pause, which may span many frames.
    if (now <= _lastClearTime + _hapticQueuePause) return;
    _lastClearTime = now;
    _hapticsThisTick.clear();
}

void MMVibrationsWrapper::PlayPreset(ImpactPreset preset) {
    const auto vibrate = [this](int milliseconds, int amplitude) {
        BDebug::Log(LogCat::Vibration, "at {:.2f} s: {} ms, amplitude {}", base::Clock::Time(), milliseconds,
                    amplitude);
        Vibrate(milliseconds, amplitude);
    };
    switch (preset) {
    case ImpactPreset::LightImpact:
        return vibrate(7, 87);
    case ImpactPreset::MediumImpact:
        return vibrate(10, 140);
    case ImpactPreset::HeavyImpact:
        return vibrate(10, 166);
    }
    BDebug::LogError(LogCat::Vibration, "Preset Type {} not handled", int(preset));
}

}  // namespace Zelk
