#pragma once

#include "core/analytics/Analytics.h"
#include "core/analytics/CrashLoggerService.h"

namespace Zelk {

// The sink of attribution. It takes nothing, and tells the other services under which id it knows this device.
class AppsFlyerWrapper : public IAnalyticsService {
public:
    AnalyticsSink Sink() const override { return AnalyticsSink::Attribution; }

    void Initialize() override {
        Analytics::SetUserProperty("appsflyer_id", GetAppsFlyerId());
        CrashLoggerService::SetCustomProperty("appsflyer_id", GetAppsFlyerId());
    }

    static std::string GetAppsFlyerId() { return ""; }  // only phones have one
};

}  // namespace Zelk
