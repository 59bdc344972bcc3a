#pragma once

#include "config/IConfig.h"

#include <limits>

namespace Zelk {

// When a reminder may ring that is due in so many seconds. What would come in the quiet hours is moved on, once,
// wherever that lands. What would be too late by then comes as much sooner, which may have been before now.
int OutsideQuietHours(const IConfig& config, int seconds, int tooLate = std::numeric_limits<int>::max());

}  // namespace Zelk
