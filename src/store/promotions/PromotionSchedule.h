#pragma once

#include "base/Clock.h"
#include "config/tables/Store.h"

namespace Zelk {

// The dates of a promotion and the days of the week on which it runs. Unlike the events' Schedule, each of its ends
// has its own time of day, which may be that of the player's wall. All times are Unix seconds.
class PromotionSchedule {
public:
    struct Cycle {
        double start = 0, end = 0;
    };
    explicit PromotionSchedule(const UnifiedPromotionConfig& row);

    static double Now();  // by the server's clock
    bool IsCycled() const { return _firstDay.has_value(); }
    bool HasStarted(double now) const;  // by its date, and by its cycle if it has one
    std::optional<double> End() const;  // by its date
    // The first week that has not ended yet; it may not have begun either. Nothing unless it is cycled.
    std::optional<Cycle> CurrentCycle(double now) const;

private:
    std::optional<FBConfig::DayMonthYear> _start, _end;
    std::optional<std::chrono::weekday> _firstDay;
    std::chrono::days _length{};  // from the first day to the last
};

// The pieces of a list in a table, without the blanks around them.
std::vector<std::string> PiecesOf(std::string_view list, char separator);
std::string InLowerCase(std::string name);

}  // namespace Zelk
