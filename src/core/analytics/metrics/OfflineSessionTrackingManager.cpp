/*
 * Watches the connection on each frame and notes when it is lost. ClosePeriod decides whether a
 * finished period was long enough to count, and ReportOfflineSessionEvent sends a span if one is
 * waiting.
 */
#include "core/analytics/metrics/OfflineSessionTrackingManager.h"

#include "base/Frame.h"
#include "core/device/Connectivity.h"

namespace Zelk {

namespace {

constexpr std::chrono::seconds minimumOfflineDuration(5);
constexpr double offlineCheckInterval = 30;

}  // namespace

OfflineSessionTrackingManager::OfflineSessionTrackingManager(MetricsManagerHelper& metrics)
    : _metrics(&metrics), _nextCheck(base::Clock::RealTime() + offlineCheckInterval) {
    base::Frame::Update.Add(this, &OfflineSessionTrackingManager::OnFrame);
}

void OfflineSessionTrackingManager::OnApplicationPause(bool paused) {
    _isPaused = paused;
    if (!paused) return;
    // Closing comes first, so that a period still running is reported before the game rests. If
    // there is still no network afterwards, the next frame starts a new period.
    ClosePeriod();
    ReportOfflineSessionEvent();
}

void OfflineSessionTrackingManager::OnFrame() {
    if (_isPaused) return;
    if (Connectivity::Reachable) {
        ClosePeriod();
    } else if (!std::exchange(_isCurrentlyOffline, true)) {
        // Set only on the first frame without a network; later frames keep that start.
        _offlineStartTime = base::Clock::Now();
    }
    if (base::Clock::RealTime() < _nextCheck) return;
    _nextCheck = base::Clock::RealTime() + offlineCheckInterval;
    ReportOfflineSessionEvent();
}

void OfflineSessionTrackingManager::ClosePeriod() {
    if (!std::exchange(_isCurrentlyOffline, false)) return;
    // Exactly 5 seconds is still too short.
    if (base::Clock::Now() - _offlineStartTime > minimumOfflineDuration) _hasUnreportedPeriod = true;
}

void OfflineSessionTrackingManager::ReportOfflineSessionEvent() {
    if (!std::exchange(_hasUnreportedPeriod, false)) return;
    _metrics->SpanEnded.Guarded({"offline_session", _offlineStartTime, base::Clock::Now()});
}

}  // namespace Zelk
