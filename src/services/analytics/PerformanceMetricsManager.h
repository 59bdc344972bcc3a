#pragma once

#include "base/Async.h"
#include "core/analytics/BaseEvent.h"
#include "core/context/IContext.h"
#include "core/log/FPSTracker.h"
#include "services/analytics/SystemFigures.h"

namespace Zelk {

// The device's figures for analytics. Nobody waits for them: those that are slow to read come from a worker, and join
// the others a moment later.
class PerformanceMetricsManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // What never changes: processor, graphics, memory, storage.
    const AnalyticsParameters& DeviceHardwareInformation() const { return _hardware; }
    // Load, memory, battery, and the frame rate since the last refresh; refreshed at most every three seconds.
    const AnalyticsParameters& GetHardwareUsageInformation();
    // The event with the usage figures, where it has no such keys of its own.
    BaseEvent WithPerformanceInfo(BaseEvent event);

private:
    base::Async<> ReadHardware(std::filesystem::path writableFolder);
    base::Async<> UpdateSlowMetrics();
    void UpdateCpuUsageMetrics();
    void UpdateFpsMetrics();
    void SetUsage(const AnalyticsParameters& figures);

    base::Ref<FPSTracker> _fpsTracker;
    AnalyticsParameters _hardware, _usage;
    SystemFigures::ProcessorTimes _lastTimes;
    double _nextUpdate = 0;
};

}  // namespace Zelk
