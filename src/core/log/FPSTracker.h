#pragma once

#include "base/Object.h"

#include <array>

namespace Zelk {

struct FpsStats {
    int AverageFps = 0;
    int MinFps = 0;
    int MaxFps = 0;
    int HitchOccurrences = 0;  // seconds with too few frames
};

// Counts the frames of each second, for the last two minutes.
class FPSTracker : public base::Service {
public:
    FPSTracker();

    void Setup(bool fpsTrackingEnabled, int hitchThreshold);
    FpsStats GetStatistics() const;
    void Restart();  // forgets what it has counted

private:
    void OnFrame();

    std::array<float, 120> _records{};
    int _samples = 0;
    int _hitches = 0;
    int _hitchThreshold = 15;
    int _frames = 0;
    float _duration = 0;
    bool _enabled = false;
};

}  // namespace Zelk
