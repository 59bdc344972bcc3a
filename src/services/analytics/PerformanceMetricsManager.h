#pragma once

#include "base/Async.h"
#include "core/analytics/BaseEvent.h"
#include "core/context/IContext.h"
#include "core/log/FPSTracker.h"
#include "services/analytics/SystemFigures.h"

namespace Zelk {

// Figures that nobody changes any more, so that events and threads can share them without a copy.
using SharedFigures = std::shared_ptr<const AnalyticsParameters>;

// An event and the usage figures of its moment. Joining them is left to the thread that writes.
struct MeasuredEvent {
    BaseEvent event;
    SharedFigures usage;

    // The event's own value wins over a figure with the same key.
    AnalyticsParameters Parameters() const;
};

// The device's figures for analytics. Nobody waits for them: those that stand in files are read by a worker.
class PerformanceMetricsManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // What never changes: processor, graphics, memory, storage.
    const SharedFigures& DeviceHardwareInformation() const { return _hardware; }
    // Load, memory, battery, and the frame rate since the last refresh; refreshed at most every three seconds.
    const SharedFigures& GetHardwareUsageInformation();
    MeasuredEvent Measure(const BaseEvent& event) { return {event, GetHardwareUsageInformation()}; }
    // The event with the usage figures, where it has no such keys of its own.
    BaseEvent WithPerformanceInfo(const BaseEvent& event) { return {event.EventName, Measure(event).Parameters()}; }

private:
    base::Async<> ReadHardware(std::filesystem::path writableFolder);
    base::Async<> FollowSlowMetrics();
    AnalyticsParameters CpuUsageMetrics();
    AnalyticsParameters FpsMetrics();

    base::Ref<FPSTracker> _fpsTracker;
    SharedFigures _hardware = std::make_shared<AnalyticsParameters>(), _usage = _hardware;
    SystemFigures::ProcessorTimes _lastTimes;
    double _nextUpdate = 0;
};

}  // namespace Zelk
