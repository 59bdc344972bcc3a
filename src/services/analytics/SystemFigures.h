#pragma once

#include "core/analytics/AnalyticsValue.h"

#include <filesystem>

// What Linux tells of the machine, under the keys of analytics. What it does not tell is left out. Frequencies are in
// megahertz, memory and storage in megabytes.
namespace Zelk::SystemFigures {

// These read files and may be slow; they can be called on any thread.
AnalyticsParameters ReadProcessorFacts();
AnalyticsParameters ReadStorage(const std::filesystem::path& writableFolder, const std::filesystem::path& dataFolder);
AnalyticsParameters ReadClocksAndBattery();
AnalyticsParameters ReadMemory();

// Seconds, each counted from some moment in the past.
struct ProcessorTimes {
    double wall = 0, thisThread = 0, allThreads = 0;
};
ProcessorTimes ReadProcessorTimes();

}  // namespace Zelk::SystemFigures
