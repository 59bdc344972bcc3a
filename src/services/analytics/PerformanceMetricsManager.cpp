#include "services/analytics/PerformanceMetricsManager.h"

#include "base/Clock.h"
#include "core/device/GameFacts.h"
#include "engine/app/Device.h"
#include "engine/assets/Folders.h"

#include <cmath>

namespace Zelk {

void PerformanceMetricsManager::InitializeByContext(IContext& context) {
    _fpsTracker = context.Resolve<FPSTracker>();
    _lastTimes = SystemFigures::ReadProcessorTimes();
    ReadHardware(context.Resolve<GameFacts>()->writableFolder);
    UpdateSlowMetrics();
}

base::Async<> PerformanceMetricsManager::ReadHardware(std::filesystem::path writableFolder) {
    const auto device = engine::Device::ReadHardware();
    if (const auto level = device.shaderLevel)
        _hardware.Set("gles_version", *level < 45 ? "3.0" : *level < 50 ? "3.1" : "3.2");
    _hardware.Set("gpu_supported", device.shaderLevel.has_value());
    _hardware.Set("device_ram", device.systemMemory.value_or(0));
    auto reading = base::Work([writableFolder, dataFolder = engine::Folders::Data()] {
        AnalyticsParameters facts = SystemFigures::ReadProcessorFacts();
        facts.AddMissing(SystemFigures::ReadStorage(writableFolder, dataFolder));
        return facts;
    });
    const AnalyticsParameters facts = co_await reading;
    _hardware.AddMissing(facts);
}

const AnalyticsParameters& PerformanceMetricsManager::GetHardwareUsageInformation() {
    constexpr double updateInterval = 3;
    if (base::Clock::RealTime() < _nextUpdate) return _usage;
    _nextUpdate = base::Clock::RealTime() + updateInterval;
    UpdateCpuUsageMetrics();
    SetUsage(SystemFigures::ReadMemory());
    UpdateFpsMetrics();
    UpdateSlowMetrics();
    return _usage;
}

BaseEvent PerformanceMetricsManager::WithPerformanceInfo(BaseEvent event) {
    event.EventParameters.AddMissing(GetHardwareUsageInformation());
    return event;
}

base::Async<> PerformanceMetricsManager::UpdateSlowMetrics() {
    auto reading = base::Work([] { return SystemFigures::ReadClocksAndBattery(); });
    const AnalyticsParameters figures = co_await reading;
    SetUsage(figures);
}

// In percent of one core.
void PerformanceMetricsManager::UpdateCpuUsageMetrics() {
    const auto now = SystemFigures::ReadProcessorTimes(), last = std::exchange(_lastTimes, now);
    const double elapsed = now.wall - last.wall;
    if (elapsed <= 0) return;
    _usage.Set("cpu_main_thread_usage", std::round((now.thisThread - last.thisThread) / elapsed * 1000) / 10);
    _usage.Set("cpu_all_threads_usage", std::lround((now.allThreads - last.allThreads) / elapsed * 100));
}

void PerformanceMetricsManager::UpdateFpsMetrics() {
    const FpsStats fps = _fpsTracker->GetStatistics();
    if (fps.AverageFps < 1) return;
    SetUsage({{"average_fps", fps.AverageFps},
              {"min_fps", fps.MinFps},
              {"max_fps", fps.MaxFps},
              {"fps_hitch_count", fps.HitchOccurrences}});
    _fpsTracker->Restart();
}

void PerformanceMetricsManager::SetUsage(const AnalyticsParameters& figures) {
    for (const auto& [key, value] : figures) _usage.Set(key, value);
}

}  // namespace Zelk
