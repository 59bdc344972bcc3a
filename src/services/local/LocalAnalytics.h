/*
 * Declares analytics that remember the last value of each user property, so that only changes need
 * to be logged.
 */
#pragma once

#include "base/Object.h"
#include "services/IAnalytics.h"

namespace Zelk {

// Tells nobody but the log: MOSSGATE_LOG=Analytics ./play
class LocalAnalytics : public base::Service, public IAnalytics {
public:
    void LogEvent(const std::string& name, const AnalyticsParameters& parameters) override;
    void SetUserProperty(const std::string& name, const std::string& value) override;
    // Forgetting the value also means that setting the same one again is logged as new.
    void ClearUserProperty(const std::string& name) override { _properties.erase(name); }
    void SetCustomData(const base::OrderedMap<int64_t, std::string>& fields) override;

    const AnalyticsParameters& UserProperties() const { return _properties; }

private:
    AnalyticsParameters _properties;
};

}  // namespace Zelk
