#pragma once

#include "base/Object.h"
#include "services/IAnalytics.h"

namespace Zelk {

// Tells nobody but the log: MOSSGATE_LOG=Analytics ./play
class LocalAnalytics : public base::Service, public IAnalytics {
public:
    void LogEvent(const std::string& name, const AnalyticsParameters& parameters) override;
    void SetUserProperty(const std::string& name, const std::string& value) override;

private:
    AnalyticsParameters _properties;
};

}  // namespace Zelk
