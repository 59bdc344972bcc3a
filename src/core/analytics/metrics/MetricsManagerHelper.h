#pragma once

#include "base/Clock.h"
#include "base/Event.h"
#include "core/analytics/AnalyticsValue.h"

#include <optional>

namespace Zelk {

// Something that took time, for the performance monitor of the crash service.
struct Span {
    std::string name;
    base::Moment start, end;
    AnalyticsParameters details = {};
    std::vector<Span> children = {};
};

// What all producers of spans share: the way to the monitor, the switch for the finer spans, and a clock that stands
// still while the game is in the background.
class MetricsManagerHelper : public base::Service {
public:
    base::Event<const Span&> SpanEnded;

    // Absent until the player has logged in. Only the first answer counts.
    std::optional<bool> DetailedAnalytics() const { return _isDetailed; }
    void SetDetailedAnalytics(bool isOn);
    base::Event<> OnDetailedAnalyticsInitialization;

    void OnApplicationPause(bool paused);
    base::Moment NowBasedOnPause() const { return base::Clock::Now() - _durationInPauseState; }

private:
    std::optional<bool> _isDetailed;
    std::optional<base::Moment> _spansPauseTime;
    std::chrono::milliseconds _durationInPauseState{};
};

}  // namespace Zelk
