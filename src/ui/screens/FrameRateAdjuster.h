#pragma once

#include "engine/app/Device.h"

#include <algorithm>

namespace Zelk {

// Keeps fast displays from draining the battery. The game and its levels have the same cap.
struct FrameRateAdjuster {
    static constexpr int MinFrameRate = 30, MaxFrameRate = 60;

    static void AdjustFrameRateInGame() { SetFrameRateByMaxCap(MaxFrameRate); }
    static void AdjustFrameRateInMatch3() { SetFrameRateByMaxCap(MaxFrameRate); }
    static void SetFrameRateByMaxCap(int maxCap) {
        using engine::Device;
        Device::TargetFrameRate = TargetFor(maxCap, Device::RefreshRate(), Device::SyncCount());
    }
    // 0, which sets no target, where frames do not wait for the display.
    static int TargetFor(int maxCap, int refreshRate, int syncCount) {
        return syncCount <= 0 ? 0 : std::min(std::max(MinFrameRate, refreshRate), maxCap / syncCount);
    }
};

}  // namespace Zelk
