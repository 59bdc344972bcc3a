/*
 * Counts frames until more than a second has passed and stores their rate in a ring, from which
 * the statistics are taken on request.
 */
#include "core/log/FPSTracker.h"

#include "base/Clock.h"
#include "base/Frame.h"

#include <algorithm>

namespace Zelk {

FPSTracker::FPSTracker() { base::Frame::Update.Add(this, &FPSTracker::OnFrame); }

void FPSTracker::Setup(bool fpsTrackingEnabled, int hitchThreshold) {
    _enabled = fpsTrackingEnabled;
    _hitchThreshold = hitchThreshold;
}

void FPSTracker::OnFrame() {
    if (!_enabled) return;
    _frames++;
    _duration += base::Clock::RealDelta();
    if (_duration <= 1) return;
    // Divided by the true duration, which a slow frame stretches: 60 frames in 1.5 seconds are 40.
    float fps = float(_frames) / _duration;
    // The 121st sample overwrites the first.
    _records[size_t(_samples++) % _records.size()] = fps;
    if (fps < float(_hitchThreshold)) _hitches++;
    _frames = 0;
    _duration = 0;
}

FpsStats FPSTracker::GetStatistics() const {
    size_t count = std::min(size_t(_samples), _records.size());
    if (count == 0) return {};
    auto end = _records.begin() + count;
    auto [min, max] = std::minmax_element(_records.begin(), end);
    float sum = 0;
    for (auto record = _records.begin(); record != end; ++record) sum += *record;
    return {int(sum / float(count)), int(*min), int(*max), _hitches};
}

void FPSTracker::Restart() {
    // The old records may stay, because GetStatistics reads only as many as _samples tells.
    _samples = 0;
    _hitches = 0;
}

}  // namespace Zelk
