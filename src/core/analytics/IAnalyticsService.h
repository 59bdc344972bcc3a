#pragma once

#include "base/Enum.h"
#include "core/analytics/BaseEvent.h"

namespace Zelk {

class IContext;
struct IAPPurchaseEvent;

ENUM(AnalyticsSink, Product, Publisher, LiveOps, Attribution);

// A sink: one of the services to which Analytics hands on what it hears. Each overrides what its service cares for.
class IAnalyticsService {
public:
    virtual ~IAnalyticsService() = default;
    virtual AnalyticsSink Sink() const = 0;

    virtual void Initialize() {}
    virtual void InitializeWithContext(IContext& /*ofThePlayer*/) {}
    virtual void SetUserId(const std::string&) {}
    virtual void LogEvent(const BaseEvent&) {}
    virtual void LogIapCurrency(const IAPPurchaseEvent&) {}
    virtual void SetScreen(const std::string& /*screenName*/, float /*loadingTime*/) {}
    virtual void SetUserProperty(const std::string& /*name*/, const AnalyticsValue&) {}
    virtual void Restart() {}
    virtual void OnApplicationPause(bool /*paused*/) {}
    virtual void SetNotificationToken(const std::string&) {}
    virtual void SetSessionTimeout(double /*maxSleptTime*/) {}
    virtual void PushEvents() {}
};

}  // namespace Zelk
