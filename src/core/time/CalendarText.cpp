#include "core/time/CalendarText.h"

#include "base/Days.h"

#include <fmt/core.h>

#include <ctime>

namespace Zelk {

std::string ToUniversalIso8601(base::Moment moment) {
    const base::Day day = base::UtcDay(moment);
    const std::chrono::year_month_day date(day);
    const std::chrono::hh_mm_ss time(moment - day);
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}Z", int(date.year()), unsigned(date.month()),
                       unsigned(date.day()), time.hours().count(), time.minutes().count(), time.seconds().count());
}

std::string GetTimeZone() {
    tzset();
    return tzname[0];
}

int GetTimeZoneOffset() {
    const base::Moment now = base::Clock::Now();
    return int(std::chrono::round<std::chrono::seconds>(base::Clock::Local(now) - now).count());
}

}  // namespace Zelk
