#pragma once

#include "base/Object.h"

#include <cstdint>
#include <functional>
#include <optional>

namespace Zelk {

// Decides whether memory is so short that a screen which is left should not be kept.
class MemoryTracker : public base::Service {
public:
    explicit MemoryTracker(std::function<int64_t()> measureHeap = HeapInUse) : _measureHeap(std::move(measureHeap)) {}

    void OnLowMemory() { _isLowMemoryWarningOccured = true; }
    bool IsShouldDisposeUnusedAssets();
    // In bytes; measured at most once a second.
    int64_t GetUsedHeapMemoryGC();

    static int64_t HeapInUse();

private:
    std::function<int64_t()> _measureHeap;
    int64_t _lastMemory = 0;
    std::optional<double> _lastUpdateTime;
    bool _isLowMemoryWarningOccured = false;
};

}  // namespace Zelk
