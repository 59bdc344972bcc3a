#pragma once

#include "core/analytics/IAnalyticsService.h"
#include "services/analytics/PerformanceMetricsManager.h"
#include "services/analytics/SinkQueue.h"

namespace Zelk {

class VantorGameReporting;

// Knows who the player is at this moment: what that one has, has paid and has reached.
class IPlayerSnapshot {
public:
    virtual ~IPlayerSnapshot() = default;
    virtual AnalyticsParameters TakeSnapshot() = 0;
};

// The sink of the publisher's game reporting. Each event goes out with a snapshot of the player, so all wait until
// there is a player. The events of one frame leave at its end, and share their snapshot.
class LumenportAnalyticsWrapper : public base::Object, public IAnalyticsService {
public:
    explicit LumenportAnalyticsWrapper(IContext& game);

    AnalyticsSink Sink() const override { return AnalyticsSink::Publisher; }
    void InitializeWithContext(IContext& context) override;
    void LogEvent(const BaseEvent& event) override;
    void OnApplicationPause(bool) override { SendCachedEvents(); }
    void Restart() override { SendCachedEvents(); }

private:
    void SendCachedEvents();

    base::Ref<VantorGameReporting> _reporting;
    base::Ref<PerformanceMetricsManager> _performance;
    base::Ref<IPlayerSnapshot> _player;
    SinkQueue<MeasuredEvent> _cachedEvents;
};

}  // namespace Zelk
