/*
 * Gathers the device's figures in two shared sets, _hardware and _usage. ReadHardware fills the
 * first at the start. The second has two sources: Measure refreshes processor load and frame rate
 * through GetHardwareUsageInformation, while FollowSlowMetrics loops for memory, clocks and
 * battery. All go through Update, which replaces a set and does not alter it, so a MeasuredEvent
 * keeps the figures it was given.
 */
#include "services/analytics/PerformanceMetricsManager.h"

#include "base/Clock.h"
#include "core/device/GameFacts.h"
#include "engine/app/Device.h"
#include "engine/assets/Folders.h"

#include <cmath>

namespace Zelk {

namespace {

constexpr double usageUpdateInterval = 3;

void Update(SharedFigures& figures, const AnalyticsParameters& news) {
    // Keys missing from the news keep their old values, so a source that returns {} leaves its
    // last figures standing.
    auto updated = std::make_shared<AnalyticsParameters>(*figures);
    for (const auto& [key, value] : news) updated->Set(key, value);
    figures = std::move(updated);
}

}  // namespace

AnalyticsParameters MeasuredEvent::Parameters() const {
    AnalyticsParameters parameters = event.EventParameters;
    parameters.AddMissing(*usage);
    return parameters;
}

void PerformanceMetricsManager::InitializeByContext(IContext& context) {
    _fpsTracker = context.Resolve<FPSTracker>();
    // The starting point for the first difference in CpuUsageMetrics.
    _lastTimes = SystemFigures::ReadProcessorTimes();
    ReadHardware(context.Resolve<GameFacts>()->writableFolder);
    FollowSlowMetrics();
}

base::Async<> PerformanceMetricsManager::ReadHardware(std::filesystem::path writableFolder) {
    const auto device = engine::Device::ReadHardware();
    AnalyticsParameters graphics;
    if (const auto level = device.shaderLevel) {
        // For example, 45 gives "3.1" and 50 gives "3.2"; without a level the key is left out and
        // gpu_supported is false.
        graphics.Set("gles_version", *level < 45 ? "3.0" : *level < 50 ? "3.1" : "3.2");
    }
    graphics.Set("gpu_supported", device.shaderLevel.has_value());
    graphics.Set("device_ram", device.systemMemory.value_or(0));
    Update(_hardware, graphics);
    auto reading = base::Work([writableFolder, dataFolder = engine::Folders::Data()] {
        AnalyticsParameters facts = SystemFigures::ReadProcessorFacts();
        facts.AddMissing(SystemFigures::ReadStorage(writableFolder, dataFolder));
        return facts;
    });
    const AnalyticsParameters facts = co_await reading;
    Update(_hardware, facts);
}

const SharedFigures& PerformanceMetricsManager::GetHardwareUsageInformation() {
    // After a refresh at 10.0 s, calls before 13.0 s get the same processor and frame figures;
    // _nextUpdate starts at 0, so the first call refreshes.
    if (base::Clock::RealTime() < _nextUpdate) return _usage;
    _nextUpdate = base::Clock::RealTime() + usageUpdateInterval;
    AnalyticsParameters figures = CpuUsageMetrics();
    figures.AddMissing(FpsMetrics());
    Update(_usage, figures);
    return _usage;
}

// By the clock and not when an event asks, so that none pays for it and none gets old figures.
base::Async<> PerformanceMetricsManager::FollowSlowMetrics() {
    while (true) {
        auto reading = base::Work([] {
            AnalyticsParameters figures = SystemFigures::ReadMemory();
            figures.AddMissing(SystemFigures::ReadClocksAndBattery());
            return figures;
        });
        const AnalyticsParameters figures = co_await reading;
        Update(_usage, figures);
        co_await base::RealSeconds(usageUpdateInterval);
    }
}

// In percent of one core.
AnalyticsParameters PerformanceMetricsManager::CpuUsageMetrics() {
    const auto now = SystemFigures::ReadProcessorTimes(), last = std::exchange(_lastTimes, now);
    const double elapsed = now.wall - last.wall;
    if (elapsed <= 0) return {};
    // With 3 s elapsed, 0.5 s on the main thread gives 16.7, and 4.5 s over all threads gives 150,
    // as several cores may be busy.
    return {{"cpu_main_thread_usage", std::round((now.thisThread - last.thisThread) / elapsed * 1000) / 10},
            {"cpu_all_threads_usage", std::lround((now.allThreads - last.allThreads) / elapsed * 100)}};
}

AnalyticsParameters PerformanceMetricsManager::FpsMetrics() {
    const FpsStats fps = _fpsTracker->GetStatistics();
    // The tracker is not restarted in this case, so it goes on gathering until the average reaches
    // 1.
    if (fps.AverageFps < 1) return {};
    _fpsTracker->Restart();
    return {{"average_fps", fps.AverageFps},
            {"min_fps", fps.MinFps},
            {"max_fps", fps.MaxFps},
            {"fps_hitch_count", fps.HitchOccurrences}};
}

}  // namespace Zelk
