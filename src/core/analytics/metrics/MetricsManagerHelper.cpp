/*
 * Fixes the switch for detailed analytics once and adds up the time spent paused.
 */
#include "core/analytics/metrics/MetricsManagerHelper.h"

namespace Zelk {

void MetricsManagerHelper::SetDetailedAnalytics(bool isOn) {
    if (_isDetailed.has_value()) return;
    _isDetailed = isOn;
    OnDetailedAnalyticsInitialization.Guarded();
}

void MetricsManagerHelper::OnApplicationPause(bool paused) {
    // A repeated pause books the time so far and measures anew.
    if (_spansPauseTime) _durationInPauseState += base::Clock::Now() - *_spansPauseTime;
    _spansPauseTime.reset();
    if (paused) _spansPauseTime = base::Clock::Now();
}

}  // namespace Zelk
