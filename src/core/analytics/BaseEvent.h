#pragma once

#include "core/analytics/AnalyticsValue.h"

namespace Zelk {

// Something that happened, as analytics hears of it. The functions in events/ make the ones that the services know.
struct BaseEvent {
    std::string EventName;
    AnalyticsParameters EventParameters = {};
};

}  // namespace Zelk
