#pragma once

#include "core/analytics/metrics/MetricsManagerHelper.h"

namespace Zelk {

// Sends the span "offline_session" when the player has been without a network for more than a short drop-out: at a
// check every 30 seconds, and on going to the background.
class OfflineSessionTrackingManager : public base::Service {
public:
    explicit OfflineSessionTrackingManager(MetricsManagerHelper& metrics);

    void OnApplicationPause(bool paused);

private:
    void OnFrame();
    void ClosePeriod();
    void ReportOfflineSessionEvent();

    base::Ref<MetricsManagerHelper> _metrics;
    base::Moment _offlineStartTime;
    double _nextCheck;
    bool _isCurrentlyOffline = false, _hasUnreportedPeriod = false, _isPaused = false;
};

}  // namespace Zelk
