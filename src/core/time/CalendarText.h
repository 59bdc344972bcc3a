#pragma once

#include "base/Clock.h"

#include <string>

namespace Zelk {

std::string ToUniversalIso8601(base::Moment moment);  // 2024-03-05T14:07:09Z

// By a pattern of "yyyy", "MMM" (Jan), "MM", "M", "dd" and "d"; all else stands as it is.
std::string FormatDate(std::chrono::sys_days day, std::string_view pattern);
// The device's time zone: the name of its winter time, such as "CET", and how many seconds it is ahead of UTC now.
std::string GetTimeZone();
int GetTimeZoneOffset();

}  // namespace Zelk
