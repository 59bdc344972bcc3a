#pragma once

#include "core/analytics/events/PurchaseEvents.h"
#include "services/analytics/PerformanceMetricsManager.h"
#include "services/analytics/SinkFile.h"
#include "services/analytics/SinkQueue.h"

namespace Zelk {

// The sink of product analytics: events, revenue and user properties. All of it waits until a frame after the user is
// known, so that the service files it under that user.
class AmplitudeWrapper : public base::Object, public IAnalyticsService {
public:
    AmplitudeWrapper(const std::filesystem::path& writableFolder, std::string apiKey,
                     PerformanceMetricsManager& performance);

    AnalyticsSink Sink() const override { return AnalyticsSink::Product; }
    void Initialize() override;
    void SetUserId(const std::string& userId) override;
    void LogEvent(const BaseEvent& event) override;
    void LogIapCurrency(const IAPPurchaseEvent& purchase) override;
    void SetUserProperty(const std::string& name, const AnalyticsValue& value) override;
    void PushEvents() override { _service.Flush(); }

private:
    base::Async<> BecomeReady();
    void Send(MeasuredEvent measured);

    SinkFile _service;
    std::string _apiKey;
    base::Ref<PerformanceMetricsManager> _performance;
    bool _isInitialized = false;
    SinkQueue<MeasuredEvent> _cachedEvents;
    SinkQueue<IAPPurchaseEvent> _cachedPurchases;
    AnalyticsParameters _userProperties;
};

}  // namespace Zelk
