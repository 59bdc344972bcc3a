/*
 * Grades the device against the rows of DeviceGradingConfig once the player is ready, then sets
 * the engine's quality index and MostLines from the grade and has the frame rate adjusted. Rows
 * are tried in table order and the first one fulfilled decides, so the strictest has to come
 * first.
 */
#include "app/device/PerformanceManager.h"

#include "base/Clock.h"
#include "config/tables/Device.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "ui/screens/FrameRateAdjuster.h"

namespace Zelk {

SERVICE(PerformanceManager);

static void AdjustQuality(IContext& context) { context.Resolve<PerformanceManager>()->AdjustDeviceQualitySettings(); }
GAME_HOOK(PlayerReady, Commands, AdjustQuality);

using engine::Device;

namespace {

constexpr int lowQualityIndex = 0, mediumQualityIndex = 1, highQualityIndex = 2;
constexpr int resolution1080P = 1080;

bool Fulfils(const Device::Hardware& has, const DeviceGradingConfig& wanted) {
    // An unknown value passes, so hardware of which nothing is known gets the grade of the first
    // valid row.
    auto enough = [](std::optional<int> value, int minimum) { return !value || *value >= minimum; };
    return enough(has.graphicsMemory, wanted.GraphicsMemorySize) &&
           enough(has.shaderLevel, wanted.GraphicsShaderLevel) &&
           enough(has.processorFrequency, wanted.ProcessorFrequency) &&
           enough(has.processorCount, wanted.ProcessorCount) && enough(has.systemMemory, wanted.SystemMemorySize);
}

}  // namespace

DeviceLevel PerformanceManager::Grade(const Device::Hardware& hardware) const {
    int rows = 0;
    for (const auto& [key, row] : _config->Get<DeviceGradingConfig>()) {
        // atoi gives 0 for a key that does not start with a number; such a row is logged and
        // skipped, and does not count in rows.
        const int level = std::atoi(key.c_str());
        if (level < 1) {
            BDebug::LogError(LogCat::Config, "the device grade '{}' is no number", key);
            continue;
        }
        // Grades run from High at 1 to Low at 3, so min caps the number: a key of 5 still gives
        // Low.
        if (Fulfils(hardware, *row)) return std::min(DeviceLevel(level), DeviceLevel::Low);
        rows++;
    }
    // No row was fulfilled, so the grade is one past the valid rows: two rows give 3, which is
    // Low, and three give 4, capped to Low. An empty table gives 1, which is High.
    return std::min(DeviceLevel(rows + 1), DeviceLevel::Low);
}

void PerformanceManager::AdjustDeviceQualitySettings() {
    // Tests and pictures of the game come out the same on every machine.
    const DeviceLevel level = base::Clock::IsSimulated() ? DeviceLevel::High : Grade(Device::ReadHardware());
    // The two scales run in opposite directions: grade 1 becomes index 2, grade 2 index 1 and
    // grade 3 index 0.
    Device::QualityLevel = level == DeviceLevel::High  ? highQualityIndex
                           : level == DeviceLevel::Mid ? mediumQualityIndex
                                                       : lowQualityIndex;
    Device::MostLines = level == DeviceLevel::Low ? resolution1080P : 0;
    FrameRateAdjuster::AdjustFrameRateInGame();
    BDebug::Log(LogCat::General, "this device has the grade {}", base::ToText(level));
}

}  // namespace Zelk
