/*
 * Judges by a low-memory warning or by the heap's size, which is measured again once the last
 * figure is over a second old.
 */
#include "core/device/MemoryTracker.h"

#include "base/Clock.h"

#include <malloc.h>

namespace Zelk {

bool MemoryTracker::IsShouldDisposeUnusedAssets() {
    constexpr int64_t heapLimit = 400 << 20;
    // After a warning the answer stays true, and the heap is not even measured.
    return _isLowMemoryWarningOccured || GetUsedHeapMemoryGC() >= heapLimit;
}

int64_t MemoryTracker::GetUsedHeapMemoryGC() {
    if (!_lastUpdateTime || base::Clock::RealTime() > *_lastUpdateTime + 1) {
        _lastMemory = _measureHeap();
        _lastUpdateTime = base::Clock::RealTime();
    }
    return _lastMemory;
}

int64_t MemoryTracker::HeapInUse() {
    if (base::Clock::IsSimulated()) return 0;  // two simulated runs must keep the same screens
    const auto heap = mallinfo2();
    // Blocks in use, plus those that malloc has mapped separately.
    return int64_t(heap.uordblks + heap.hblkhd);
}

}  // namespace Zelk
