/*
 * Turns moments and days into text and tells the device's time zone. The two formatters use only
 * what they are passed, while the two zone functions ask the system and the clock anew at each
 * call.
 */
#include "core/time/CalendarText.h"

#include "base/Days.h"

#include <fmt/core.h>

#include <ctime>

namespace Zelk {

std::string ToUniversalIso8601(base::Moment moment) {
    const base::Day day = base::UtcDay(moment);
    const std::chrono::year_month_day date(day);
    // What is left after the whole days is the time of day; a fraction of a second is not printed.
    const std::chrono::hh_mm_ss time(moment - day);
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}Z", int(date.year()), unsigned(date.month()),
                       unsigned(date.day()), time.hours().count(), time.minutes().count(), time.seconds().count());
}

std::string FormatDate(std::chrono::sys_days day, std::string_view pattern) {
    constexpr const char* monthNames[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                          "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    const std::chrono::year_month_day date(day);
    const unsigned month(date.month());
    std::string text;
    while (!pattern.empty()) {
        // A run is one letter repeated, so "dd MMM yyyy" falls into "dd", " ", "MMM", " " and
        // "yyyy". At the last run the search finds nothing, and the pattern's size takes the place
        // of npos.
        const size_t run = std::min(pattern.find_first_not_of(pattern[0]), pattern.size());
        switch (pattern[0]) {
        case 'y':
            text += std::to_string(int(date.year()));
            break;
        case 'M':
            // The run's length is the least number of digits: March is "3" for "M", "03" for "MM"
            // and "Mar" from three letters on.
            text += run > 2 ? monthNames[month - 1] : fmt::format("{:0{}}", month, run);
            break;
        case 'd':
            text += fmt::format("{:0{}}", unsigned(date.day()), run);
            break;
        default:
            text += pattern.substr(0, run);
        }
        pattern.remove_prefix(run);
    }
    return text;
}

std::string GetTimeZone() {
    // Fills tzname, whose first entry is the name of standard time.
    tzset();
    return tzname[0];
}

int GetTimeZoneOffset() {
    const base::Moment now = base::Clock::Now();
    return int(std::chrono::round<std::chrono::seconds>(base::Clock::Local(now) - now).count());
}

}  // namespace Zelk
