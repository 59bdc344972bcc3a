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
    virtual void ClearUserProperty(const std::string& name) = 0;
    // What the help desk sees beside a player's request, by the numbers of its fields.
    virtual void SetCustomData(const base::OrderedMap<int64_t, std::string>& fields) = 0;
};

}  // namespace Zelk
