#pragma once

#include "base/OrderedMap.h"

#include <string>

namespace Zelk {

using AnalyticsParameters = base::OrderedMap<std::string, std::string>;

// Where the game tells what players do.
class IAnalytics {
public:
    virtual ~IAnalytics() = default;
    virtual void LogEvent(const std::string& name, const AnalyticsParameters& parameters) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
};

}  // namespace Zelk
