/*
 * Grades how short memory is by the real time that has passed since the system's last warning, on
 * request or at intervals for a watcher.
 */
#include "services/device/MemoryAdvice.h"

#include "base/Clock.h"
#include "engine/app/Application.h"

namespace Zelk {

MemoryAdvice::MemoryAdvice() {
    engine::Application::LowMemory.Add(this, [this] { _lastWarning = base::Clock::RealTime(); });
}

MemoryState MemoryAdvice::GetMemoryState() const {
    constexpr double criticalSeconds = 10, warySeconds = 60;
    const double now = base::Clock::RealTime();
    // After a warning at 100 s the state is Critical before 110 s, ApproachingLimit before 160 s,
    // then OK.
    if (now < _lastWarning + criticalSeconds) return MemoryState::Critical;
    return now < _lastWarning + warySeconds ? MemoryState::ApproachingLimit : MemoryState::OK;
}

base::Async<> MemoryAdvice::RegisterWatcher(double interval, base::Delegate<MemoryState> listener) {
    while (listener) {
        co_await base::RealSeconds(interval);
        listener(GetMemoryState());
    }
}

}  // namespace Zelk
