#pragma once

#include "base/Clock.h"
#include "base/Enum.h"

#include <optional>
#include <string>
#include <vector>

namespace Zelk {

// Absolute: once, from a date. Relative: in its turn, in a cycle that all relative ones share. Weekday: every week.
// Debug: every few minutes.
ENUM(SchedulingType, None, Absolute, Relative, Weekday, Debug);

// When something runs, as its row tells it.
struct SchedulableConfig {
    SchedulingType type = SchedulingType::None;
    std::optional<std::chrono::sys_days> absoluteStart;
    int durationInDays = 0;  // minutes for Debug
    std::string weekdays;    // "Friday,Saturday": the first one counts
    int64_t relativeSortIndex = 0;

    // Of any row that has these fields.
    template <class Row>
    static SchedulableConfig Of(const Row& row) {
        return {base::Parse<SchedulingType>(row.SchedulingType).value_or(SchedulingType::None),
                DayOf(row.AbsoluteStartTime), row.DurationInDays, row.WeekdaysSchedule, row.RelativeSortIndex};
    }
    // Of an optional record with Year, Month and Day.
    static std::optional<std::chrono::sys_days> DayOf(const auto& date) {
        if (!date) return {};
        return std::chrono::sys_days(std::chrono::year(date->Year) / date->Month / date->Day);
    }
};

// From its start, up to but not including its end.
struct Occurrence {
    base::Moment start, end;

    bool Contains(base::Moment moment) const { return start <= moment && moment < end; }
    bool operator==(const Occurrence&) const = default;
};

// When the rows of one table run, in UTC: themes, events, promotions, and the same for the server.
class Schedule {
public:
    // `timeOfDay`: when all of them start. `timelineStart`: the first day of the first cycle of the relative ones.
    Schedule(std::chrono::minutes timeOfDay, std::optional<std::chrono::sys_days> timelineStart)
        : _timeOfDay(timeOfDay), _timelineStart(timelineStart) {}
    // Each row of the table, for the sake of those that take turns.
    void Add(const SchedulableConfig& row);

    // The one that began last, and the one after it; both are the same for a row that runs once. Nothing for a row that
    // never runs, or lacks what its kind needs.
    std::optional<Occurrence> Last(const SchedulableConfig& row, base::Moment now) const;
    std::optional<Occurrence> Next(const SchedulableConfig& row, base::Moment now) const;
    bool IsRunning(const SchedulableConfig& row, base::Moment now) const;

private:
    std::chrono::days TurnsBefore(int64_t relativeSortIndex) const;
    std::optional<base::Moment> LastStart(const SchedulableConfig& row, base::Moment now) const;

    std::chrono::minutes _timeOfDay;
    std::optional<std::chrono::sys_days> _timelineStart;
    std::vector<SchedulableConfig> _takingTurns;
};

}  // namespace Zelk
